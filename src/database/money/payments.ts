/*
 * Reads the payment lines of receipts, by cheque, transfer, application, card or barter. Two
 * factories write the SQL once for each table when the module loads and return the methods:
 * `latest` finds how a student or client last paid, `inPeriod` lists all lines of one means
 * between two dates. Both have to reach a receipt in two ways, directly or through the invoice
 * that carries it, since a carried receipt is not linked to its party in the same manner. The
 * other methods look at a single payment table without its receipts.
 */
import { toSeconds } from '../../platform/DateUtils';
import type { Database } from '../Database';
import { chosen, isChosen } from '../fragments';
import { documentsOf, issuedIn } from './documents';

/**
 * The field names are also the column names of the payment table: `latest` puts them into its
 * SELECT, and its type accepts no others.
 */
interface ChequeAccount {
  bankId: number;
  branch: number;
  account: number;
}

interface Application {
  applicationName: string;
}

interface Transfer {
  bankId: number;
  branch: number;
  confirmation: number;
}

/** Receipts of one party, with those that an invoice carries. */
const OF_STUDENT = `
  SELECT receiptId FROM studentReceipts WHERE studentId = ?1
  UNION SELECT invoices.receiptId FROM studentInvoices JOIN invoices ON invoices.rowid = studentInvoices.invoiceId
    WHERE studentInvoices.studentId = ?1`;
/**
 * A client has no receipts directly; they are reached through the incomes, with the same two ways
 * as for students.
 */
const OF_CLIENT = `
  SELECT receiptId FROM incomes JOIN incomeReceipts ON incomeReceipts.incomeId = incomes.rowid WHERE clientId = ?1
  UNION SELECT invoices.receiptId FROM incomes JOIN incomeInvoices ON incomeInvoices.incomeId = incomes.rowid
    JOIN invoices ON invoices.rowid = incomeInvoices.invoiceId WHERE clientId = ?1`;

/**
 * The party's id must be of the kind that the method was built for, a student's or a client's:
 * both are plain numbers.
 */
type Latest<T> = (this: Database, partyId: number) => Promise<T | undefined>;

/** How a party paid the last time, so that a new payment line need not be typed again. */
function latest<T extends object>(table: string, receiptIds: string, ...columns: (keyof T & string)[]): Latest<T> {
  // Latest by the receipt's date, not by when the line was entered; the rowid decides between
  // lines of the same date. Table and columns become part of the SQL text, so they must be
  // constants of the code, while the party's id is bound as ?1.
  const statement = `
    SELECT ${columns.map((column) => `lines.${column}`).join(', ')} FROM ${table} AS lines
    JOIN receipts ON receipts.rowid = lines.receiptId
    JOIN entries ON entries.rowid = receipts.entryId AND entries.isDeleted IS NOT 1
    WHERE lines.receiptId IN (${receiptIds}) AND lines.isDeleted IS NOT 1
    ORDER BY entries.start DESC, lines.rowid DESC LIMIT 1`;
  // A `function` and not an arrow, because `this` has to be the Database on which the method is
  // called.
  return async function (partyId) {
    return (await this.executeQuery(statement, [partyId])).rows[0] as T | undefined;
  };
}

/**
 * One payment line with the receipt it belongs to, so a receipt paid with two cheques comes as two
 * of these. The names are empty where no person is found, and vehicle and teacher are 0 for
 * sponsors.
 */
interface ReceivedPayment {
  /** The receipt's time in whole seconds. */
  date: number;
  receiptId: number;
  description: string;
  firstName: string;
  lastName: string;
  vehicleId: number;
  teacherId: number;
  /**
   * The amount of this line, not of the whole receipt.
   */
  sum: number;
}

/**
 * UNION ALL matches columns by position and takes their names from the first part. So each part
 * must have the same columns in the same order, and `booked` must give the vehicle before the
 * teacher.
 */
const received = (source: string, receiptId: string, party: string, partyId: string, booked: string) => `
  SELECT entries.start AS date, ${receiptId} AS receiptId, people.firstName, people.lastName, ${booked}
  ${issuedIn(source, party, partyId)}`;

/**
 * Begins with AND because it continues the WHERE with which `issuedIn` ends.
 */
const ofThese = `AND ${isChosen('owner.vehicleId', '?3')} AND ${isChosen('owner.teacherId', '?4')}`;
const BOOKED = 'owner.vehicleId AS vehicleId, owner.teacherId AS teacherId';

/**
 * The receipts' parts leave out those that an invoice carries, and the invoices' parts bring
 * exactly these, so a carried receipt is not listed a second time. The sponsors' 0, 0 get the
 * names `vehicleId` and `teacherId` from the first part, which therefore has to be one that uses
 * `BOOKED`.
 */
const RECEIVED = [
  `${received(documentsOf.student.receipts, 'receipts.rowid', 'students', 'studentId', BOOKED)} ${ofThese}`,
  `${received(documentsOf.student.invoices, 'invoices.receiptId', 'students', 'studentId', BOOKED)} ${ofThese}`,
  `${received(documentsOf.income.receipts, 'receipts.rowid', 'clients', 'clientId', BOOKED)} ${ofThese}`,
  `${received(documentsOf.income.invoices, 'invoices.receiptId', 'clients', 'clientId', BOOKED)} ${ofThese}`,
  received(documentsOf.sponsor.receipts, 'receipts.rowid', 'sponsors', 'sponsorId', '0, 0'),
  received(documentsOf.sponsor.invoices, 'invoices.receiptId', 'sponsors', 'sponsorId', '0, 0'),
].join(' UNION ALL ');

