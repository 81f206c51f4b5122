import { TimeSpan } from '../core/TimeSpan';
import { addDays, compareDates, endOfDay } from '../platform/DateUtils';
import { create } from '../platform/ui/Component';
import { DateTimePickerField } from '../platform/ui/fields/DateTimePickerField';
import { FieldSet } from '../platform/ui/fields/FieldSet';
import type { Refusal } from './refuse';

/** Two days and all between them. They begin as the time since the month before this one did. */
export class DateRangeFieldSet extends FieldSet {
  static override readonly tag: string = 'date-range-field-set';

  readonly #from = create(DateTimePickerField, { name: 'fromDate', label: 'תאריך התחלה', dateFormat: 'j/n/y' });
  readonly #to = create(DateTimePickerField, { name: 'toDate', label: 'תאריך סיום', dateFormat: 'j/n/y' });

  /** A day that is chosen beyond the other one takes that along. */
  keepsOrder = false;

  constructor() {
    super();
    const now = new Date();
    this.from = new Date(now.getFullYear(), now.getMonth() - 1);
    this.to = now;
  }

  get from(): Date | null {
    return this.#from.value;
  }
  set from(date: Date | null) {
    this.#from.value = date;
  }
  get to(): Date | null {
    return this.#to.value;
  }
  set to(date: Date | null) {
    this.#to.value = date;
  }
  set dateFormat(pattern: string) {
    this.#from.dateFormat = pattern;
    this.#to.dateFormat = pattern;
  }
  set labels([from, to]: readonly [string, string]) {
    this.#from.label = from;
    this.#to.label = to;
  }

  /** What is wrong with the dates, if anything. */
  check(): Refusal | undefined {
    const { from, to } = this;
    if (!from || !to) return { message: 'יש לבחור טווח תאריכים', field: from ? this.#to : this.#from };
    if (compareDates(from, to) >= 0) return undefined;
    return { message: 'תאריך התחלה צריך להיות לפני תאריך סיום', field: this.#from };
  }

  /** From the first moment of the one day to the last of the other. */
  get span(): TimeSpan {
    if (!this.from || !this.to) throw new Error('A date is missing');
    return new TimeSpan(addDays(this.from, 0), endOfDay(this.to));
  }

  protected override build(children: Node[]): void {
    super.build([this.#from, this.#to, ...children]);
    if (!this.keepsOrder) return;
    const isReversed = () => this.from && this.to && this.from > this.to;
    this.#from.on('change', () => isReversed() && this.#to.setValue(this.from));
    this.#to.on('change', () => isReversed() && this.#from.setValue(this.to));
  }
}
