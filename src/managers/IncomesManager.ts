import { getDataForSelectFromStore, type SelectOption } from '../core/selectOptions';
import { provide } from '../core/services';
import type { LoadConfig } from '../data/loadConfig';
import type { Database } from '../database/Database';
import type { Income } from '../model/Income';
import type { IncomeDescription } from '../model/IncomeDescription';
import type { ItemManager, SaveOptions } from '../model/services';
import type { RecordStore } from '../platform/RecordStore';
import { changeEntries } from './changeEntries';
import { forwarding } from './forwarding';
import { documentOf } from './itemDocument';
import { Manager } from './Manager';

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
    return this.#store(income, (db) => db.saveIncome(income), options);
  }

  async #store(
    income: Income,
    write: (db: Database) => Promise<Income>,
    { db = this.db, silent }: SaveOptions = {},
  ): Promise<Income> {
    const name = income.phantom ? 'IncomeCreated' : 'IncomeEdited';
    const saved = await db.transaction(write);
    if (!silent) db.onCommit(() => this.fireManagerEvent(name, { income: saved }));
    return saved;
  }

  /** The income's document goes along. */
  changeStatus(income: Income, status: number): Promise<Income> {
    const { invoice, entries } = documentOf(income);
    return changeEntries(entries, { status }, () =>
      this.#store(income, async (db) => {
        if (invoice?.receiptId && !invoice.receipt?.entry) await db.changeStatusReceiptOfInvoice(invoice.id, status);
        return db.saveIncome(income);
      }),
    );
  }

  /** The income's document goes along. */
  deleteEntry(income: Income): Promise<Income> {
    const { invoice, entries } = documentOf(income);
    return changeEntries(entries, { isDeleted: 1 }, () =>
      this.#store(income, async (db) => {
        const saved = await db.saveIncome(income);
        const receipt = invoice?.receiptId ? await invoice.fetch('receipt', db) : undefined;
        if (receipt) await db.deleteReceipt(receipt.id, receipt.entryId);
        return saved;
      }),
    );
  }

  loadDescriptions(): Promise<RecordStore<IncomeDescription>> {
    return this.db.loadDescriptions();
  }

  async getDescriptionsForPicker(): Promise<SelectOption<IncomeDescription>[]> {
    return getDataForSelectFromStore(await this.loadDescriptions(), ({ description }) => description, true);
  }
}

export const incomesManager = provide('IncomesManager', new IncomesManager());
