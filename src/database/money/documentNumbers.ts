/*
 * Answers which number and date a school document has, which one is the latest in its series and
 * which dates lie next to it. These answers come from the connection's own table
 * `documentNumbers`, so each path to it first waits for `refreshNumbers`, which counts again only
 * what changed. Numbers are never stored on the documents here: moving a date or deleting an entry
 * can change the numbers that later calls give. The remaining methods work on the invoices
 * themselves: they mark them as printed, pass a status on to a carried receipt and find out what
 * an invoice took over or billed.
 */
import { fromSeconds, toSeconds } from '../../platform/DateUtils';
import type { Database } from '../Database';
import { chosen, IN_PERIOD, IS_DONE, isChosen } from '../fragments';
import { BILLED_ENTRIES, keepBilledEntries } from './billedEntries';
import { numbersOf, refreshNumbers, SERIES, type Series } from './documentSeries';
import { documentsOf } from './documents';
import './documentValues';

const { receipts, invoices, creditInvoices, invoiceReceipts } = SERIES;

/**
 * Only for invoices that carry no receipt: with one, an invoice belongs to the invoice-receipts,
 * whatever its sum.
 */
const invoiceSeries = (isCredit: boolean) => (isCredit ? creditInvoices : invoices);

/**
 * Gives 0 for a document that has no place in a series: one whose entry is deleted, one that came
 * with an expense, or a receipt that an invoice carries.
 */
const numberOf = async (db: Database, table: 'receipts' | 'invoices', id: number) =>
  (await numbersOf(db, table, [id])).get(id) ?? 0;

/**
 * The last row of a series by date and then by id, the same order in which the numbers are
 * counted. An empty series gives no date and the number 0. A document with a number of its own
 * does not advance the count: after two counted ones and then such a one, the number is still 2.
 */
async function latest(db: Database, series: Series): Promise<{ date: Date | undefined; number: number }> {
  await refreshNumbers(db);
  const { rows } = await db.query(
    'SELECT start, number FROM documentNumbers WHERE series = ? ORDER BY start DESC, id DESC LIMIT 1',
    [series],
  );
  const [start, number] = rows[0] ?? [];
  // Tested by type and not by truth, since a start of 0 is a date too.
  return { date: typeof start === 'number' ? fromSeconds(start) : undefined, number: Number(number ?? 0) };
}

/**
 * The date of the document next to the one that has this date. Where two have the same, each is the other's neighbour
 * on both sides: moving either could swap their numbers.
 */
async function neighbour(
  db: Database,
  series: Series,
  start: number,
  side: 'before' | 'after',
): Promise<Date | undefined> {
  await refreshNumbers(db);
  // The comparison includes the given date, so the first row stands for the document itself and
  // OFFSET 1 steps over it. With the dates 100, 200, 200 and 300, the one before 300 is 200, the
  // one before 200 is the other 200, and before 100 there is none. So `start` must be the date of
  // a document in this series, in seconds: for 150, the step would pass over 100 and find nothing.
  const [comparison, order] = side === 'before' ? ['<=', 'DESC'] : ['>=', 'ASC'];
  const [date] = await db.values(
    `SELECT start FROM documentNumbers WHERE series = ? AND start ${comparison} ?
     ORDER BY start ${order} LIMIT 1 OFFSET 1`,
    [series, start],
  );
  return date === undefined ? undefined : fromSeconds(date);
}

/**
 * Here `owner` is the `studentInvoices` or `incomes` row. Teachers are ?3 and vehicles ?4, the
 * other way round than in `OF_CHOSEN`, so that fragment cannot be used with these values.
 */
const issuedTo = (party: 'student' | 'income') => `
  SELECT invoices.rowid FROM ${documentsOf[party].invoices}
  WHERE ${IN_PERIOD} AND ${IS_DONE} AND ${isChosen('owner.teacherId', '?3')} AND ${isChosen('owner.vehicleId', '?4')}`;
/**
 * Takes no teachers or vehicles: all sponsors' invoices of the period are meant, whatever was
 * chosen for the others.
 */
const ISSUED_TO_SPONSORS = `SELECT invoices.rowid FROM ${documentsOf.sponsor.invoices} WHERE ${IN_PERIOD} AND ${IS_DONE}`;

