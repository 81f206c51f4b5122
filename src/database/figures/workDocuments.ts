/*
 * Gathers the invoices and receipts of a time span from all parties, then completes each row with
 * what is stored elsewhere. One UNION ALL statement fetches the documents; the ids in its rows
 * drive three further lookups, for invoice numbers, receipt numbers and payment lines, which are
 * matched in memory by id. The two document fragments and the six payment selects must keep their
 * columns in the same order, because a union matches them by position.
 */
import type { TimeSpan } from '../../core/TimeSpan';
import type { Database } from '../Database';
import { chosen, formattedName } from '../fragments';
import { numbersOf, OWN_NUMBER } from '../money/documentSeries';
import { documentsOf, issuedIn, OF_CHOSEN } from '../money/documents';
import { CARD_CONFIRMATION } from '../money/payments';
import { secondsOf } from '../periods';

/** A line of a receipt; which details it has depends on the means. */
export interface PaymentLine {
  means: 'cheque' | 'transfer' | 'credit' | 'cash' | 'app' | 'barter';
  sum: number;
  /**
   * Positional, in the order in which `PAYMENTS` names the columns of each means; empty for cash
   * and barter.
   */
  details: (string | number | null)[];
}

export interface WorkDocument {
  party: 'student' | 'income' | 'sponsor' | 'client' | 'expense';
  /** Whole seconds. */
  date: number;
  /** The first name of a student; a client, sponsor or supplier. */
  who: string;
  /** The last name of a student; what an income was for, or the type of an expense. */
  what: string;
  sum: number;
  /** An invoice-receipt is both. */
  isInvoice: boolean;
  isReceipt: boolean;
  number: string;
  payments: PaymentLine[];
}

/**
 * The first select names the columns of the whole union, so these aliases hold for receipts too. A
 * missing receipt becomes 0, which later tells a plain invoice from an invoice-receipt.
 */
const INVOICE = `invoices.rowid AS invoiceId, coalesce(invoices.receiptId, 0) AS receiptId, coalesce(invoices.sum, 0) AS sum,
  ${OWN_NUMBER.invoices} AS ownNumber`;
/**
 * Follows `INVOICE` column by column; NULL in the place of invoiceId marks a row that is no
 * invoice.
 */
const RECEIPT = `NULL, receipts.rowid, receipts.readonly_sum, ${OWN_NUMBER.receipts}`;

const [FIRST_NAME, LAST_NAME] = ["coalesce(people.firstName, '')", "coalesce(people.lastName, '')"];
const EXPENSE_TYPE = '(SELECT name FROM expenseTypes WHERE expenseTypes.rowid = owner.expenseTypeId)';

type Source = [from: string, table: string, id: string, who: string, what: string, condition?: string];

/**
 * The condition is appended as it is, so it has to continue the clause that `issuedIn` ends with.
 */
const select = (party: WorkDocument['party'], document: string, [from, table, id, who, what, condition = '']: Source) =>
  `SELECT '${party}' AS party, entries.start AS date, ${who} AS who, ${what} AS what, ${document}
   ${issuedIn(from, table, id)} ${condition}`;

const { student, sponsor, income, client, expense } = documentsOf;

/** Sponsors, clients and suppliers have to do with the whole school, whatever was chosen. */
const DOCUMENTS = [
  select('student', INVOICE, [student.invoices, 'students', 'studentId', FIRST_NAME, LAST_NAME, OF_CHOSEN]),
  select('student', RECEIPT, [student.receipts, 'students', 'studentId', FIRST_NAME, LAST_NAME, OF_CHOSEN]),
  select('income', INVOICE, [income.invoices, 'clients', 'clientId', formattedName(), 'owner.description', OF_CHOSEN]),
  select('sponsor', INVOICE, [sponsor.invoices, 'sponsors', 'sponsorId', formattedName(), "''"]),
  select('client', INVOICE, [client.invoices, 'clients', 'clientId', formattedName(), 'entries.comment']),
  select('income', RECEIPT, [income.receipts, 'clients', 'clientId', formattedName(), 'owner.description', OF_CHOSEN]),
  select('sponsor', RECEIPT, [sponsor.receipts, 'sponsors', 'sponsorId', formattedName(), "''"]),
  select('expense', INVOICE, [expense.invoices, 'supplier', 'supplierId', formattedName(), EXPENSE_TYPE]),
  select('expense', RECEIPT, [expense.receipts, 'supplier', 'supplierId', formattedName(), EXPENSE_TYPE]),
].join(' UNION ALL ');

