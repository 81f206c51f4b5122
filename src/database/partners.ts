/*
 * Counts what still refers to a supplier, an expense type or a client, moves expenses from one to
 * another, and finds the lectures and incomes that billing asks for. The counts look only at rows
 * whose entry is not deleted, while the transfers move the expenses of deleted entries too. The
 * functions take the database as `this`, so they work only as its methods.
 */
import type { LoadConfig } from '../data/loadConfig';
import { Income } from '../model/Income';
import { toSeconds } from '../platform/DateUtils';
import type { RecordStore } from '../platform/RecordStore';
import type { Database } from './Database';

interface Identified {
  readonly id: number;
}

/**
 * Table and column go into the SQL text because a mark can stand only for a value, so pass fixed
 * names here. `IS NOT 1` also keeps entries whose flag is null, which `!= 1` would drop.
 */
const usedBy = (item: 'expenses' | 'incomes', column: string) => `
  SELECT count(*) FROM ${item} JOIN entries ON entries.rowid = ${item}.entryId AND entries.isDeleted IS NOT 1
  WHERE ${item}.${column} = ?`;

/** Suppliers, clients and expense types, and what still refers to them. */
export const partners = {
  existingSupplierInExpense(this: Database, supplierId: number): Promise<number> {
    return this.number(usedBy('expenses', 'supplierId'), [supplierId]);
  },

  loadIsExpenseTypeUsedExpenses(this: Database, expenseTypeId: number): Promise<number> {
    return this.number(usedBy('expenses', 'expenseTypeId'), [expenseTypeId]);
  },

  existingClientInIncome(this: Database, clientId: number): Promise<number> {
    return this.number(usedBy('incomes', 'clientId'), [clientId]);
  },

  /** The type of the supplier's latest expense. */
  async loadLatestExpenseTypeBySupplierId(this: Database, supplierId: number): Promise<Identified | undefined> {
    const [id] = await this.values(
      `SELECT expenseTypeId FROM expenses JOIN entries ON entries.rowid = expenses.entryId AND entries.isDeleted IS NOT 1
       WHERE supplierId = ? AND expenseTypeId > 0 ORDER BY entries.start DESC, expenses.rowid DESC LIMIT 1`,
      [supplierId],
    );
    return id ? { id } : undefined;
  },

  // Afterwards existingSupplierInExpense gives 0 for the source; the supplier's own record is left
  // as it is.
  async transferExpensesBySupplier(this: Database, source: Identified, target: Identified): Promise<void> {
    await this.query('UPDATE expenses SET supplierId = ? WHERE supplierId = ?', [target.id, source.id]);
  },

  async transferExpensesByExpenseType(this: Database, source: Identified, target: Identified): Promise<void> {
    await this.query('UPDATE expenses SET expenseTypeId = ? WHERE expenseTypeId = ?', [target.id, source.id]);
  },

  /** The client's lectures that took place before the limit and are not billed yet. */
  loadLecturesByClientUpToDate(this: Database, clientId: number, limit: Date): Promise<number[]> {
    // An incomeId of null or 0 both mean not billed, and a lecture that starts in the very second
    // of the limit is left out.
    return this.values(
      `SELECT lectures.rowid FROM lectures
       JOIN entries ON entries.rowid = lectures.entryId AND entries.status = 2 AND entries.isDeleted IS NOT 1
       WHERE lectures.clientId = ? AND coalesce(lectures.incomeId, 0) = 0 AND entries.start < ? ORDER BY entries.start`,
      [clientId, toSeconds(limit)],
    );
  },

  async checkingIfIncomeIsLecture(this: Database, incomeId: number): Promise<boolean> {
    return (await this.number('SELECT count(*) FROM lectures WHERE incomeId = ?', [incomeId])) > 0;
  },

  /** Incomes other than from the sale of equipment and fixed assets. */
  loadIncomesWithoutEstate(this: Database, config: LoadConfig<typeof Income> = {}): Promise<RecordStore<Income>> {
    // The condition on incomeType comes last, so it replaces one the caller gives for that field;
    // the caller's other conditions stay.
    const conditions = { ...config.fields?.conditions, incomeType: { not: 1 } };
    return this.loadRecordsByConfig(Income, { ...config, fields: { ...config.fields, conditions } });
  },
};
