/*
 * Takes the schema from step 136 to step 160. Several steps only run statements imported from the
 * triggers module, others add tables and columns or rewrite data, and one is a function because it
 * computes new dates from the stored ones. Within a step the order of the statements often counts:
 * a column is added before it is filled, and a source is cleared only after everything that needs
 * it has been copied.
 */
import type { Sql } from '../../platform/sqlite/Connection';
import { failureReasons } from '../curriculum/failureReasons.he';
import { startOfDay } from '../dates';
import { addColumn, indexes } from '../statements';
import type { Step } from '../step';
import {
  closeFileOnTest,
  closeFilesOnCharge,
  closeFilesOnInvoice,
  conditionalTestEntryChanged,
  internalTestInserted,
  internalTestResultChanged,
  passedTestEntryChanged,
  vehicleNotices,
} from '../triggers';

/**
 * Copies the comment of an entry to the documents whose ids the given SELECT yields. An empty or
 * NULL comment fails the condition, so the description keeps its default of an empty text. Step
 * 143 relies on this: it clears the comments of just those entries whose document now has a
 * description, and does so after both tables are done, as an invoice and a receipt of the same
 * entry would both need the comment.
 */
const commentBecomesDescription = (table: string, documents: string) =>
  `UPDATE ${table} SET description = entries.comment FROM entries
   WHERE entries._ROWID_ = ${table}.entryId AND entries.comment != '' AND ${table}._ROWID_ IN (${documents})`;

/**
 * The order is shared by the SELECT, the SET list and the bound values below. Put into a template,
 * the array turns into its names joined by commas.
 */
const expiries = ['mandatoryInsuranceExpiry', 'comprehensiveInsuranceExpiry', 'licenseExpiry'];

/**
 * Moves the expiry dates of vehicles to the start of their day. All vehicles are read in one
 * query, without the paging that step 122 uses for students.
 */
async function expiriesAtMidnight(sql: Sql) {
  // The row id is selected last, so that each row already has the order of the placeholders in the
  // UPDATE: three dates, then the id for WHERE.
  const { rows } = await sql.query(`SELECT ${expiries}, _ROWID_ FROM vehicles`);
  // One update per vehicle, which sets all three dates even where only one of them changes.
  await sql.run(
    rows.map((row) => ({
      query: `UPDATE vehicles SET ${expiries.map((expiry) => `${expiry} = ?`)} WHERE _ROWID_ = ?`,
      values: row.map((value, column) => {
        // Column 3 is the row id and must pass unchanged; rounded like a date, it would make the
        // UPDATE hit another vehicle or none.
        if (column === expiries.length) return value;
        // Number(null) is 0, so a missing date and a zero both end as NULL: the row [1600000000,
        // 0, null, 7] keeps a date only in its first column and goes to vehicle 7.
        return Number(value) > 0 ? startOfDay(Number(value)) : null;
      }),
    })),
  );
}

/**
 * In 148 the CASE still sees the old type although the same UPDATE sets it to NULL, because SQLite
 * evaluates all right-hand sides before it assigns; an unknown type gives NULL, not the default 0.
 * In 160 the names of all categories are flattened before they are counted, so row ids run on
 * across categories: if the first has three names, they go to rows 1 to 3 and the next category
 * starts at row 4. An UPDATE for a row that does not exist changes nothing. Blanking 52 to 55
 * comes last, so it wins over names written there before.
 */
