import type { Sql } from '../../platform/sqlite/Connection';
import { keepOwnTable } from '../ownTables';

/** The series in which the school's documents are numbered and dated; each has its credit documents but invoices. */
export const SERIES = { receipts: 0, invoices: 1, creditInvoices: 2, invoiceReceipts: 3 } as const;
export type Series = (typeof SERIES)[keyof typeof SERIES];

export const SERIES_OF_INVOICE = `CASE
  WHEN invoices.receiptId > 0 THEN ${SERIES.invoiceReceipts}
  WHEN invoices.sum > 0 THEN ${SERIES.invoices}
  ELSE ${SERIES.creditInvoices} END`;

const ownNumberOfReceipt = (row: string) => `${row}.legacy_receiptNumber`;
const ownNumberOfInvoice = (row: string) =>
  `iif(${row}.receiptId > 0, ${row}.legacy_invoiceAndReceiptNumber, ${row}.legacy_invoiceNumber)`;

/** The number that some old documents carry themselves: people see it in place of the one in the series. */
export const OWN_NUMBER = { receipts: ownNumberOfReceipt('receipts'), invoices: ownNumberOfInvoice('invoices') };

/** A document that carries a number of its own takes none of the series. */
const isReceiptCounted = (row: string) => `coalesce(${ownNumberOfReceipt(row)}, '') = ''`;
const isInvoiceCounted = (row: string) => `coalesce(${ownNumberOfInvoice(row)}, '') = ''`;

/** A trigger that notes the dates of entries from which on the kept numbers no longer hold. */
const outdate = (event: string, table: string, when: string, entries: readonly string[]) => `
  CREATE TEMP TRIGGER IF NOT EXISTS numbers_${table}_${event.slice(0, 6)} AFTER ${event} ON main.${table} ${when && `WHEN ${when}`}
  BEGIN INSERT INTO outdatedNumbers SELECT start FROM entries WHERE rowid IN (${entries.join(', ')}); END`;

/** Watches a table; of its updates, only those that change a value that `counting` names. */
const watch = (table: string, counting: (row: string) => readonly string[], entries: (row: string) => string) => {
  const before = counting('OLD');
  const changes = counting('NEW').map((value, i) => `(${value}) IS NOT (${before[i]})`);
  return [
    outdate('INSERT', table, '', [entries('NEW')]),
    outdate('DELETE', table, '', [entries('OLD')]),
    outdate('UPDATE', table, changes.join(' OR '), [entries('OLD'), entries('NEW')]),
  ];
};

const entryOf = (table: string, id: string) => `(SELECT entryId FROM ${table} WHERE rowid = ${id})`;

const BEGIN_KEEPING = [
  // Without their types, the key would not be found by the values of the entries' columns.
  `CREATE TEMP TABLE IF NOT EXISTS documentNumbers (
     series INTEGER, start INTEGER, id INTEGER, number INTEGER, PRIMARY KEY (series, start, id)) WITHOUT ROWID`,
  'CREATE TEMP TABLE IF NOT EXISTS outdatedNumbers (start INTEGER)',
  'INSERT INTO outdatedNumbers VALUES (-9999999999)',
  ...watch(
    'receipts',
    (row) => [`${row}.entryId`, isReceiptCounted(row)],
    (row) => `${row}.entryId`,
  ),
  ...watch(
    'invoices',
    (row) => [`${row}.entryId`, `${row}.receiptId`, `${row}.sum > 0`, isInvoiceCounted(row)],
    (row) => `${row}.entryId, ${entryOf('receipts', `${row}.receiptId`)}`,
  ),
  ...watch(
    'expenseReceipts',
    (row) => [`${row}.receiptId`],
    (row) => entryOf('receipts', `${row}.receiptId`),
  ),
  ...watch(
    'expenseInvoices',
    (row) => [`${row}.invoiceId`],
    (row) => entryOf('invoices', `${row}.invoiceId`),
  ),
  `CREATE TEMP TRIGGER IF NOT EXISTS numbers_entries_UPDATE AFTER UPDATE OF start, isDeleted ON main.entries
   WHEN (OLD.start IS NOT NEW.start OR OLD.isDeleted IS NOT NEW.isDeleted)
     AND (EXISTS (SELECT 1 FROM receipts WHERE entryId = NEW.rowid)
       OR EXISTS (SELECT 1 FROM invoices WHERE entryId = NEW.rowid))
   BEGIN INSERT INTO outdatedNumbers VALUES (OLD.start), (NEW.start); END`,
];

