/*
 * Stores incomes together with their documents and frees what they paid for when they are
 * cancelled or deleted. The three ways of writing meet in `#store`, which runs the given `write`
 * in one transaction and announces the income on commit. Status and deletion are first set in
 * memory by `changeEntries`, then written inside that transaction. `#release` joins it too, so the
 * freed lectures and tests are never stored without the change that freed them.
 */
import { getDataForSelectFromStore, type SelectOption } from '../core/selectOptions';
import { provide } from '../core/services';
import type { LoadConfig } from '../data/loadConfig';
import type { Database } from '../database/Database';
import { Entry } from '../model/Entry';
import type { Income } from '../model/Income';
import type { IncomeDescription } from '../model/IncomeDescription';
import type { ItemManager, SaveOptions } from '../model/services';
import type { RecordStore } from '../platform/RecordStore';
import { changeEntries } from './changeEntries';
import { forwarding } from './forwarding';
import { entriesOf } from './itemDocument';
import { keepNumbers } from './keepNumbers';
import { Manager } from './Manager';
import { testOtherStudentsIncomesManager } from './TestOtherStudentsIncomesManager';

/** What clients pay the school, and the stored descriptions to choose from. */
export class IncomesManager
  extends forwarding(
    Manager,
    'loadIncomeByIdAndConfig',
    'loadIncomesByConfig',
    'loadIncomesWithoutEstate',
    'saveAllIncomes',
    'saveDescription',
    'sumIncomeInvoicesByTimeSpanAndVehicles',
    'sumIncomeReceiptsByTimeSpanAndVehicles',
  )
  implements ItemManager<Income>
{
  loadEntries(config?: LoadConfig<typeof Income>): Promise<RecordStore<Income>> {
    return this.db.loadIncomesByConfig(config);
  }

  save(income: Income, options?: SaveOptions): Promise<Income> {
    return this.saveIncome(income, options);
  }

  saveIncome(income: Income, options?: SaveOptions): Promise<Income> {
    // The invoice goes first; the receipt counts only where the income has no invoice.
    const issued = income.incomeInvoices.first()?.invoice ?? income.incomeReceipts.first()?.receipt;
    const write = (db: Database) => db.saveIncome(income);
    // Only a document that is not stored yet goes through `keepNumbers`; an income with a stored
    // document, or with none, is written directly.
    return this.#store(income, (db) => (issued?.phantom ? keepNumbers(db, issued, write) : write(db)), options);
  }

  async #store(
    income: Income,
    write: (db: Database) => Promise<Income>,
    { db = this.db, silent }: SaveOptions = {},
  ): Promise<Income> {
    // Taken before the write, after which the income is no longer new.
    const name = income.phantom ? 'IncomeCreated' : 'IncomeEdited';
    const saved = await db.transaction(write);
    // `db` may belong to a larger transaction of the caller, and the event then waits for that
    // one.
    if (!silent) db.onCommit(() => this.fireManagerEvent(name, { income: saved }));
    return saved;
  }

  /** The income's documents go along, held by the record or not. */
  changeStatus(income: Income, status: number): Promise<Income> {
    return changeEntries(entriesOf(income), { status }, () =>
      this.#store(income, async (db) => {
        // Works by the income's id, so it also reaches documents that this record has not loaded.
        await db.changeStatusOfIncome(income.id, status);
        // With any other status the lectures and tests stay paid for.
        if (status === Entry.STATUS_CANCELLED) await this.#release(income, db);
        return db.saveIncome(income);
      }),
    );
  }

  /** The income's documents go along, held by the record or not. */
  deleteEntry(income: Income): Promise<Income> {
    return changeEntries(entriesOf(income), { isDeleted: 1 }, () =>
      this.#store(income, async (db) => {
        // The income is written before it is deleted by id, and its saved record is what the
        // caller gets.
        const saved = await db.saveIncome(income);
        await db.deletingIncome(income.id);
        await this.#release(income, db);
        return saved;
      }),
    );
  }

  /** The lectures and tests that the income paid for can be charged again, and the screens hear of it. */
  async #release({ id }: Income, db: Database): Promise<void> {
    // The ids come from the release itself, as afterwards nothing ties these lectures and tests to
    // the income.
    const { lectureIds, testIds } = await db.releaseIncome(id);
    // Memory and screens follow only after the commit, so a failed transaction leaves them
    // matching the database.
    db.onCommit(() => {
      testOtherStudentsIncomesManager.forgetIncome(id);
      // The events carry an id alone, as the records are not loaded here.
      for (const lectureId of lectureIds) this.postManagerEvent('LectureEdited', { lectureId });
      for (const testOtherStudentsId of testIds) {
        this.postManagerEvent('TestOtherStudentsEdited', { testOtherStudentsId });
      }
    });
  }

  loadDescriptions(): Promise<RecordStore<IncomeDescription>> {
    return this.db.loadDescriptions();
  }

  async getDescriptionsForPicker(): Promise<SelectOption<IncomeDescription>[]> {
    // Waits for the stored descriptions and shows each by its own text.
    return getDataForSelectFromStore(await this.loadDescriptions(), ({ description }) => description, true);
  }
}

export const incomesManager = provide('IncomesManager', new IncomesManager());
