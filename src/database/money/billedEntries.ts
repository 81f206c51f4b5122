import type { Sql } from '../../platform/sqlite/Connection';
import { keepOwnTable } from '../ownTables';

const note = (event: string) => `
  CREATE TEMP TRIGGER IF NOT EXISTS billed_${event.slice(0, 6)} AFTER ${event} ON main.invoiceStudentEntries
  BEGIN INSERT OR IGNORE INTO billedEntries VALUES (NEW.studentEntryId, NEW.rowid); END`;

const BEGIN_KEEPING = [
  `CREATE TEMP TABLE IF NOT EXISTS billedEntries (
     studentEntryId INTEGER, linkId INTEGER, PRIMARY KEY (studentEntryId, linkId)) WITHOUT ROWID`,
  'INSERT OR IGNORE INTO billedEntries SELECT studentEntryId, rowid FROM invoiceStudentEntries',
  note('INSERT'),
  note('UPDATE OF studentEntryId'),
];

/**
 * The file has no index that finds the invoices of a student entry among all that sponsors were ever billed for, so
 * each connection keeps one. Call this before reading `BILLED_ENTRIES`.
 */
export const keepBilledEntries = (sql: Sql): Promise<void> => keepOwnTable(sql, 'billedEntries', BEGIN_KEEPING);

/** The links from sponsors' invoices to student entries, as `billed`, to be joined by `found.studentEntryId`. */
export const BILLED_ENTRIES = `billedEntries AS found
  CROSS JOIN invoiceStudentEntries AS billed ON billed.rowid = found.linkId
    AND billed.studentEntryId = found.studentEntryId AND billed.isDeleted IS NOT 1`;