/**
 * What the school issued from a date on: not what came with an expense, and of an invoice-receipt only the invoice.
 * Little was written lately, but nearly all of the entries of years are lessons: there the documents lead.
 */
const issued = (lately: boolean) => {
  const from = (table: string) => `FROM ${lately ? 'entries' : table}
    CROSS JOIN ${lately ? table : 'entries'} ON ${table}.entryId = entries.rowid
    WHERE entries.start >= ?1 AND entries.isDeleted IS NOT 1`;
  return `
    SELECT ${SERIES.receipts} AS series, entries.start, receipts.rowid AS id,
      ${isReceiptCounted('receipts')} AS isCounted
    ${from('receipts')} AND NOT EXISTS (SELECT 1 FROM invoices WHERE receiptId = receipts.rowid)
      AND receipts.rowid NOT IN (SELECT receiptId FROM expenseReceipts WHERE receiptId IS NOT NULL)
    UNION ALL
    SELECT ${SERIES_OF_INVOICE}, entries.start, invoices.rowid, ${isInvoiceCounted('invoices')}
    ${from('invoices')} AND invoices.rowid NOT IN (SELECT invoiceId FROM expenseInvoices WHERE invoiceId IS NOT NULL)`;
};

const keepNumbers = (lately: boolean) => `
  INSERT INTO documentNumbers
  WITH last AS MATERIALIZED (
    SELECT value AS series, coalesce((
      SELECT number FROM documentNumbers WHERE series = value ORDER BY start DESC, id DESC LIMIT 1), 0) AS number
    FROM json_each('[${Object.values(SERIES)}]')
  )
  SELECT series, start, id, number + sum(isCounted) OVER (PARTITION BY series ORDER BY start, id)
  FROM (${issued(lately)}) JOIN last USING (series)`;

const LATELY = 60 * 86_400;

/** The latest refreshing of each connection or transaction. */
const refreshing = new WeakMap<Sql, Promise<void>>();

/**
 * A document's number is its place in its series, in the order of dates. Counting places whenever a document is shown
 * would take longer with every year, so each connection keeps them in a table of its own, `documentNumbers`, and counts
 * again only from the earliest change on. Call this before reading it.
 */
export function refreshNumbers(sql: Sql): Promise<void> {
  // Who asks meanwhile would find the same change and count all of it once more.
  const refreshed = (refreshing.get(sql) ?? Promise.resolve()).catch(() => {}).then(() => countAgain(sql));
  refreshing.set(sql, refreshed);
  return refreshed;
}

async function countAgain(sql: Sql): Promise<void> {
  await keepOwnTable(sql, 'outdatedNumbers', BEGIN_KEEPING);
  const [since] = (await sql.query('SELECT min(start) FROM outdatedNumbers')).rows[0]!;
  if (typeof since !== 'number') return;
  const series = Object.values(SERIES).join(', ');
  await sql.run([
    { query: `DELETE FROM documentNumbers WHERE series IN (${series}) AND start >= ?`, values: [since] },
    { query: keepNumbers(since > Date.now() / 1000 - LATELY), values: [since] },
    // An earlier change can have come in between.
    { query: 'DELETE FROM outdatedNumbers WHERE start >= ?', values: [since] },
  ]);
}

const NUMBERS_OF_RECEIPTS = `
  SELECT receipts.rowid, number FROM receipts
  CROSS JOIN entries ON entries.rowid = receipts.entryId
  CROSS JOIN documentNumbers AS kept ON series = ${SERIES.receipts} AND kept.start = entries.start AND id = receipts.rowid
  WHERE receipts.rowid IN (SELECT value FROM json_each(?))`;
const NUMBERS_OF_INVOICES = `
  SELECT invoices.rowid, number FROM invoices
  CROSS JOIN entries ON entries.rowid = invoices.entryId
  CROSS JOIN documentNumbers AS kept ON series = ${SERIES_OF_INVOICE} AND kept.start = entries.start AND id = invoices.rowid
  WHERE invoices.rowid IN (SELECT value FROM json_each(?))`;

/** The numbers of documents by their ids. */
export async function numbersOf(
  sql: Sql,
  table: 'receipts' | 'invoices',
  ids: readonly number[],
): Promise<Map<number, number>> {
  await refreshNumbers(sql);
  const query = table === 'receipts' ? NUMBERS_OF_RECEIPTS : NUMBERS_OF_INVOICES;
  return new Map((await sql.query(query, [ids])).rows as [number, number][]);
}