/**
 * The means is also the prefix of its table: 'cheque' reads chequePayments. `json_array` packs a
 * varying number of details into one column, so that all six selects fit one union.
 */
const lines = (means: PaymentLine['means'], ...details: string[]) => `
  SELECT receiptId, '${means}', sum, json_array(${details.join(', ')}) FROM ${means}Payments
  WHERE receiptId IN (SELECT value FROM json_each(?1)) AND isDeleted IS NOT 1`;

const PAYMENTS = [
  lines('cheque', 'bankId', 'branch', 'account', 'number', 'redemption'),
  lines('transfer', 'bankId', 'branch', 'confirmation'),
  lines('credit', CARD_CONFIRMATION),
  lines('cash'),
  lines('app', 'account', 'confirmationNumber', 'applicationName'),
  lines('barter'),
].join(' UNION ALL ');

async function paymentsOf(db: Database, receiptIds: readonly number[]): Promise<Map<number, PaymentLine[]>> {
  const payments = new Map<number, PaymentLine[]>();
  for (const [receiptId, means, sum, details] of (await db.query(PAYMENTS, [receiptIds])).rows) {
    const line = { means, sum, details: JSON.parse(String(details)) } as PaymentLine;
    // Several payments can belong to one receipt, so each line joins those already found.
    payments.set(Number(receiptId), [...(payments.get(Number(receiptId)) ?? []), line]);
  }
  return payments;
}

export const workDocuments = {
  /** Every document of a time span, the latest first. */
  async loadWorkDocuments(
    this: Database,
    timeSpan: TimeSpan,
    vehicleIds: readonly number[],
    teacherIds: readonly number[],
  ): Promise<WorkDocument[]> {
    // The order is that of the marks: the span fills ?1 and ?2, then come vehicles and teachers. A
    // list that holds 0 is bound as null.
    const values = [...secondsOf(timeSpan), chosen(vehicleIds), chosen(teacherIds)];
    const { rows } = await this.executeQuery(`${DOCUMENTS} ORDER BY date DESC`, values);
    const invoiceIds = rows.flatMap(({ invoiceId }) => (invoiceId ? [Number(invoiceId)] : []));
    const receiptIds = rows.flatMap(({ receiptId }) => (receiptId ? [Number(receiptId)] : []));
    const [invoiceNumbers, receiptNumbers, payments] = [
      await numbersOf(this, 'invoices', invoiceIds),
      await numbersOf(this, 'receipts', receiptIds),
      await paymentsOf(this, receiptIds),
    ];
    return rows.map(({ invoiceId, receiptId, ownNumber, what, ...row }) => {
      // An invoice-receipt has both ids and takes the invoice's number. With invoiceId 7 and
      // receiptId 5, the row counts as both, shows the number of invoice 7 unless it has an own
      // number, and carries the payments of receipt 5.
      const number = invoiceId ? invoiceNumbers.get(Number(invoiceId)) : receiptNumbers.get(Number(receiptId));
      return {
        ...row,
        what: what ?? '',
        isInvoice: invoiceId !== null,
        isReceipt: receiptId !== 0,
        number: String(ownNumber || (number ?? '')),
        payments: payments.get(Number(receiptId)) ?? [],
      } as WorkDocument;
    });
  },
};
