import type { Sql } from '../../platform/sqlite/Connection';
import { eachPage } from '../pages';
import type { Progress } from '../step';

/** One page of students with what they did and owe; the sums are whole cents. */
const students = `
  WITH files AS (
    SELECT _ROWID_ AS id, studentId FROM studentFiles WHERE studentId > ?1 AND studentId <= ?2
  ),
  kinds AS (
    SELECT studentEntryId, 'lesson' AS kind FROM lessons
    UNION ALL SELECT studentEntryId, CASE isInternal WHEN 0 THEN 'test' WHEN 1 THEN 'internalTest' END FROM tests
    UNION ALL SELECT studentEntryId, 'theory' FROM theories
    UNION ALL SELECT studentEntryId, 'charge' FROM charges
  ),
  items AS (
    SELECT files.studentId, kind, entries.start, entries.status, studentEntries.price
    FROM kinds
    JOIN studentEntries ON studentEntries._ROWID_ = kinds.studentEntryId
    JOIN files ON files.id = studentEntries.studentFileId
    JOIN entries ON entries._ROWID_ = studentEntries.entryId
    WHERE entries.status = 2 OR entries.status = 4
  ),
  movements AS (
    SELECT _ROWID_ AS studentId, existingBalance AS amount FROM students WHERE _ROWID_ > ?1 AND _ROWID_ <= ?2
    UNION ALL
    SELECT files.studentId, studentEntries.price
    FROM (
      SELECT DISTINCT studentEntryId
      FROM invoiceStudentEntries
      JOIN invoices ON invoices._ROWID_ = invoiceStudentEntries.invoiceId AND invoices.sponsorId > 0
      JOIN entries ON entries._ROWID_ = invoices.entryId AND entries.status = 2
    ) AS billed
    JOIN studentEntries ON studentEntries._ROWID_ = billed.studentEntryId
    JOIN files ON files.id = studentEntries.studentFileId
    UNION ALL
    SELECT studentInvoices.studentId, invoices.sum
    FROM studentInvoices
    JOIN invoices ON invoices._ROWID_ = studentInvoices.invoiceId AND invoices.receiptId > 0
    JOIN entries ON entries._ROWID_ = invoices.entryId AND entries.status = 2
    UNION ALL
    SELECT studentReceipts.studentId, receipts.readonly_sum
    FROM studentReceipts
    JOIN receipts ON receipts._ROWID_ = studentReceipts.receiptId
    JOIN entries ON entries._ROWID_ = receipts.entryId AND entries.status = 2
    WHERE NOT EXISTS (SELECT 1 FROM invoices WHERE invoices.receiptId = receipts._ROWID_)
    UNION ALL
    SELECT files.studentId, -agreements.agreementPrice
    FROM files
    JOIN studentFileAgreements ON studentFileAgreements.studentFileId = files.id AND studentFileAgreements.isDeleted = 0
    JOIN agreements ON agreements._ROWID_ = studentFileAgreements.agreementId
    UNION ALL
    SELECT studentId, -price FROM items WHERE status = 2 OR kind IS NOT 'charge'
  ),
  balances AS (SELECT studentId, sum(round(amount * 100)) / 100 AS balance FROM movements GROUP BY studentId),
  counts AS (
    SELECT
      studentId,
      count(*) FILTER (WHERE kind = 'lesson') AS lessons,
      count(*) FILTER (WHERE kind = 'test') AS tests,
      count(*) FILTER (WHERE kind = 'internalTest') AS internalTests,
      max(start) FILTER (WHERE kind = 'lesson') AS lastLesson,
      max(start) FILTER (WHERE kind = 'test') AS lastTest
    FROM items
    WHERE status = 2
    GROUP BY studentId
  )`;

/** For some versions every student's row kept counts, last dates and the balance. */
export const fillStudentCache = (sql: Sql, progress: Progress) =>
  eachPage(sql, 'students', progress, (after, upTo) =>
    sql.query(
      `${students}
       UPDATE students SET
         readonly_numOfLessons = coalesce(lessons, 0),
         readonly_numOfTests = coalesce(tests, 0),
         readonly_numOfInternalTests = coalesce(internalTests, 0),
         readonly_lastLessonDate = max(coalesce(lastLesson, 0), 0),
         readonly_lastTestDate = max(coalesce(lastTest, 0), 0),
         readonly_balance = coalesce(balance, 0)
       FROM balances LEFT JOIN counts USING (studentId)
       WHERE balances.studentId = students._ROWID_`,
      [after, upTo],
    ),
  );
