/*
 * Builds the SQL text of the database's triggers and puts them in place of the stored ones when
 * the two differ. The triggers keep a file's mark of a passed internal test, close a student's
 * files once the driving test is passed and the balance is exactly zero, and leave rows in
 * _triggerEvents. Their shared parts are functions that paste an SQL expression, such as
 * NEW.studentId, into a larger text, so the expression must have a meaning at the place where it
 * lands.
 */
import type { Sql } from '../platform/sqlite/Connection';

/**
 * Takes a table name or NEW. The two conditions have no parentheses, so the text fits after AND or
 * WHEN, but a NOT before it would reach only the first.
 */
const isDone = (entry: string) => `${entry}.isDeleted = 0 AND ${entry}.status = 2`;

/**
 * For triggers on tests, where NEW is the test. The student entry and its entry must already be
 * stored; while the entry is not yet done, the mark is left to the triggers on entries.
 */
const isInternalAndDone = `NEW.isInternal = 1 AND EXISTS (
  SELECT 1 FROM studentEntries JOIN entries ON entries._ROWID_ = studentEntries.entryId
  WHERE studentEntries._ROWID_ = NEW.studentEntryId AND ${isDone('entries')})`;

/** The best result of the file's other passed internal tests, or nothing. */
const otherPass = (isOther: string) => `(
  SELECT min(tests.passed) FROM studentEntries
  JOIN tests ON tests.studentEntryId = studentEntries._ROWID_ AND tests.isInternal = 1 AND tests.passed IN (1, 3)
  JOIN entries ON entries._ROWID_ = studentEntries.entryId AND ${isDone('entries')}
  WHERE studentEntries.studentFileId = studentFiles._ROWID_ AND ${isOther})`;

/**
 * A result of 1 needs no look at the file's other tests, because 1 is also what otherPass would
 * choose between 1 and 3.
 */
export const internalTestInserted = `
  CREATE TRIGGER trg_internalTest_insert_update_studentFile BEFORE INSERT ON tests
  WHEN NEW.passed = 1 AND ${isInternalAndDone}
  BEGIN
    UPDATE studentFiles SET readonly_doesHavePassedInternalTest = 1
    WHERE _ROWID_ = (SELECT studentFileId FROM studentEntries WHERE _ROWID_ = NEW.studentEntryId);
  END`;

/**
 * A result that is no pass falls back to another pass of the file: 0 beside another test with 1
 * leaves the mark at 1, and alone gives 0. A BEFORE trigger still finds the old result in the
 * table, so the test has to leave itself out, or its former pass would count as another one.
 */
export const internalTestResultChanged = `
  CREATE TRIGGER trg_internalTest_update_internalTest_update_studentFile BEFORE UPDATE ON tests
  WHEN NEW.passed != OLD.passed AND ${isInternalAndDone}
  BEGIN
    UPDATE studentFiles SET readonly_doesHavePassedInternalTest = CASE
      WHEN NEW.passed IN (1, 3) THEN NEW.passed
      ELSE coalesce(${otherPass('tests._ROWID_ != OLD._ROWID_')}, NEW.passed) END
    WHERE _ROWID_ = (SELECT studentFileId FROM studentEntries WHERE _ROWID_ = NEW.studentEntryId);
  END`;

/** One trigger for each of the two results that count as passed. */
const internalTestEntryChanged = (trigger: string, result: 1 | 3) => `
  CREATE TRIGGER ${trigger} BEFORE UPDATE ON entries
  WHEN (NEW.isDeleted != OLD.isDeleted OR NEW.status != OLD.status) AND EXISTS (
    SELECT 1 FROM studentEntries JOIN tests ON tests.studentEntryId = studentEntries._ROWID_
    WHERE studentEntries.entryId = OLD._ROWID_ AND tests.isInternal = 1 AND tests.passed = ${result})
  BEGIN
    UPDATE studentFiles SET readonly_doesHavePassedInternalTest = CASE
      WHEN ${isDone('NEW')} THEN ${result}
      ELSE coalesce(${otherPass('entries._ROWID_ != OLD._ROWID_')}, 0) END
    WHERE _ROWID_ = (SELECT studentFileId FROM studentEntries WHERE entryId = OLD._ROWID_ ORDER BY _ROWID_ LIMIT 1);
  END`;

/**
 * When the entry goes from status 2 to 3, the mark falls back to the file's best other pass, or to
 * 0; back at 2 it takes the result again. The entry leaves itself out of that search, since the
 * table still holds its old status while a BEFORE trigger runs.
 */
export const passedTestEntryChanged = internalTestEntryChanged('trg_internalTest_update_entries_update_studentFile', 1);
export const conditionalTestEntryChanged = internalTestEntryChanged(
  'trg2_internalTest_update_entries_update_studentFile',
  3,
);

/** The application reads these rows and turns each into an event; the form of the text is part of the file. */
export const notice = (event: string, parameter: 'vehicleId' | 'studentId', id: string) =>
  `INSERT INTO _triggerEvents(eventName, jsonParams) VALUES ('${event}', '{''${parameter}'': ' || ${id} || '}');`;

