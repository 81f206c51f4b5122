import { validate } from '../../data/validation';
import type { ExpenseTypeVat } from '../../model/ExpenseTypeVat';
import { addDays, fromSeconds, today } from '../../platform/DateUtils';
import { alert, Component, create } from '../../platform/ui';
import type { Refusal } from '../../ui/refuse';
import { VatShareRow } from './VatShareRow';

/**
 * The recognised shares of the VAT over all time. Each begins on the day after the one before has ended, so there are as
 * many first days as there are borders, and a share that gets a border gets a neighbour.
 */
export class VatShares extends Component {
  static override readonly tag: string = 'vat-shares';

  get #rows(): VatShareRow[] {
    return this.all(VatShareRow);
  }

  /** Shows stored shares, at least one, from the first to the last. */
  assign(shares: readonly ExpenseTypeVat[]): void {
    this.replaceChildren(
      ...shares.map((share, index) =>
        this.#makeRow({ share, begin: index ? addDays(fromSeconds(share.start), 0) : null }),
      ),
    );
    this.#showDays();
  }

  check(): Refusal | undefined {
    for (const row of this.#rows) {
      const [failure] = validate(row.read());
      if (failure) return { message: failure.message, field: row.percentageField };
    }
    return undefined;
  }

  read(): ExpenseTypeVat[] {
    return this.#rows.map((row) => row.read());
  }

  #makeRow(config: Partial<Pick<VatShareRow, 'share' | 'begin'>> = {}): VatShareRow {
    const row = create(VatShareRow, config);
    row.startToggle.on('change', (_field, isOn) => this.#limitStart(row, isOn === 1));
    row.finishToggle.on('change', (_field, isOn) => this.#limitFinish(row, isOn === 1));
    row.startDate.on('change', (_field, date) => date && this.#move(row, date));
    row.finishDate.on('change', (_field, date) => date && this.#move(this.#after(row)!, addDays(date, 1)));
    return row;
  }

  #after(row: VatShareRow): VatShareRow | undefined {
    const rows = this.#rows;
    return rows[rows.indexOf(row) + 1];
  }

  #showDays(): void {
    const rows = this.#rows;
    for (const [index, row] of rows.entries()) row.showDays(rows[index + 1]);
  }

  /** Lets the first share begin some day, with another one before it; or lets one begin with time itself. */
  #limitStart(row: VatShareRow, isLimited: boolean): void {
    if (isLimited) {
      const { value: finish } = row.finishDate;
      row.begin = finish ? addDays(finish, -1) : today();
      row.before(this.#makeRow());
    } else {
      const rows = this.#rows;
      for (const earlier of rows.slice(0, rows.indexOf(row))) earlier.destroy();
      row.begin = null;
    }
    this.#showDays();
  }

  #limitFinish(row: VatShareRow, isLimited: boolean): void {
    if (isLimited) {
      const finish = row.begin ? addDays(row.begin, 1) : today();
      row.after(this.#makeRow({ begin: addDays(finish, 1) }));
    } else {
      const rows = this.#rows;
      for (const later of rows.slice(rows.indexOf(row) + 1)) later.destroy();
    }
    this.#showDays();
  }

  /** Moves the border before a share, unless one of the two would hold for less than two days. */
  #move(row: VatShareRow, date: Date): void {
    const rows = this.#rows;
    const begin = addDays(date, 0);
    const earlier = rows[rows.indexOf(row) - 1]?.begin;
    const later = this.#after(row)?.begin;
    if ((earlier && begin < addDays(earlier, 2)) || (later && begin > addDays(later, -2))) {
      void alert('לא ניתן להגדיר טווחי תאריכים חופפים');
    } else {
      row.begin = begin;
    }
    this.#showDays();
  }
}
