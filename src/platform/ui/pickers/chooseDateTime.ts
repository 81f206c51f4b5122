/*
 * Opens the picker for a date, a time or both in the form that suits the device, a sheet on a
 * phone and a panel elsewhere, and answers with a promise of the chosen date.
 */
import { isPhone } from '../../phone/device';
import { askInPanel } from '../askInPanel';
import { create } from '../Component';
import { Panel } from '../Panel';
import { texts } from '../texts';
import { type DateTimeChoice, DateTimePicker, DateTimePickerSheet } from './DateTimePicker';

/** Lets the user choose a date, a time or both; undefined when none was chosen. */
export function chooseDateTime(choice: DateTimeChoice, beside?: Element): Promise<Date | undefined> {
  // These defaults serve the label and the height only; the picker gets the choice as it came.
  const { isDatePicker = true, isTimePicker = true } = choice;
  const ariaLabel = isDatePicker ? texts.date : texts.time;
  // The sheet is not placed by an element, so "beside" has no effect here.
  if (isPhone()) {
    return askInPanel((answer: (date: Date) => void) =>
      create(DateTimePickerSheet, { ...choice, ariaLabel, onUserselected: answer }),
    );
  }
  const height = isDatePicker && isTimePicker ? '90%' : isDatePicker ? '60%' : '40%';
  const makePanel = (answer: (date: Date) => void) => {
    const picker = create(DateTimePicker, { ...choice, onUserselected: answer });
    return create(Panel, { ariaLabel, width: '80%', height, children: picker });
  };
  return askInPanel(makePanel, beside);
}
