/*
 * Lets the user choose a kind of period and shows the date fields that kind needs. Each change of
 * kind replaces the fields, and `period` is worked out from those that stand at that moment.
 */
import type { TimeSpan } from '../../core/TimeSpan';
import type { PeriodType } from '../../managers/reports/captions';
import { monthsFrom } from '../../managers/reports/moneyReports';
import { addDays, compareDates, endOfDay } from '../../platform/DateUtils';
import { RadioFieldSet } from '../../platform/ui/fields/RadioFieldSet';
import type { Refusal } from '../../ui/refuse';
import { type DateField, dayField, monthField, startOfLastMonth, yearField } from './dates';

const texts: Record<PeriodType, string> = {
  monthly: 'דו"ח חודשי',
  biMonthly: 'דו"ח דו-חודשי',
  annual: 'דו"ח שנתי',
  Periodical: 'דו"ח תקופתי',
};

/** The month, two months, year or days that a report to the tax authority is about. */
export class TaxPeriodFieldSet<T extends PeriodType = PeriodType> extends RadioFieldSet<T> {
  static override readonly tag: string = 'tax-period-field-set';
  /**
   * Empty until `build` has run, so `start` and `period` can't be read before. Then it holds two
   * fields for `Periodical` and one for any other kind.
   */
  #dates: readonly DateField[] = [];

  set types(types: readonly T[]) {
    this.options = types.map((value) => ({ value, text: texts[value] }));
  }

  get start(): Date {
    return this.#dates[0]!.date;
  }

  get period(): TimeSpan {
    const type: PeriodType = this.value;
    if (type !== 'Periodical') return monthsFrom(type, this.start);
    // The finish is moved to the end of its day, so that the last day counts in full.
    return { start: addDays(this.start, 0), finish: endOfDay(this.#dates[1]!.date) };
  }

  check(): Refusal | undefined {
    const [start, finish] = this.#dates;
    if (!finish || compareDates(start!.date, finish.date) >= 0) return undefined;
    return { message: 'תאריך התחלה צריך להיות לפני תאריך סיום', field: start };
  }

  /** The dates that belong to the kind of period; they begin anew with each. */
  #makeDates(): DateField[] {
    // In January this lies in December, so an annual report then begins with the year before.
    const start = startOfLastMonth();
    if (this.value === 'annual') return [yearField('שנה', start)];
    if (this.value !== 'Periodical') return [monthField('מתאריך', start)];
    const days = [dayField('מתאריך', start), dayField('עד תאריך', new Date())];
    // Replaces the shorter format that `dayField` sets.
    for (const day of days) day.dateFormat = 'd/m/Y';
    return days;
  }

  #showDates(): void {
    // The old fields are destroyed before the list is overwritten, as nothing else here refers to
    // them; otherwise they would stay on the screen beside the new ones.
    for (const date of this.#dates) date.destroy();
    this.#dates = this.#makeDates();
    this.add(this.#dates);
  }

  protected override build(children: Node[]): void {
    super.build(children);
    this.#showDates();
    this.on('change', () => this.#showDates());
  }
}
