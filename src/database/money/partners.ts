/*
 * Tells whether suppliers, clients and expense types are still in use, moves expenses from one to
 * another, and undoes or updates what hangs on an income. The counts of use leave out deleted
 * entries, so 0 means that no entry still standing refers to the partner. An income reaches
 * further than its own row: its status is shared with its invoices and receipts, and lectures and
 * tests point to it as what paid for them. `releaseIncome` cuts those last links, after which the
 * lectures can be found as unbilled again.
 */
import type { LoadConfig } from '../../data/loadConfig';
import { Income } from '../../model/Income';
import { toSeconds } from '../../platform/DateUtils';
import type { RecordStore } from '../../platform/RecordStore';
import type { Database } from '../Database';
import { IS_DONE } from '../fragments';
import { documentsOf } from './documents';

interface Identified {
  readonly id: number;
}

/**
 * Written with ?1 and not a plain ?, so that two of these can stand in one statement and share one
 * value.
 */
const usedBy = (item: 'expenses' | 'incomes' | 'lectures', column: string) => `
  SELECT count(*) FROM ${item} JOIN entries ON entries.rowid = ${item}.entryId AND entries.isDeleted IS NOT 1
  WHERE ${item}.${column} = ?1`;

/**
 * The entry of the income, those of its invoices, and those of its receipts, whether linked
 * directly or carried by one of the invoices. For an income with one invoice that carries a
 * receipt, that makes three entries. An invoice without a receipt adds only its own, and UNION
 * drops an entry found twice.
 */
const ENTRIES_OF_INCOME = `
  WITH issued AS (
    SELECT invoices.entryId, invoices.receiptId FROM incomeInvoices
    JOIN invoices ON invoices.rowid = incomeInvoices.invoiceId WHERE incomeId = ?1
  )
  SELECT entryId FROM incomes WHERE rowid = ?1
  UNION SELECT entryId FROM issued
  UNION SELECT entryId FROM receipts WHERE rowid IN (
    SELECT receiptId FROM issued UNION SELECT receiptId FROM incomeReceipts WHERE incomeId = ?1)`;

