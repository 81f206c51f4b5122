/*
 * Adds a view with a date picker, a time picker and a number field to the end of the page. A
 * change in either picker joins both values into one moment, cut to the whole minute, and puts its
 * seconds into the number field.
 */
import { synchronizeTimes, toSeconds } from '../../platform/DateUtils';
import { create } from '../../platform/ui/Component';
import { DateTimePickerField } from '../../platform/ui/fields/DateTimePickerField';
import { FieldSet } from '../../platform/ui/fields/FieldSet';
import { NumberField } from '../../platform/ui/fields/NumberField';
import { View } from '../../platform/ui/View';

/** Tells a date and a time as the database keeps them. */
export function showDateToSeconds(): void {
  const result = create(NumberField, { name: 'valuedate', label: 'מספר' });
  // Names both pickers before they are declared, so it may run only once both exist.
  const show = (): void => {
    const moment = new Date(date.value ?? 0);
    synchronizeTimes(time.value ?? new Date(2000, 0, 1), moment);
    moment.setSeconds(0, 0);
    result.value = toSeconds(moment);
  };
  const date = create(DateTimePickerField, { label: 'תאריך', dateFormat: 'd/m/Y', onChange: show });
  const time = create(DateTimePickerField, {
    label: 'שעה',
    dateFormat: 'H:i',
    isDatePicker: false,
    isTimePicker: true,
    onChange: show,
  });
  document.body.append(create(View, { children: <FieldSet>{[date, time, result]}</FieldSet> }));
}
