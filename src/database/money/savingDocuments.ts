/*
 * Stores receipts, invoices, incomes and expenses together with the payment lines of the receipts
 * they carry. Data goes from the outside in: the document and its has-one associations come first,
 * then the records that hold its id, and payment lines last, because they need the id of their
 * receipt. Student documents run inside `reopenIfUnpaid`, while sponsor receipts, incomes and
 * expenses open a transaction themselves. Joining a receipt to an invoice saves no model at all
 * and only changes one column.
 */
import type { Expense } from '../../model/Expense';
import type { Income } from '../../model/Income';
import type { Receipt } from '../../model/Receipt';
import type { SponsorReceipt } from '../../model/SponsorReceipt';
import type { StudentInvoice } from '../../model/StudentInvoice';
import type { StudentReceipt } from '../../model/StudentReceipt';
import type { Database } from '../Database';
import { allOf, saveOwned } from '../saving';
import { reopenIfUnpaid } from '../students/reopening';

/** The payment lines that a receipt holds. */
async function savePayments(db: Database, receipt: Receipt | undefined): Promise<void> {
  // A document may carry no receipt, as an unpaid invoice does, and then there is nothing to
  // write.
  if (!receipt) return;
  // The receipt must be saved before this point: its id becomes the `receiptId` of every line
  // below.
  await saveOwned(db, receipt.cashpayments, 'receiptId', receipt.id);
  await saveOwned(db, receipt.chequepayments, 'receiptId', receipt.id);
  await saveOwned(db, receipt.creditpayments, 'receiptId', receipt.id);
  await saveOwned(db, receipt.transferpayments, 'receiptId', receipt.id);
  await saveOwned(db, receipt.apppayments, 'receiptId', receipt.id);
  await saveOwned(db, receipt.barterpayments, 'receiptId', receipt.id);
}

/**
 * Takes the invoice's id and then its new student's id. If invoice 7 moves from student 1 to
 * student 2, entries in files of student 1 that point to 7 get 0, while those in files of student
 * 2 keep the link.
 */
const UNPAY_OTHERS = `
  UPDATE studentEntries SET studentInvoiceId = 0
  WHERE studentInvoiceId = ? AND studentFileId NOT IN (SELECT rowid FROM studentFiles WHERE studentId = ?)`;

/** Documents with their entries and payment lines; each save writes all of it or nothing. */
export const savingDocuments = {
  saveStudentReceipt(this: Database, studentReceipt: StudentReceipt): Promise<StudentReceipt> {
    return reopenIfUnpaid(this, 'studentReceipts', studentReceipt, async (db) => {
      await studentReceipt.saveIncludingHasOneAssociations(db);
      await savePayments(db, studentReceipt.receipt);
      return studentReceipt;
    });
  },

  saveSponsorReceipt(this: Database, sponsorReceipt: SponsorReceipt): Promise<SponsorReceipt> {
    return this.transaction(async (db) => {
      await sponsorReceipt.saveIncludingHasOneAssociations(db);
      await savePayments(db, sponsorReceipt.receipt);
      return sponsorReceipt;
    });
  },

  /** An invoice that was made out to the wrong student pays for nothing of his any more. */
  saveStudentInvoice(this: Database, studentInvoice: StudentInvoice): Promise<StudentInvoice> {
    return reopenIfUnpaid(this, 'studentInvoices', studentInvoice, async (db) => {
      // Worked out before the save, while the record can still be compared with what was stored. A
      // phantom has no row yet, so no entries can point to it.
      const isOthers = !studentInvoice.phantom && studentInvoice.isChanged('studentId');
      await studentInvoice.saveIncludingHasOneAssociations(db);
      if (isOthers) await db.query(UNPAY_OTHERS, [studentInvoice.id, studentInvoice.studentId]);
      // The receipt hangs on the inner invoice, and either of them may be absent.
      await savePayments(db, studentInvoice.invoice?.receipt);
      return studentInvoice;
    });
  },

  /** Joins a student's receipt to an invoice: from then on they are one invoice-receipt. */
  async setStudentInvoiceStudentReceiptId(
    this: Database,
    studentInvoiceId: number,
    studentReceiptId: number,
  ): Promise<void> {
    // Both arguments are ids of the student's own rows, so each is first translated to the receipt
    // or invoice behind it. The bound values are in the reverse order of the arguments. An unknown
    // receipt id would make the subquery NULL and clear the invoice's `receiptId`.
    await this.query(
      `UPDATE invoices SET receiptId = (SELECT receiptId FROM studentReceipts WHERE rowid = ?)
       WHERE rowid = (SELECT invoiceId FROM studentInvoices WHERE rowid = ?)`,
      [studentReceiptId, studentInvoiceId],
    );
  },

  saveIncome(this: Database, income: Income): Promise<Income> {
    return this.transaction(async (db) => {
      await income.saveIncludingHasOneAssociations(db);
      // Both lists of links are saved before the loops below, which reach the receipts through
      // them.
      await saveOwned(db, income.incomeInvoices, 'incomeId', income.id);
      await saveOwned(db, income.incomeReceipts, 'incomeId', income.id);
      for (const { invoice } of allOf(income.incomeInvoices)) await savePayments(db, invoice?.receipt);
      for (const { receipt } of allOf(income.incomeReceipts)) await savePayments(db, receipt);
      return income;
    });
  },

  saveExpense(this: Database, expense: Expense): Promise<Expense> {
    return this.transaction(async (db) => {
      await expense.saveIncludingHasOneAssociations(db);
      // The links store the expense's id, so they can't be saved before the expense itself.
      await saveOwned(db, expense.expenseInvoices, 'expenseId', expense.id);
      await saveOwned(db, expense.expenseReceipts, 'expenseId', expense.id);
      for (const { invoice } of allOf(expense.expenseInvoices)) await savePayments(db, invoice?.receipt);
      for (const { receipt } of allOf(expense.expenseReceipts)) await savePayments(db, receipt);
      return expense;
    });
  },
};
