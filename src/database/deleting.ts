import type { Statement } from '../platform/sqlite/protocol';
import type { Database } from './Database';
import { reopenIfUnpaid } from './students/reopening';

const PAYMENTS = [
  'cashPayments',
  'chequePayments',
  'creditPayments',
  'transferPayments',
  'appPayments',
  'barterPayments',
] as const;

const mark = (table: string, value: number, where = 'rowid = ?'): Statement => ({
  query: `UPDATE ${table} SET isDeleted = 1 WHERE ${where}`,
  values: [value],
});

/** Marks the row of one table. */
function one(table: string) {
  return async function (this: Database, id: number): Promise<void> {
    await this.run([mark(table, id)]);
  };
}

/** The payment lines of receipts, whose ids a statement selects from one value. */
const markPayments = (receipts: string, value: number) =>
  PAYMENTS.map((table) => mark(table, value, `receiptId IN (${receipts})`));

/** Invoices and receipts with their entries and payment lines. */
const markDocuments = (receipts: string, invoices: string, value: number) => [
  mark('entries', value, `rowid IN (SELECT entryId FROM receipts WHERE rowid IN (${receipts}))`),
  mark('entries', value, `rowid IN (SELECT entryId FROM invoices WHERE rowid IN (${invoices}))`),
  ...markPayments(receipts, value),
];

const receiptsOf = (invoices: string) =>
  `SELECT receiptId FROM invoices WHERE receiptId > 0 AND rowid IN (${invoices})`;

/** What an invoice was for is unpaid again once that no longer stands. */
const unpay = (studentInvoiceId: number): Statement => ({
  query: 'UPDATE studentEntries SET studentInvoiceId = 0 WHERE studentInvoiceId = ?',
  values: [studentInvoiceId],
});

/** An income or expense goes with its entry and its documents. */
function withDocuments(item: 'income' | 'expense') {
  const invoices = `SELECT invoiceId FROM ${item}Invoices WHERE ${item}Id = ?1`;
  const receipts = `SELECT receiptId FROM ${item}Receipts WHERE ${item}Id = ?1 UNION ${receiptsOf(invoices)}`;
  return async function (this: Database, id: number): Promise<void> {
    await this.run([
      mark('entries', id, `rowid = (SELECT entryId FROM ${item}s WHERE rowid = ?)`),
      ...markDocuments(receipts, invoices, id),
    ]);
  };
}

/** Nothing is removed: deleted rows are marked, and no load answers them. */
export const deleting = {
  deletingClient: one('clients'),
  deletingPickupPlace: one('places'),
  deletingInstantText: one('instantText'),
  deleteSponsor: one('sponsors'),
  deletingStudentFile: one('studentFiles'),
  deleteAgreement: one('agreements'),
  deletingSupplier: one('supplier'),
  deleteTeacher: one('teachers'),
  deletingTester: one('testers'),
  deletingVehicle: one('vehicles'),

  async deletingStudent(this: Database, studentId: number): Promise<void> {
    await this.run([mark('students', studentId), mark('studentFiles', studentId, 'studentId = ?')]);
  },

  async deleteExpenseType(this: Database, expenseTypeId: number): Promise<void> {
    await this.run([mark('expenseTypes', expenseTypeId), mark('expenseTypesVats', expenseTypeId, 'expenseTypeId = ?')]);
  },

  /** The VAT shares of an expense type, before it gets new ones. */
  async deletingExpenseTypeVats(this: Database, expenseTypeId: number): Promise<void> {
    await this.run([mark('expenseTypesVats', expenseTypeId, 'expenseTypeId = ?')]);
  },

  async deleteReceipt(this: Database, receiptId: number, entryId: number): Promise<void> {
    await reopenIfUnpaid(this, 'receipts', { id: receiptId }, (db) =>
      db.run([mark('entries', entryId), ...markPayments('SELECT ?', receiptId)]),
    );
  },

  async deleteStudentInvoice(this: Database, studentInvoiceId: number): Promise<void> {
    const invoices = 'SELECT invoiceId FROM studentInvoices WHERE rowid = ?';
    await reopenIfUnpaid(this, 'studentInvoices', { id: studentInvoiceId }, (db) =>
      db.run([...markDocuments(receiptsOf(invoices), invoices, studentInvoiceId), unpay(studentInvoiceId)]),
    );
  },

  async unpayEntriesOfInvoice(this: Database, studentInvoiceId: number): Promise<void> {
    await this.run([unpay(studentInvoiceId)]);
  },

  deletingIncome: withDocuments('income'),
  deletingExpense: withDocuments('expense'),
};