/**
 * UPDATE OF fires when a statement names the column, even if the value stays the same, so a save
 * that writes both columns leaves both notices. The insert trigger runs AFTER, because SQLite does
 * not yet know a new row's id before. For vehicle 7 the text is {'vehicleId': 7}.
 */
export const vehicleNotices = [
  `CREATE TRIGGER trg_vehicle_isDeleted_update_insert_triggerEvents BEFORE UPDATE OF isDeleted ON vehicles
   BEGIN ${notice('VehicleDeleted', 'vehicleId', 'OLD._ROWID_')} END`,
  `CREATE TRIGGER trg_vehicle_active_update_insert_triggerEvents BEFORE UPDATE OF active ON vehicles
   BEGIN ${notice('VehicleChangedActiveState', 'vehicleId', 'OLD._ROWID_')} END`,
  `CREATE TRIGGER trg_vehicle_insert_insert_triggerEvents AFTER INSERT ON vehicles
   BEGIN ${notice('VehicleCreated', 'vehicleId', 'NEW._ROWID_')} END`,
];

/** -1 stands for no price, but on a charge it is a discount. */
const price = `iif(studentEntries.price = -1
  AND NOT EXISTS (SELECT 1 FROM charges WHERE studentEntryId = studentEntries._ROWID_), 0, studentEntries.price)`;

/** The student's balance in whole cents; nothing when there is nothing to sum. */
const balance = (student: string) => `(
  SELECT sum(round(100 * amount)) FROM (
    SELECT existingBalance AS amount FROM students WHERE _ROWID_ = ${student}
    UNION ALL
    SELECT ${price} FROM studentFiles
    JOIN studentEntries ON studentEntries.studentFileId = studentFiles._ROWID_
    WHERE studentFiles.studentId = ${student} AND studentEntries._ROWID_ IN (
      SELECT billed.studentEntryId FROM sponsorInvoices
      JOIN invoices ON invoices._ROWID_ = sponsorInvoices.invoiceId
      JOIN entries ON entries._ROWID_ = invoices.entryId AND ${isDone('entries')}
      JOIN invoiceStudentEntries AS billed ON billed.invoiceId = invoices._ROWID_ AND billed.isDeleted IS NOT 1)
    UNION ALL
    SELECT billed.sum FROM studentFiles
    JOIN studentFileAgreements ON studentFileAgreements.studentFileId = studentFiles._ROWID_
    JOIN invoiceStudentFileAgreements AS billed ON billed.studentFileAgreementId = studentFileAgreements._ROWID_
      AND billed.isDeleted IS NOT 1
    JOIN invoices ON invoices._ROWID_ = billed.invoiceId
    JOIN entries ON entries._ROWID_ = invoices.entryId AND ${isDone('entries')}
    WHERE studentFiles.studentId = ${student} AND studentFiles.isDeleted = 0 AND studentFileAgreements.isDeleted = 0
    UNION ALL
    SELECT invoices.sum FROM studentInvoices
    JOIN invoices ON invoices._ROWID_ = studentInvoices.invoiceId AND invoices.receiptId > 0
    JOIN entries ON entries._ROWID_ = invoices.entryId AND ${isDone('entries')}
    WHERE studentInvoices.studentId = ${student}
    UNION ALL
    SELECT receipts.readonly_sum FROM studentReceipts
    JOIN receipts ON receipts._ROWID_ = studentReceipts.receiptId
    JOIN entries ON entries._ROWID_ = receipts.entryId AND ${isDone('entries')}
    WHERE studentReceipts.studentId = ${student}
      AND NOT EXISTS (SELECT 1 FROM invoices WHERE invoices.receiptId = receipts._ROWID_)
    UNION ALL
    SELECT -agreements.agreementPrice FROM studentFiles
    JOIN studentFileAgreements ON studentFileAgreements.studentFileId = studentFiles._ROWID_
    JOIN agreements ON agreements._ROWID_ = studentFileAgreements.agreementId
    WHERE studentFiles.studentId = ${student} AND studentFiles.isDeleted = 0 AND studentFileAgreements.isDeleted = 0
    UNION ALL
    SELECT -${price} FROM studentFiles
    JOIN studentEntries ON studentEntries.studentFileId = studentFiles._ROWID_
    JOIN entries ON entries._ROWID_ = studentEntries.entryId AND entries.isDeleted = 0
    WHERE studentFiles.studentId = ${student} AND (
      entries.status IN (2, 4) AND (
        EXISTS (SELECT 1 FROM lessons WHERE studentEntryId = studentEntries._ROWID_)
        OR EXISTS (SELECT 1 FROM tests WHERE studentEntryId = studentEntries._ROWID_)
        OR EXISTS (SELECT 1 FROM theories WHERE studentEntryId = studentEntries._ROWID_))
      OR entries.status = 2 AND EXISTS (SELECT 1 FROM charges WHERE studentEntryId = studentEntries._ROWID_))))`;

