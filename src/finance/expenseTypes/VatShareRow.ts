/*
 * Shows one share as a row of fields and turns it back into a record. A row knows only its own
 * first day; VatShares passes it the next row, from which the last day follows, and listens to its
 * fields to move the borders. So showDays has to run after each change to the rows, before read.
 */
import { toPercent } from '../../core/money';
import { ExpenseTypeVat } from '../../model/ExpenseTypeVat';
import { OPEN_END } from '../../model/periods';
import { addDays, endOfDay, toSeconds } from '../../platform/DateUtils';
import { create, DateTimePickerField, NumberField, ToggleField } from '../../platform/ui';
import { FieldSet } from '../../platform/ui/fields/FieldSet';

const day = (name: string, label: string) => create(DateTimePickerField, { name, label, dateFormat: 'd/m/y' });
const toggle = (name: string, label: string) => create(ToggleField, { name, label, labelWidth: '70%' });

/** The share of the VAT that is recognised from one day to another. */
export class VatShareRow extends FieldSet {
  static override readonly tag: string = 'vat-share-row';

  share = new ExpenseTypeVat();
  /** The first day; none where there is no earlier share. */
  begin: Date | null = null;

  readonly startToggle = toggle('startDateToggle', 'מתחיל בתאריך מסוים?');
  readonly startDate = day('start', 'תאריך התחלה');
  readonly finishToggle = toggle('endDateToggle', 'מסתיים בתאריך מסוים?');
  readonly finishDate = day('finish', 'תאריך סיום');
  readonly #percentage = create(NumberField, { name: 'percentage', label: 'אחוז מע"מ מוכר', labelWidth: '50%' });

  /** Shows the days, the last one being that before the next share. */
  showDays(next: VatShareRow | undefined): void {
    // If the next share begins on 1 March 2026, this one ends on 28 February; without a next share
    // it has no end.
    const finish = next?.begin ? addDays(next.begin, -1) : null;
    // Silent, because VatShares answers changes of these fields by moving borders and adding or
    // destroying rows, then calls this method again.
    this.startToggle.setValue(this.begin ? 1 : 0, { silent: true });
    this.startDate.setValue(this.begin, { silent: true });
    this.startDate.hidden = !this.begin;
    this.finishToggle.setValue(finish ? 1 : 0, { silent: true });
    this.finishDate.setValue(finish, { silent: true });
    this.finishDate.hidden = !finish;
  }

  /** The share as it is to be stored. */
  read(): ExpenseTypeVat {
    const { value: finish } = this.finishDate;
    // Fills the row's own record, so a stored share is updated, not replaced. A typed 25 becomes
    // 0.25, and an empty percentage becomes 0.
    this.share.setData({
      start: this.begin ? toSeconds(this.begin) : 0,
      finish: finish ? toSeconds(endOfDay(finish)) : OPEN_END,
      percentage: (this.#percentage.value ?? 0) / 100,
    });
    return this.share;
  }

  get percentageField(): NumberField {
    return this.#percentage;
  }

  protected override build(): void {
    this.#percentage.value = toPercent(this.share.percentage);
    super.build([this.startToggle, this.startDate, this.finishToggle, this.finishDate, this.#percentage]);
  }
}
