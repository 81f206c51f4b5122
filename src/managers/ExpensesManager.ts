/*
 * Stores expenses and their types and tells the screens of changes to an expense. `save` and
 * `changeStatus` both end in `saveExpense`, which writes and then announces on commit;
 * `deleteEntry` has its own way, since it deletes by id and fires the event itself. Both changes
 * go through `changeEntries`, which sets the fields in memory before the write and puts them back
 * if it fails.
 */
import { provide } from '../core/services';
import type { LoadConfig } from '../data/loadConfig';
import type { Expense } from '../model/Expense';
import type { ExpenseType } from '../model/ExpenseType';
import type { ItemManager, SaveOptions } from '../model/services';
import type { RecordStore } from '../platform/RecordStore';
import { changeEntries } from './changeEntries';
import { forwarding } from './forwarding';
import { entriesOf } from './itemDocument';
import { Manager } from './Manager';

/** What the school pays its suppliers, by types of expenses. */
export class ExpensesManager
  extends forwarding(
    Manager,
    'countingGasByTimeSpanAndVehicles',
    'deleteExpenseType',
    'deletingExpense',
    'deletingExpenseTypeVats',
    'loadExpenseByIdAndConfig',
    'loadExpenseTypeByIdAndConfig',
    'loadExpenseTypesByConfig',
    'loadExpensesByExpenseTypeForReport',
    'loadLatestExpenseTypeBySupplierId',
    'saveExpenseType',
    'saveExpenseTypesStore',
    'sumExpenseInvoicesByTimeSpanAndVehicles',
    'sumExpenseReceiptsByTimeSpanAndVehicles',
    'sumExpensesByTimeSpanAndVehicles',
    'sumGasByTimeSpanAndVehicles',
    'sumMonthlyExpensesByYearFilterVehicle',
  )
  implements ItemManager<Expense>
{
  loadEntries(config?: LoadConfig<typeof Expense>): Promise<RecordStore<Expense>> {
    return this.db.loadExpensesByConfig(config);
  }

  save(expense: Expense, options?: SaveOptions): Promise<Expense> {
    return this.saveExpense(expense, options);
  }

  async saveExpense(expense: Expense, { db = this.db, silent }: SaveOptions = {}): Promise<Expense> {
    // Read before the write, because a stored expense no longer counts as new.
    const name = expense.phantom ? 'ExpenseCreated' : 'ExpenseEdited';
    const saved = await db.saveExpense(expense);
    // Within a caller's transaction the event waits for its commit, so no screen reloads rows that
    // are not yet final.
    if (!silent) db.onCommit(() => this.fireManagerEvent(name, { entry: saved }));
    return saved;
  }

  /** The document is the supplier's, and stays as it is. */
  changeStatus(expense: Expense, status: number): Promise<Expense> {
    // Only the expense's own entry is passed, unlike in `deleteEntry`, which takes those of its
    // document too.
    return changeEntries([expense.getEntry()], { status }, () => this.saveExpense(expense));
  }

  async deleteEntry(expense: Expense): Promise<Expense> {
    await changeEntries(entriesOf(expense), { isDeleted: 1 }, () => this.db.deletingExpense(expense.id));
    // Reached only if the deletion succeeded, as a failure rejects on the line before.
    this.fireManagerEvent('ExpenseEdited', { entry: expense });
    return expense;
  }

  /**
   * Any positive answer of the query means that the type is used.
   */
  async isTypeInUse(expenseTypeId: number): Promise<boolean> {
    return (await this.db.loadIsExpenseTypeUsedExpenses(expenseTypeId)) > 0;
  }

  transferExpenses(from: ExpenseType, to: ExpenseType): Promise<void> {
    return this.db.transferExpensesByExpenseType(from, to);
  }
}

export const expensesManager = provide('ExpensesManager', new ExpensesManager());