/**
 * Vehicles come before teachers here, while `setInvoicesLikePrinted` takes them the other way
 * round. Both are lists of numbers, so the compiler would not notice a swap.
 */
type InPeriod<T> = (
  this: Database,
  from: Date,
  to: Date,
  order: number,
  vehicleIds: readonly number[],
  teacherIds: readonly number[],
) => Promise<(ReceivedPayment & T)[]>;

/** What the gateway confirmed counts, where the card was charged through it. */
export const CARD_CONFIRMATION = "iif(transactionConfirmCode != '', transactionConfirmCode, confirmationNumber)";

/**
 * The payment lines of one means by their dates: 0 for the oldest first, 1 for the latest. What sponsors pay is always
 * there: it is for no vehicle or teacher.
 */
function inPeriod<T extends object>(table: string, ...columns: string[]): InPeriod<T> {
  // Joining `receipts` drops the invoices that carry none, and joining the lines drops receipts
  // that were paid by other means. The text ends with the date so that the direction can be added
  // to it for each call.
  const statement = `
    SELECT date, documents.receiptId, coalesce(receipts.description, '') AS description,
      coalesce(firstName, '') AS firstName, coalesce(lastName, '') AS lastName, vehicleId, teacherId,
      ${['lines.sum', ...columns].join(', ')}
    FROM (${RECEIVED}) AS documents
    JOIN receipts ON receipts.rowid = documents.receiptId
    JOIN ${table} AS lines ON lines.receiptId = documents.receiptId AND lines.isDeleted IS NOT 1
    ORDER BY date`;
  return async function (from, to, order, vehicleIds, teacherIds) {
    // Any order but 1 gives the oldest first. The rowid turns round together with the date, so
    // lines of the same date keep a fixed place and one list is the exact reverse of the other.
    const { rows } = await this.executeQuery(
      order === 1 ? `${statement} DESC, lines.rowid DESC` : `${statement}, lines.rowid`,
      [toSeconds(from), toSeconds(to), chosen(vehicleIds), chosen(teacherIds)],
    );
    return rows as unknown as (ReceivedPayment & T)[];
  };
}

/**
 * `as const` keeps the literal names, which `latest` needs to check them against the fields of its
 * type.
 */
const CHEQUE_ACCOUNT = ['bankId', 'branch', 'account'] as const;
const TRANSFER = ['bankId', 'branch', 'confirmation'] as const;

export const payments = {
  loadDetailsLatestChequePaymentForStudent: latest<ChequeAccount>('chequePayments', OF_STUDENT, ...CHEQUE_ACCOUNT),
  loadDetailsLatestChequePaymentForClient: latest<ChequeAccount>('chequePayments', OF_CLIENT, ...CHEQUE_ACCOUNT),
  loadDetailsLatestTransferPaymentForStudent: latest<Transfer>('transferPayments', OF_STUDENT, ...TRANSFER),
  loadDetailsLatestTransferPaymentForClient: latest<Transfer>('transferPayments', OF_CLIENT, ...TRANSFER),
  loadDetailsLatestAppPaymentForStudent: latest<Application>('appPayments', OF_STUDENT, 'applicationName'),
  loadDetailsLatestAppPaymentForClient: latest<Application>('appPayments', OF_CLIENT, 'applicationName'),

  /** Whether a document records the payment that the gateway confirmed with this code. */
  async isCardPaymentStored(this: Database, transactionConfirmCode: string, sum: number): Promise<boolean> {
    // Code and sum must both match: the same code with another sum does not count as stored.
    const stored =
      'SELECT count(*) FROM creditPayments WHERE transactionConfirmCode = ? AND sum = ? AND isDeleted IS NOT 1';
    return (await this.number(stored, [transactionConfirmCode, sum])) > 0;
  },

  /** The account into which an application paid the last time, whoever it was. */
  async loadDetailsLatestAppPayment(this: Database): Promise<{ account: number } | undefined> {
    // The order is that of the rowids, not of the receipts' dates as in `latest`.
    const [account] = await this.values(
      'SELECT account FROM appPayments WHERE isDeleted IS NOT 1 ORDER BY rowid DESC LIMIT 1',
    );
    // Only a missing row gives undefined; an account of 0 is still answered.
    return account === undefined ? undefined : { account };
  },

  loadChequePaymentsByTimespan: inPeriod<ChequeAccount & { number: number; redemption: number }>(
    'chequePayments',
    ...CHEQUE_ACCOUNT,
    'number',
    'redemption',
  ),
  loadCreditPaymentsByTimespan: inPeriod<{
    /**
     * Either the gateway's code or the number entered on the line, as `CARD_CONFIRMATION` chooses,
     * hence the two types.
     */
    confirmationNumber: number | string;
    confirmingPerson: string;
    redemptionDate: number;
  }>('creditPayments', `${CARD_CONFIRMATION} AS confirmationNumber`, 'confirmingPerson', 'redemptionDate'),
  loadAppPaymentsByTimespan: inPeriod<Application & { confirmationNumber: number; account: number }>(
    'appPayments',
    'confirmationNumber',
    'account',
    'applicationName',
  ),
  loadBarterPaymentsByTimespan: inPeriod('barterPayments'),
};