export const documentNumbers = {
  getReceiptNumberByReceiptId(this: Database, receiptId: number): Promise<number> {
    return numberOf(this, 'receipts', receiptId);
  },
  // This and the next two give the same answer for the same id. The query works out the series
  // from the invoice's own row, so asking through the wrong one of them cannot give a number from
  // another series.
  getInvoiceNumberByInvoiceId(this: Database, invoiceId: number): Promise<number> {
    return numberOf(this, 'invoices', invoiceId);
  },
  getInvoiceCreditNumberByInvoiceId(this: Database, invoiceId: number): Promise<number> {
    return numberOf(this, 'invoices', invoiceId);
  },
  getInvoiceAndReceiptNumberByInvoiceId(this: Database, invoiceId: number): Promise<number> {
    return numberOf(this, 'invoices', invoiceId);
  },

  async loadLatestReceiptNumber(this: Database): Promise<number> {
    return (await latest(this, receipts)).number;
  },
  async loadLatestInvoiceNumber(this: Database, isCredit: boolean): Promise<number> {
    return (await latest(this, invoiceSeries(isCredit))).number;
  },
  async loadLatestInvoiceAndReceiptNumber(this: Database): Promise<number> {
    return (await latest(this, invoiceReceipts)).number;
  },

  async getLatestReceiptDate(this: Database): Promise<Date | undefined> {
    return (await latest(this, receipts)).date;
  },
  async getLatestInvoiceDate(this: Database, isCredit: boolean): Promise<Date | undefined> {
    return (await latest(this, invoiceSeries(isCredit))).date;
  },
  async getLatestInvoiceAndReceiptDate(this: Database): Promise<Date | undefined> {
    return (await latest(this, invoiceReceipts)).date;
  },

  /** Whether no document of its series comes after it; where dates are the same, ids decide. */
  async isLatestDocument(this: Database, table: string, id: number): Promise<boolean> {
    // Needed here as well, since the table is read directly and not through `latest`.
    await refreshNumbers(this);
    // One row for each series asked about, null where the series is empty. An invoice's id stands
    // in one series only, so it can be compared with the latest ids of all three without finding
    // out which is its own. Receipts have ids of their own that may equal those of invoices, which
    // is why the two are never asked about together.
    const latestIds = await this.values(
      `SELECT (SELECT id FROM documentNumbers WHERE series = value ORDER BY start DESC, id DESC LIMIT 1)
       FROM json_each(?)`,
      [table === 'receipts' ? [receipts] : [invoices, creditInvoices, invoiceReceipts]],
    );
    return latestIds.includes(id);
  },

  // `start` is in seconds, as the table keeps it, while the answer is a Date. This holds for all
  // six of these methods.
  getBeforeReceiptDate(this: Database, start: number): Promise<Date | undefined> {
    return neighbour(this, receipts, start, 'before');
  },
  getAfterReceiptDate(this: Database, start: number): Promise<Date | undefined> {
    return neighbour(this, receipts, start, 'after');
  },
  getBeforeInvoiceDate(this: Database, start: number, isCredit: boolean): Promise<Date | undefined> {
    return neighbour(this, invoiceSeries(isCredit), start, 'before');
  },
  getAfterInvoiceDate(this: Database, start: number, isCredit: boolean): Promise<Date | undefined> {
    return neighbour(this, invoiceSeries(isCredit), start, 'after');
  },
  getBeforeInvoiceAndReceiptDate(this: Database, start: number): Promise<Date | undefined> {
    return neighbour(this, invoiceReceipts, start, 'before');
  },
  getAfterInvoiceAndReceiptDate(this: Database, start: number): Promise<Date | undefined> {
    return neighbour(this, invoiceReceipts, start, 'after');
  },

  /** Marks the invoices of a period as printed. To be called once they have really been sent. */
  async setInvoicesLikePrinted(
    this: Database,
    includeSponsorDocuments: boolean,
    teacherIds: readonly number[],
    vehicleIds: readonly number[],
    from: Date,
    to: Date,
  ): Promise<void> {
    // The parts share the numbered parameters, so the same four values serve two parts or three.
    // Invoices that came with expenses are in none of them.
    const selected = [
      issuedTo('student'),
      issuedTo('income'),
      ...(includeSponsorDocuments ? [ISSUED_TO_SPONSORS] : []),
    ];
    await this.query(`UPDATE invoices SET originalPrinted = 1 WHERE rowid IN (${selected.join(' UNION ')})`, [
      toSeconds(from),
      toSeconds(to),
      chosen(teacherIds),
      chosen(vehicleIds),
    ]);
  },

  /** Those of the receipts that an invoice took over: the two are one document, with the invoice's number. */
  loadReceiptIdsOfInvoices(this: Database, receiptIds: readonly number[]): Promise<number[]> {
    // Receipts that no invoice carries are missing from the answer, and its order is not that of
    // the given ids. For the ids found, `getReceiptNumberByReceiptId` gives 0: their number has to
    // be asked for by the invoice.
    return this.values('SELECT receiptId FROM invoices WHERE receiptId IN (SELECT value FROM json_each(?))', [
      receiptIds,
    ]);
  },

  /** An invoice-receipt's receipt follows its invoice. */
  async changeStatusReceiptOfInvoice(this: Database, invoiceId: number, status: number): Promise<void> {
    // Changes only the receipt's entry, not the invoice's own. For an invoice without a receipt
    // the subquery gives NULL, which equals no rowid, so nothing is updated.
    await this.query(
      `UPDATE entries SET status = ? WHERE rowid = (
         SELECT receipts.entryId FROM invoices JOIN receipts ON receipts.rowid = invoices.receiptId
         WHERE invoices.rowid = ?)`,
      [status, invoiceId],
    );
  },

  /** Whether an invoice that stands includes the entry, the student's own or a sponsor's. */
  async doesStudentEntryBelongToInvoice(this: Database, studentEntryId: number): Promise<boolean> {
    // Has to be awaited first, because the second half of the query reads `BILLED_ENTRIES`.
    await keepBilledEntries(this);
    // Goes into both halves, so that they agree on which invoices count. `IS NOT 1` also holds
    // where `isDeleted` is NULL; `!=` would drop those rows.
    const isStanding = `entries.status != 3 AND entries.isDeleted IS NOT 1`;
    // The first half follows the link that the entry itself has to a student's invoice, the second
    // looks among the billed entries. Either is enough, and EXISTS makes the answer 1 or 0. Both
    // read ?1, so the id is given once.
    const found = await this.number(
      `SELECT EXISTS (
         SELECT 1 FROM studentEntries
         JOIN studentInvoices ON studentInvoices.rowid = studentEntries.studentInvoiceId
         JOIN invoices ON invoices.rowid = studentInvoices.invoiceId
         JOIN entries ON entries.rowid = invoices.entryId AND ${isStanding}
         WHERE studentEntries.rowid = ?1
       ) OR EXISTS (
         SELECT 1 FROM ${BILLED_ENTRIES}
         JOIN invoices ON invoices.rowid = billed.invoiceId
         JOIN entries ON entries.rowid = invoices.entryId AND ${isStanding}
         WHERE found.studentEntryId = ?1)`,
      [studentEntryId],
    );
    return found === 1;
  },
};