/** Suppliers, clients and expense types, what still refers to them, and what incomes paid for. */
export const partners = {
  existingSupplierInExpense(this: Database, supplierId: number): Promise<number> {
    return this.number(usedBy('expenses', 'supplierId'), [supplierId]);
  },

  loadIsExpenseTypeUsedExpenses(this: Database, expenseTypeId: number): Promise<number> {
    return this.number(usedBy('expenses', 'expenseTypeId'), [expenseTypeId]);
  },

  /** Lectures count too: without their client, they would no longer load. */
  existingClientInIncome(this: Database, clientId: number): Promise<number> {
    // A client with two incomes and one lecture gives 3.
    return this.number(`SELECT (${usedBy('incomes', 'clientId')}) + (${usedBy('lectures', 'clientId')})`, [clientId]);
  },

  /** The type of the supplier's latest expense. */
  async loadLatestExpenseTypeBySupplierId(this: Database, supplierId: number): Promise<Identified | undefined> {
    // Expenses without a type are passed over, so this can be an older expense than the supplier's
    // very last. Of two with the same date, the one with the higher rowid wins.
    const [id] = await this.values(
      `SELECT expenseTypeId FROM expenses JOIN entries ON entries.rowid = expenses.entryId AND entries.isDeleted IS NOT 1
       WHERE supplierId = ? AND expenseTypeId > 0 ORDER BY entries.start DESC, expenses.rowid DESC LIMIT 1`,
      [supplierId],
    );
    return id ? { id } : undefined;
  },

  // Takes the expenses of deleted entries along too, so none is left pointing to the source.
  // Afterwards `existingSupplierInExpense` gives 0 for it. The source itself is not removed here.
  async transferExpensesBySupplier(this: Database, source: Identified, target: Identified): Promise<void> {
    await this.query('UPDATE expenses SET supplierId = ? WHERE supplierId = ?', [target.id, source.id]);
  },

  // As with suppliers, deleted expenses move too.
  async transferExpensesByExpenseType(this: Database, source: Identified, target: Identified): Promise<void> {
    await this.query('UPDATE expenses SET expenseTypeId = ? WHERE expenseTypeId = ?', [target.id, source.id]);
  },

  /** The client's lectures that took place before the limit and are not billed yet, nor were by an older version. */
  loadLecturesByClientUpToDate(this: Database, clientId: number, limit: Date): Promise<number[]> {
    // Unbilled means an `incomeId` of 0, as `releaseIncome` leaves it, or NULL. The older link,
    // `clientInvoiceId`, holds a lecture back only if its invoice meets `IS_DONE`. A lecture that
    // starts exactly at the limit is left out, and the oldest comes first.
    return this.values(
      `SELECT lectures.rowid FROM lectures
       JOIN entries ON entries.rowid = lectures.entryId AND entries.status = 2 AND entries.isDeleted IS NOT 1
       WHERE lectures.clientId = ? AND coalesce(lectures.incomeId, 0) = 0 AND entries.start < ?
         AND NOT EXISTS (SELECT 1 FROM ${documentsOf.client.invoices} WHERE owner.rowid = clientInvoiceId AND ${IS_DONE})
       ORDER BY entries.start`,
      [clientId, toSeconds(limit)],
    );
  },

  async checkingIfIncomeIsLecture(this: Database, incomeId: number): Promise<boolean> {
    return (await this.number('SELECT count(*) FROM lectures WHERE incomeId = ?', [incomeId])) > 0;
  },

  /** Of the income and of its documents. */
  async changeStatusOfIncome(this: Database, incomeId: number, status: number): Promise<void> {
    // The status is ?2 because the inner query already reads the income's id as ?1, in several
    // places.
    await this.query(`UPDATE entries SET status = ?2 WHERE rowid IN (${ENTRIES_OF_INCOME})`, [incomeId, status]);
  },

  /** Lets all that the income paid for be charged again, and answers what that was. */
  async releaseIncome(this: Database, incomeId: number): Promise<{ lectureIds: number[]; testIds: number[] }> {
    // Both lists are read before anything changes: the statements below erase the very links by
    // which they are found.
    const lectureIds = await this.values('SELECT rowid FROM lectures WHERE incomeId = ?', [incomeId]);
    const testIds = await this.values('SELECT testOtherStudentsId FROM testOtherStudentsIncomes WHERE incomeId = ?', [
      incomeId,
    ]);
    // The links go before `isPaid` is reset, because the last statement asks which tests an income
    // still pays for. A test linked to incomes 3 and 4 stays paid when 3 is released. In the other
    // order, the income's own links would still be found and its tests would all stay paid.
    await this.run([
      { query: 'UPDATE lectures SET incomeId = 0 WHERE incomeId = ?', values: [incomeId] },
      { query: 'DELETE FROM testOtherStudentsIncomes WHERE incomeId = ?', values: [incomeId] },
      {
        query: `UPDATE testsOtherStudents SET isPaid = 0 WHERE rowid IN (SELECT value FROM json_each(?))
          AND rowid NOT IN (SELECT testOtherStudentsId FROM testOtherStudentsIncomes WHERE incomeId > 0)`,
        values: [JSON.stringify(testIds)],
      },
    ]);
    return { lectureIds, testIds };
  },

  /** Incomes other than from the sale of equipment and fixed assets. */
  loadIncomesWithoutEstate(this: Database, config: LoadConfig<typeof Income> = {}): Promise<RecordStore<Income>> {
    // Placed last, this replaces a condition on `incomeType` that the caller may have given; the
    // other conditions stay. The caller's `config` is copied, not changed.
    const conditions = { ...config.fields?.conditions, incomeType: { not: 1 } };
    return this.loadRecordsByConfig(Income, { ...config, fields: { ...config.fields, conditions } });
  },
};