/** The active files in which the student passed the driving test. */
const finishedFiles = (student: string) => `
  SELECT studentFiles._ROWID_ FROM studentFiles
  JOIN studentEntries ON studentEntries.studentFileId = studentFiles._ROWID_
  JOIN tests ON tests.studentEntryId = studentEntries._ROWID_ AND tests.isInternal = 0 AND tests.passed = 1
  JOIN entries ON entries._ROWID_ = studentEntries.entryId AND ${isDone('entries')}
  WHERE studentFiles.studentId = ${student} AND studentFiles.active = 1`;

/**
 * The notice is written unconditionally, so the trigger's WHEN must first have found a finished
 * file and a zero balance. It names the student, so two files that close together give one notice.
 */
const closeFinishedFiles = (student: string) => `
  ${notice('StudentChangedActiveState', 'studentId', student)}
  UPDATE studentFiles SET active = 0 WHERE _ROWID_ IN (${finishedFiles(student)});`;

/**
 * Runs AFTER the insert so that the balance includes the new link; the invoice and its done entry
 * must be stored earlier. Whole cents let the sum reach exactly 0: three lessons at 100.10 give
 * -30030, and payments of 200.20, 100.09 and 0.01 bring 20020 + 10009 + 1. An overpaid balance is
 * not 0 either, so the file stays open.
 */
export const closeFilesOnInvoice = `
  CREATE TRIGGER trg_studentInvoice_insert_update_studentFiles_insert_triggerEvents AFTER INSERT ON studentInvoices
  WHEN (SELECT receiptId FROM invoices WHERE _ROWID_ = NEW.invoiceId) > 0
    AND EXISTS (${finishedFiles('NEW.studentId')})
    AND ${balance('NEW.studentId')} = 0
  BEGIN ${closeFinishedFiles('NEW.studentId')} END`;

/**
 * The outer parentheses make the query a single value that can stand inside another expression.
 */
const fileOf = (studentEntry: string) => `(SELECT studentFileId FROM studentEntries WHERE _ROWID_ = ${studentEntry})`;
/**
 * A student entry without a file gives null. The balance then has nothing to sum and is null too,
 * which is not equal to 0, so nothing closes.
 */
const studentOf = (studentEntry: string) =>
  `(SELECT studentId FROM studentFiles WHERE _ROWID_ = ${fileOf(studentEntry)})`;

/** Every save of a test names its result, also one that takes the test back. */
export const closeFileOnTest = `
  CREATE TRIGGER trg_tests_update_update_studentFiles_insert_triggerEvents AFTER UPDATE OF passed ON tests
  WHEN NEW.passed = 1 AND NEW.isInternal = 0
    AND NOT EXISTS (
      SELECT 1 FROM studentEntries JOIN entries ON entries._ROWID_ = studentEntries.entryId
      WHERE studentEntries._ROWID_ = NEW.studentEntryId AND (entries.isDeleted = 1 OR entries.status IN (3, 4)))
    AND (SELECT active FROM studentFiles WHERE _ROWID_ = ${fileOf('NEW.studentEntryId')}) = 1
    AND ${balance(studentOf('NEW.studentEntryId'))} = 0
  BEGIN
    ${notice('StudentChangedActiveState', 'studentId', studentOf('NEW.studentEntryId'))}
    UPDATE studentFiles SET active = 0 WHERE _ROWID_ = ${fileOf('NEW.studentEntryId')};
  END`;

/**
 * A charge lowers the balance and so can use up a credit: 50 in the student's favour is 5000
 * cents, and charges of 49 and 1 bring it to 0. The balance finds the charge through the charges
 * table, so the row must be in before the check.
 */
export const closeFilesOnCharge = `
  CREATE TRIGGER trg_charge_insert_update_studentFiles_insert_triggerEvents AFTER INSERT ON charges
  WHEN EXISTS (${finishedFiles(studentOf('NEW.studentEntryId'))})
    AND ${balance(studentOf('NEW.studentEntryId'))} = 0
  BEGIN ${closeFinishedFiles(studentOf('NEW.studentEntryId'))} END`;

/**
 * Whatever is not in this list disappears from a database at its next renewal.
 */
const triggers = [
  internalTestInserted,
  passedTestEntryChanged,
  internalTestResultChanged,
  ...vehicleNotices,
  closeFilesOnInvoice,
  closeFileOnTest,
  closeFilesOnCharge,
  conditionalTestEntryChanged,
];

/** A school that has passed the steps has the triggers of its day: from now on those of today. */
export async function renewTriggers(sql: Sql): Promise<void> {
  const { rows } = await sql.query("SELECT name, sql FROM sqlite_master WHERE type = 'trigger'");
  const stored = new Set(rows.map(([, text]) => text));
  // SQLite stores the statement from the word CREATE on, without the line break that opens these
  // texts, hence the trim. The count finds a stored trigger that the list no longer has. The texts
  // must match exactly, so even changed spacing inside one leads to a renewal.
  if (rows.length === triggers.length && triggers.every((trigger) => stored.has(trigger.trim()))) return;
  // All stored triggers go first, since CREATE TRIGGER fails on a name that still exists.
  await sql.run([...rows.map(([name]) => `DROP TRIGGER ${name}`), ...triggers]);
}
