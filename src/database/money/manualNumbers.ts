/*
 * Finds the last reference typed by hand in each series, taking the order of documents from
 * `documentNumbers` and the text from the receipts or invoices themselves.
 */
import type { Database } from '../Database';
import { refreshNumbers, SERIES, type Series } from './documentSeries';

/** The latest reference that the user typed on a document of the series. */
async function latest(db: Database, series: Series): Promise<string> {
  // Without this, a document just added or moved would be missing or out of order.
  await refreshNumbers(db);
  // The table joined must fit the series, since receipts and invoices can have equal ids.
  // Documents with an empty or NULL reference are passed over: if the latest has none and the one
  // before it has A7, the answer is A7.
  const [manualNumber] = await db.values<string>(
    `SELECT manualNumber FROM documentNumbers AS kept
     JOIN ${series === SERIES.receipts ? 'receipts' : 'invoices'} AS documents ON documents.rowid = kept.id
     WHERE kept.series = ? AND manualNumber != '' ORDER BY kept.start DESC, kept.id DESC LIMIT 1`,
    [series],
  );
  return manualNumber ?? '';
}

export const manualNumbers = {
  loadLatestReceiptManualNumber(this: Database): Promise<string> {
    return latest(this, SERIES.receipts);
  },
  loadLatestInvoiceManualNumber(this: Database, isCredit: boolean): Promise<string> {
    return latest(this, isCredit ? SERIES.creditInvoices : SERIES.invoices);
  },
  loadLatestInvoiceAndReceiptManualNumber(this: Database): Promise<string> {
    return latest(this, SERIES.invoiceReceipts);
  },
};
