/*
 * Shows the price ranges of one clause as a column of rows and stores them when the user confirms.
 * The rows hold the working state: adding, removing or redating one ends in `#arrange`, which
 * works out end dates and what may be edited from their order on the screen. Nothing is stored
 * before `confirm`, which makes new records from the rows, saves them along with the removed ones,
 * reprices an agreement in use, and then hands the new ranges on in an event.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { agreementsManager } from '../../managers/AgreementsManager';
import { AgreementDateRange } from '../../model/AgreementDateRange';
import { OPEN_END } from '../../model/periods';
import { toSeconds } from '../../platform/DateUtils';
import { RecordStore } from '../../platform/RecordStore';
import { alert, Button, create, DockedBar, Form } from '../../platform/ui';
import { refuse } from '../../ui/refuse';
import { Screen } from '../../ui/Screen';
import { clauseOf, termsOf } from './clauses';
import { PriceRangeFields } from './PriceRangeFields';
import { reprice } from './reprice';
import './PriceRangesEditor.css';

/**
 * The prices of one clause from day to day. Together its ranges cover all time, so only the last one changes, and each
 * ends where the next begins.
 */
export class PriceRangesEditor extends Screen {
  static override readonly tag: string = 'price-ranges-editor';

  /** The clause's ranges by their start. */
  dateRangeOfAgreement: RecordStore<AgreementDateRange> = new RecordStore();
  /** The clause. */
  issue = 0;
  /** Type, description and id of the agreement. */
  agreementFields: readonly (number | string)[] = [];

  /**
   * Stored ranges whose rows the user took away. They wait here until `confirm` saves them as
   * deleted, so leaving the screen earlier loses nothing.
   */
  #removed: AgreementDateRange[] = [];
  readonly #form = create(Form, {});
  readonly #delete = create(Button, { text: 'מחק', icon: 'trash', onTap: () => this.#removeLast() });

  /**
   * Read from the screen anew each time. Rows are only ever appended, so their order is that of
   * their days and `at(-1)` is the range that is still open.
   */
  get #rows(): PriceRangeFields[] {
    return this.all(PriceRangeFields);
  }

  protected override build(): void {
    this.title = clauseOf(this.issue)?.title ?? '';
    this.confirmButtonVisible = true;
    const ranges = this.dateRangeOfAgreement.records;
    this.append(
      <h2 class="agreement-name">{this.agreementFields[1]}</h2>,
      this.#form,
      <DockedBar edge="bottom">
        <Button text="הוסף" icon="add" onTap={() => void this.run(() => this.#addNext(), { mask: false })} />
        {this.#delete}
      </DockedBar>,
    );
    // A clause without ranges gets one empty row. As `#delete` is disabled for a single row, the
    // methods that use `at(-1)!` find one.
    for (const range of ranges.length ? ranges : [new AgreementDateRange()]) this.#show(range);
    this.#arrange();
  }

  #show(range: AgreementDateRange): PriceRangeFields {
    const terms = termsOf(Number(this.agreementFields[0]), this.issue);
    const row = create(PriceRangeFields, { range, terms, isFirst: !this.#rows.length });
    // A cleared date is passed over, so the null that `#checkStart` sets can't begin another
    // check.
    row.from.on('change', (_, date) => date && void this.#checkStart(row, date));
    this.#form.append(row);
    return row;
  }

  /** Only the last range is open to changes, and what lacks a value, as after a change of the agreement's type. */
  #arrange(): void {
    const rows = this.#rows;
    for (const [index, row] of rows.entries()) {
      const next = rows[index + 1];
      row.disabled = next !== undefined && !row.lacking;
      // The first start is never open to changes, as it is stored as 0 whatever the field shows.
      row.from.disabled = index === 0 || next !== undefined;
      row.until.value = next?.from.value ?? null;
    }
    this.#delete.disabled = rows.length < 2;
  }

  async #checkStart(row: PriceRangeFields, date: Date): Promise<void> {
    const before = this.#rows[this.#rows.indexOf(row) - 1];
    // Equal days are refused too: after a range from 1 March, neither 1 February nor 1 March will
    // do. A row before it without a start, such as the first, sets no limit.
    const isLater = !before?.from.value || before.from.value < date;
    if (!isLater) row.from.value = null;
    // Comes before the message, so that the row above doesn't show the refused day as its end
    // meanwhile.
    this.#arrange();
    if (!isLater) await alert('שגיאה', 'התאריך גדול מהתאריך הקודם');
  }

  async #addNext(): Promise<void> {
    const { lacking } = this.#rows.at(-1)!;
    if (lacking) return refuse(this, { message: 'יש למלאות את כל השדות', field: lacking });
    const row = this.#show(new AgreementDateRange());
    this.#arrange();
    row.scrollIntoView({ behavior: 'smooth', block: 'nearest' });
  }

  #removeLast(): void {
    const row = this.#rows.at(-1)!;
    // A phantom was never stored, so there is nothing to delete for it.
    if (!row.range.phantom) this.#removed.push(row.range);
    row.destroy();
    this.#arrange();
  }

  protected override async confirm(): Promise<void> {
    const [, description, id] = this.agreementFields;
    const agreementId = Number(id);
    if (!(await agreementsManager.forceRetroactiveCalculature(agreementId, String(description)))) return;

    const rows = this.#rows;
    // A last row that was added but not filled is left out, and the range before it becomes the
    // open one. A single row stays, since a clause needs at least one range.
    if (rows.length > 1 && rows.at(-1)!.isUntouched) rows.pop();
    const field = rows.map(({ lacking }) => lacking).find(Boolean);
    if (field) return refuse(this, { message: rows.length > 1 ? 'יש למלאות את כל השדות' : 'אין רשומות מלאות', field });

    const startOf = (row: PriceRangeFields) => toSeconds(row.from.value!);
    // Copies: what isn't stored in the end must not look so elsewhere.
    const ranges = rows.map((row, index) => {
      const next = rows[index + 1];
      // With a second row from 1 March, the first range gets 0 to 1 March and the second 1 March
      // to `OPEN_END`: neither gap nor overlap.
      const span = { start: index ? startOf(row) : 0, finish: next ? startOf(next) : OPEN_END };
      return new AgreementDateRange({
        ...row.range.getData(),
        ...row.values,
        ...span,
        clauseType: this.issue,
        agreementId,
      });
    });
    const removed = this.#removed.map((range) => new AgreementDateRange({ ...range.getData(), isDeleted: 1 }));
    // Kept and removed ranges go in one call. If it fails, the screen stays open with its rows.
    const isStored = await this.run(() => agreementsManager.saveAgreementDateRanges([...ranges, ...removed]));
    if (!isStored) return;
    // Has to follow the save, because entries are priced by the stored terms.
    if (await agreementsManager.isInUse(agreementId)) await reprice(agreementId);
    const agreementDateRange = new RecordStore(ranges);
    this.complete(new controllerEvents.AgreementDateRangeEdited({ agreementDateRange, issue: this.issue }));
  }
}
