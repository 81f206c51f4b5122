/*
 * Holds a date, a time or both, shows it by a pattern and leaves the choosing to `chooseDateTime`.
 * Records exchange it as seconds, while the field itself keeps a `Date` or null.
 */
import { fromSeconds } from '../../DateUtils';
import { formatDate } from '../../formatDate';
import { chooseDateTime } from '../pickers/chooseDateTime';
import type { DateMode } from '../pickers/periods';
import { PickerField } from './PickerField';

/** A date, a time or both, or none. Records hold it as seconds. */
export class DateTimePickerField extends PickerField<Date | null> {
  static override readonly tag: string = 'date-time-picker-field';
  protected override readonly empty = null;

  isDatePicker = true;
  isTimePicker = false;
  datePickerMode: DateMode = 'day';
  /** Where the pickers open while the field is empty. */
  initialDisplayedValue: Date | undefined;
  #format = 'd/m/Y';

  get dateFormat(): string {
    return this.#format;
  }
  /** Such as "j/n/y", "H:i" or "l, d-m-Y". */
  set dateFormat(pattern: string) {
    // The value stays as it is; only its text is written anew.
    this.#format = pattern;
    this.display(this.value);
  }

  getFormattedValue(pattern = this.#format): string {
    return this.value ? formatDate(this.value, pattern) : '';
  }

  override get storedValue(): unknown {
    // Null passes through as null. Milliseconds survive as a fraction: 1500 ms are stored as 1.5.
    return this.value && this.value.getTime() / 1000;
  }
  override set storedValue(seconds: unknown) {
    // Zero counts as no date here, as do null, undefined and an empty string. Digits in a string
    // are turned into a number first.
    this.value = seconds ? fromSeconds(Number(seconds)) : null;
  }

  protected override accept(value: Date | null): Date | null {
    // A `Date` whose time is NaN becomes null, so a failed parse leaves the field empty.
    return value instanceof Date && !Number.isNaN(value.getTime()) ? value : null;
  }
  protected override textOf(): string {
    return this.getFormattedValue();
  }

  protected override pick(): Promise<Date | undefined> {
    const { isDatePicker, isTimePicker, datePickerMode } = this;
    // The initial value only tells the pickers where to open; the field stays empty until
    // something is chosen.
    const selectedDateTime = this.value ?? this.initialDisplayedValue;
    if (!selectedDateTime) {
      console.warn(
        'No value or initialDisplayedValue supplied for this dateTimePickerField. Displayed value will be 1/1/1970',
      );
    }
    return chooseDateTime({ isDatePicker, isTimePicker, datePickerMode, selectedDateTime }, this);
  }

  protected override build(children: Node[]): void {
    // The icon is settled once, at building, so `isDatePicker` has to be set before. A field for
    // both date and time gets the calendar.
    this.icon = this.isDatePicker ? 'calendar' : 'Clock';
    super.build(children);
  }
}