export const from136to160: Record<number, Step> = {
  136: [internalTestInserted],
  137: [passedTestEntryChanged],
  138: [internalTestResultChanged],
  139: ['CREATE TABLE _triggerEvents(eventName TEXT, jsonParams TEXT)'],
  140: vehicleNotices,
  141: [
    'DROP TABLE branches',
    'CREATE TABLE branches(name TEXT, isActive INTEGER)',
    // Else the first new branch would get what belonged to the first old one.
    ...['vehiclesBranches', 'teachersBranches', 'professionalBranch'].map((links) => `DELETE FROM ${links}`),
  ],
  142: [
    ...indexes('vehiclesBranches', 'branchId', 'vehicleId'),
    ...indexes('teachersBranches', 'branchId', 'teacherId'),
    'ALTER TABLE vehiclesBranches ADD COLUMN isDeleted INTEGER DEFAULT 0',
    'ALTER TABLE teachersBranches ADD COLUMN isDeleted INTEGER DEFAULT 0',
  ],
  143: [
    "ALTER TABLE invoices ADD COLUMN description TEXT DEFAULT ''",
    "ALTER TABLE receipts ADD COLUMN description TEXT DEFAULT ''",
    commentBecomesDescription(
      'invoices',
      'SELECT invoiceId FROM studentInvoices UNION SELECT invoiceId FROM sponsorInvoices',
    ),
    commentBecomesDescription(
      'receipts',
      `SELECT receiptId FROM studentReceipts UNION SELECT receiptId FROM sponsorReceipts
       UNION SELECT receiptId FROM invoices WHERE _ROWID_ IN (SELECT invoiceId FROM studentInvoices)`,
    ),
    `UPDATE entries SET comment = '' WHERE _ROWID_ IN (
       SELECT entryId FROM invoices WHERE description != '' UNION SELECT entryId FROM receipts WHERE description != '')`,
  ],
  144: [
    `DELETE FROM userSettings WHERE key IN (
       'useNewCalendar', 'birthdayMessage', 'testMessage', 'debtMessage', 'useNewDateTimeComponent',
       'allowDeletingEvents')`,
    closeFilesOnInvoice,
  ],
  145: [closeFileOnTest],
  146: [
    "DELETE FROM userSettings WHERE key = 'rebuildCacheNeeded'",
    `UPDATE students SET readonly_numOfLessons = NULL, readonly_numOfTests = NULL, readonly_numOfInternalTests = NULL,
       readonly_balance = NULL, readonly_lastLessonDate = NULL, readonly_lastTestDate = NULL`,
  ],
  147: ['DELETE FROM testFailureReasons WHERE failureReasonId = 0'],
  148: [
    'ALTER TABLE agreementDateRanges ADD COLUMN clauseType INT DEFAULT 0',
    `UPDATE agreementDateRanges SET type = NULL, clauseType = CASE type
       WHEN 'lesson' THEN 1 WHEN 'test' THEN 2 WHEN 'internalTest' THEN 3 WHEN 'theory' THEN 4
       WHEN 'additives' THEN 5 END`,
  ],
  149: expiriesAtMidnight,
  150: addColumn('students', 'sendSmsOnNewLesson', 'INTEGER', 0),
  151: [closeFilesOnCharge],
  152: addColumn('students', 'registrationFees', 'INTEGER', 0),
  153: [...addColumn('students', 'obligo', 'INTEGER', 0), ...addColumn('students', 'obligoSum', 'INTEGER', 0)],
  154: ['CREATE TABLE otherStudents(personId INTEGER, pickupPlaceId INTEGER, isDeleted INTEGER, isActive INTEGER)'],
  155: ['CREATE TABLE messages(key TEXT, value TEXT)', ...addColumn('students', 'messageLanguage', 'INTEGER', 1)],
  156: [
    `CREATE TABLE testsOtherStudents(entryId INTEGER, otherStudentId INTEGER, teacherOtherStudentId INTEGER,
       price FLOAT, passed INTEGER, testerComments TEXT)`,
    ...indexes('testsOtherStudents', 'entryId'),
    ...addColumn('testFailureReasons', 'testOtherStudentsId', 'INTEGER', 0),
    ...addColumn('otherStudents', 'teacherOtherStudentId', 'INTEGER', 0),
    ...addColumn('professionals', 'type', 'INTEGER', 0),
  ],
  157: [
    ...addColumn('testsOtherStudents', 'pickupPlaceId', 'INTEGER', 0),
    ...addColumn('otherStudents', 'licenseId', 'INTEGER', 0),
  ],
  158: [conditionalTestEntryChanged],
  159: [
    'ALTER TABLE teachers ADD COLUMN teacherLicense INTEGER',
    'ALTER TABLE teachers ADD COLUMN professionalManagerLicense INTEGER',
    'ALTER TABLE teachers ADD COLUMN schoolName TEXT',
  ],
  160: [
    "UPDATE failureReasonCategories SET name = 'הדרך' WHERE _ROWID_ = 2",
    "UPDATE failureReasonCategories SET name = 'התנועה' WHERE _ROWID_ = 3",
    "INSERT INTO failureReasonCategories(name) VALUES ('משימות מיוחדות')",
    ...failureReasons
      .flatMap((names, category) => names.map((name) => [category + 1, name]))
      .map(([category = null, name = null], index) => ({
        query: 'UPDATE failureReasons SET categoryId = ?, name = ? WHERE _ROWID_ = ?',
        values: [category, name, index + 1],
      })),
    "UPDATE failureReasons SET name = '' WHERE _ROWID_ BETWEEN 52 AND 55",
  ],
};
