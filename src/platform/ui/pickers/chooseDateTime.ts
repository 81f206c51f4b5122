import { isPhone } from '../../phone/device';
import { create } from '../Component';
import { Panel } from '../Panel';
import { texts } from '../texts';
import { type DateTimeChoice, DateTimePicker, DateTimePickerSheet } from './DateTimePicker';

/** Lets the user choose a date, a time or both; undefined when none was chosen. */
export function chooseDateTime(choice: DateTimeChoice, beside?: Element): Promise<Date | undefined> {
  const { isDatePicker = true, isTimePicker = true } = choice;
  return new Promise((resolve) => {
    let chosen: Date | undefined;
    const choose = (date: Date) => {
      chosen = date;
    };
    const ariaLabel = isDatePicker ? texts.date : texts.time;
    const onHide = () => resolve(chosen);
    if (isPhone()) {
      create(DateTimePickerSheet, { ...choice, ariaLabel, onUserselected: choose, onHide }).show();
      return;
    }
    const picker = create(DateTimePicker, choice);
    const height = isDatePicker && isTimePicker ? '90%' : isDatePicker ? '60%' : '40%';
    const panel = create(Panel, { ariaLabel, width: '80%', height, onHide, children: picker });
    picker.on('userselected', (date) => {
      choose(date);
      void panel.hide();
    });
    panel.show(beside);
  });
}
