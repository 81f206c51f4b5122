import { addDays, endOfDay, fromSeconds, toSeconds } from '../../platform/DateUtils';
import { Button, create, DateTimePickerField } from '../../platform/ui';

/** The first or the last moment of a period: a whole day, or a time of that day. Its button switches between them. */
export class MomentField extends DateTimePickerField {
  static override readonly tag: string = 'moment-field';

  /** Whole days end with their last second. */
  isEnd = false;
  readonly #mode = create(Button, { look: 'plain', onTap: () => this.#switch() });

  #toEdge(date: Date): Date {
    return this.isEnd && !this.isTimePicker ? endOfDay(date) : addDays(date, 0);
  }

  #pickTimes(isTimePicker: boolean): void {
    this.isTimePicker = isTimePicker;
    this.dateFormat = isTimePicker ? 'j/n/y H:i' : 'j/n/y';
    this.#mode.text = isTimePicker ? 'תאריך' : 'תאריך ושעה';
    this.initialDisplayedValue = this.#toEdge(this.initialDisplayedValue ?? new Date());
  }

  #switch(): void {
    this.#pickTimes(!this.isTimePicker);
    if (this.value) this.value = this.#toEdge(this.value);
  }

  override get storedValue(): unknown {
    return this.value && toSeconds(this.value);
  }
  override set storedValue(seconds: unknown) {
    const date = seconds ? fromSeconds(Number(seconds)) : null;
    this.#pickTimes(false);
    if (date && toSeconds(this.#toEdge(date)) !== seconds) this.#pickTimes(true);
    this.value = date;
  }

  protected override build(children: Node[]): void {
    super.build([...children, this.#mode]);
    this.#pickTimes(false);
  }
}
