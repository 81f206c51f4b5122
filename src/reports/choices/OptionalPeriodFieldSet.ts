/*
 * Adds a switch for all time to a range of two dates. While it is on, the dates are hidden and
 * unchecked, and `period` is null instead of a span.
 */
import type { TimeSpan } from '../../core/TimeSpan';
import { create } from '../../platform/ui/Component';
import { DateTimePickerField } from '../../platform/ui/fields/DateTimePickerField';
import { ToggleField } from '../../platform/ui/fields/ToggleField';
import { DateRangeFieldSet } from '../../ui/DateRangeFieldSet';

/** Two days and all between them, or all time. */
export class OptionalPeriodFieldSet extends DateRangeFieldSet {
  static override readonly tag: string = 'optional-period-field-set';
  readonly #all = create(ToggleField, { label: 'הכל' });

  get isAll(): boolean {
    return this.#all.value === 1;
  }
  set isAll(isAll: boolean) {
    this.#all.value = Number(isAll);
  }

  /** Null is all time. */
  get period(): TimeSpan | null {
    return this.isAll ? null : this.span;
  }

  /**
   * Hidden dates must not stop the report, so they are checked only while they count.
   */
  override check() {
    return this.isAll ? undefined : super.check();
  }

  #showOrHide(): void {
    for (const date of this.all(DateTimePickerField)) date.hidden = this.isAll;
  }

  protected override build(children: Node[]): void {
    this.labels = ['מתאריך', 'עד תאריך'];
    super.build(children);
    // The date field looked up here has to exist already, so this comes after `super.build`.
    this.add(this.#all, this.get(DateTimePickerField));
    this.#all.on('change', () => this.#showOrHide());
    // Run once by hand as well, since the switch may be on before any change.
    this.#showOrHide();
  }
}
