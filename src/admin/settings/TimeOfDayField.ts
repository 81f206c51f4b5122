import { getTimeInMinutesSinceMidnight } from '../../platform/DateUtils';
import { DateTimePickerField } from '../../platform/ui';

/** A time of day, stored in minutes after midnight. */
export class TimeOfDayField extends DateTimePickerField {
  static override readonly tag: string = 'time-of-day-field';
  override isDatePicker = false;
  override isTimePicker = true;
  /** Whether something ends then: midnight is the last minute of a day, not its first. */
  isEnd = false;

  override get storedValue(): number | null {
    const minutes = this.value && getTimeInMinutesSinceMidnight(this.value);
    return minutes === 0 && this.isEnd ? 24 * 60 : minutes;
  }
  override set storedValue(minutes: unknown) {
    // A day on which no clock is changed.
    this.value = new Date(2000, 0, 1, 0, Number(minutes));
  }

  protected override build(children: Node[]): void {
    this.dateFormat = 'H:i';
    super.build(children);
  }
}
