/*
 * Builds SQL text for what students have reserved and for their balances; nothing is run here. The
 * arguments are pasted into the statements as they stand, so they must be SQL expressions, such as
 * a column, a parameter or a subselect, and not values from a user. Amounts are rounded to whole
 * cents before they are added, so that fractions don't pile up. In a balance, what the student got
 * credit for is positive and what he owes is negative.
 */
import { BILLED_ENTRIES } from './billedEntries';

/** What the student's open reservations will cost, in whole cents; `student` names the id. */
export const reservedCents = (student: string): string => `(
  SELECT coalesce(sum(round(price * 100)), 0)
  FROM studentFiles AS files
  CROSS JOIN studentEntries ON studentEntries.studentFileId = files.rowid AND price > 0
  CROSS JOIN entries ON entries.rowid = studentEntries.entryId AND entries.isDeleted IS NOT 1 AND entries.status = 1
  WHERE files.studentId = ${student} AND NOT EXISTS (
    SELECT 1 FROM charges WHERE studentEntryId = studentEntries.rowid))`;

/**
 * IS NOT also accepts NULL, so a row whose `isDeleted` was never set counts as kept; `!= 1` would
 * drop it.
 */
const HELD = 'entries.isDeleted IS NOT 1';

/**
 * A statement that answers `studentId` and `balance` for each of the students, in the order of what they owe and got:
 * the opening balance, what sponsors took over, payments, then agreements and entries. `students` selects their ids;
 * `until` is a time in seconds, or NULL for all that is stored. Call `keepBilledEntries` first.
 * The triggers that close a finished file reckon in the same way.
 */
export const studentBalances = (students: string, until = 'NULL'): string => {
  // Tests whichever row is joined as `entries`: an issued document that isn't deleted and is dated
  // no later than `until`, that moment included. With `until` as NULL the date doesn't matter.
  const document = `entries.status = 2 AND ${HELD} AND (${until} IS NULL OR entries.start <= ${until})`;
  // `movements` lists signed amounts. With an opening balance of 0, a payment of 50, a finished
  // lesson of 100 and a discount charge of -1, the cents are 5000 - 10000 + 100 = -4900, a balance
  // of -49. An entry billed to a sponsor is added once and subtracted once, so it costs the
  // student nothing. A receipt that belongs to an invoice counts through the invoice alone, or it
  // would be paid twice. Lessons, tests and theories also cost with status 4, charges only with 2.
  // Deleted files lose their agreements but keep their entries.
  return `
    WITH files AS MATERIALIZED (
      SELECT rowid AS fileId, studentId, isDeleted FROM studentFiles WHERE studentId IN (${students})
    ),
    items AS MATERIALIZED (
      SELECT studentId, itemId, start, status, isDeleted, isCharge, isPriced,
        -- A price of -1 is none, but a charge of -1 is a discount.
        iif(price = -1 AND NOT isCharge, 0, round(coalesce(price, 0) * 100)) AS cents
      FROM (
        SELECT files.studentId, studentEntries.rowid AS itemId, price, start, status, entries.isDeleted,
          EXISTS (SELECT 1 FROM charges WHERE studentEntryId = studentEntries.rowid) AS isCharge,
          EXISTS (SELECT 1 FROM lessons WHERE studentEntryId = studentEntries.rowid)
            OR EXISTS (SELECT 1 FROM tests WHERE studentEntryId = studentEntries.rowid)
            OR EXISTS (SELECT 1 FROM theories WHERE studentEntryId = studentEntries.rowid) AS isPriced
        FROM files
        CROSS JOIN studentEntries ON studentEntries.studentFileId = files.fileId
        CROSS JOIN entries ON entries.rowid = studentEntries.entryId
      )
    ),
    agreed AS MATERIALIZED (
      SELECT studentId, links.rowid AS linkId, links.agreementId
      FROM files CROSS JOIN studentFileAgreements AS links ON links.studentFileId = files.fileId
      WHERE files.isDeleted IS NOT 1 AND links.isDeleted IS NOT 1
    ),
    movements AS (
      SELECT rowid AS studentId, round(existingBalance * 100) AS cents FROM students WHERE rowid IN (${students})
      UNION ALL
      SELECT studentId, cents FROM items WHERE itemId IN (
        SELECT billed.studentEntryId
        FROM items AS wanted
        CROSS JOIN ${BILLED_ENTRIES}
        CROSS JOIN invoices ON invoices.rowid = billed.invoiceId
        CROSS JOIN entries ON entries.rowid = invoices.entryId AND ${document}
        WHERE found.studentEntryId = wanted.itemId
          AND EXISTS (SELECT 1 FROM sponsorInvoices WHERE invoiceId = invoices.rowid))
      UNION ALL
      SELECT studentId, round(billed.sum * 100)
      FROM agreed
      CROSS JOIN invoiceStudentFileAgreements AS billed
        ON billed.studentFileAgreementId = agreed.linkId AND billed.isDeleted IS NOT 1
      CROSS JOIN invoices ON invoices.rowid = billed.invoiceId
      CROSS JOIN entries ON entries.rowid = invoices.entryId AND ${document}
      UNION ALL
      SELECT studentId, round(invoices.sum * 100)
      FROM studentInvoices
      CROSS JOIN invoices ON invoices.rowid = studentInvoices.invoiceId AND invoices.receiptId > 0
      CROSS JOIN entries ON entries.rowid = invoices.entryId AND ${document}
      WHERE studentId IN (${students})
      UNION ALL
      SELECT studentId, round(receipts.readonly_sum * 100)
      FROM studentReceipts
      CROSS JOIN receipts ON receipts.rowid = studentReceipts.receiptId
      CROSS JOIN entries ON entries.rowid = receipts.entryId AND ${document}
      WHERE studentId IN (${students}) AND NOT EXISTS (SELECT 1 FROM invoices WHERE receiptId = receipts.rowid)
      UNION ALL
      SELECT studentId, -round(agreements.agreementPrice * 100)
      FROM agreed CROSS JOIN agreements ON agreements.rowid = agreed.agreementId
      UNION ALL
      SELECT studentId, -cents FROM items
      WHERE isDeleted IS NOT 1 AND (${until} IS NULL OR start <= ${until})
        AND (isPriced AND status IN (2, 4) OR isCharge AND status = 2)
    )
    SELECT studentId, coalesce(sum(cents), 0) / 100 AS balance FROM movements GROUP BY studentId`;
};
