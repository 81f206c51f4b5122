/*
 * Takes the schema from step 111 to step 135. Most steps are fixed lists of SQL, some of them put
 * together by the small helpers above the record. Three are functions: two go through a large
 * table page by page and report progress, and one must learn a free licence id before it can
 * write. The order of the numbers matters, since some steps use what an earlier one made: 135
 * fills the column that 134 adds, and 132 resets part of what 131 filled.
 */
import type { Sql } from '../../platform/sqlite/Connection';
import { minibusCurriculum } from '../curriculum/curriculum';
import { freeIds, insertCurriculum } from '../curriculum/insertCurriculum';
import { minibusLicense } from '../curriculum/licenses';
import { taskDescription } from '../curriculum/taskDescriptions';
import { startOfDay } from '../dates';
import { eachPage } from '../pages';
import { addColumn, indexes, inserts, recreate } from '../statements';
import type { Progress, Step } from '../step';
import { joinControlTestToA2 } from './from89to110';

/**
 * Bracketed so that it can stand as a value in SET. With active teachers 3 and 7 it gives 3;
 * without an active teacher min() gives NULL, and teacherId then stays NULL.
 */
const firstActiveTeacher = '(SELECT min(_ROWID_) FROM teachers WHERE isDeleted = 0 AND isActive = 1)';

/** Without a declared type, as the column was first made. */
const addTeacher = (table: string) => [
  `ALTER TABLE ${table} ADD COLUMN teacherId`,
  `UPDATE ${table} SET teacherId = ${firstActiveTeacher}`,
];

/**
 * Rebuilds a vacation table with fewer columns: branchId and the two AllDay flags are not in the
 * new list, so recreate() does not copy them and their values are gone. A NULL isDeleted becomes
 * 0, so that a test for isDeleted = 0 finds those rows. The index comes last, because dropping the
 * old table also drops its indexes. The column list needs a space after each comma, since
 * recreate() splits it there to find the names.
 */
const vacations = (table: string, owner: string) => [
  ...recreate(table, `${owner} INTEGER, vacationFrom INTEGER, vacationTo INTEGER, comment TEXT, isDeleted INTEGER`, {
    isDeleted: 'coalesce(isDeleted, 0)',
  }),
  ...indexes(table, owner),
];

/**
 * Rewrites birth dates in pages, so that at most a thousand students are held in memory at once.
 * The dates are worked out in TypeScript, hence the reading first and the writing back afterwards.
 */
const birthDatesAtMidnight = (sql: Sql, progress: Progress) =>
  eachPage(sql, 'students', progress, async (after, upTo) => {
    // The lower bound is exclusive and the upper one inclusive, so no student is read twice: when
    // the ids begin at 1, the first page covers 1 to 1000 and the next one starts above 1000. A
    // birthDate that is NULL, zero or negative fails the comparison and stays as it is.
    const { rows } = await sql.query(
      'SELECT _ROWID_, birthDate FROM students WHERE birthDate > 0 AND _ROWID_ > ? AND _ROWID_ <= ?',
      [after, upTo],
    );
    // The destructuring follows the order of the SELECT, id first, whereas the UPDATE binds the
    // date first and the id second. A row id is never NULL, so the default for id does not come
    // into play.
    await sql.run(
      rows.map(([id = null, birthDate]) => ({
        query: 'UPDATE students SET birthDate = ? WHERE _ROWID_ = ?',
        values: [startOfDay(Number(birthDate)), id],
      })),
    );
  });

/**
 * Adds the licence first and its curriculum second, because every stage has to carry the id that
 * the licence really got, which need not be 13.
 */
async function addMinibusLicense(sql: Sql) {
  // freeIds() returns a function from the wished id to the one to use. Getting 13 itself is also
  // the sign that old references to 13 may be left; they have to be dealt with before the insert,
  // as afterwards they would point to the minibus licence.
  const licenseId = (await freeIds(sql, 'licenses', [{ id: 13 }]))(13);
  // Schools that came past step 105 elsewhere may still mean the former thirteenth.
  if (licenseId === 13) await sql.run(joinControlTestToA2);
  // The id is written out instead of being left to SQLite, so it is already known for the stages
  // below.
  await sql.run(inserts('licenses', [{ _ROWID_: licenseId, ...minibusLicense }]));
  const curriculum = minibusCurriculum();
  // Copies each stage with the real licence id, which replaces a licenseId that the stage may
  // already have.
  const stages = curriculum.stages.map((stage) => ({ ...stage, licenseId }));
  await insertCurriculum(sql, { ...curriculum, stages }, taskDescription);
}

/**
 * Cuts the seconds off start and finish, each on its own: 125 becomes 120, and 120 stays. As both
 * are rounded down separately, the length of an entry can change by less than a minute. Only
 * entries behind a meeting, lesson, test or theory are touched; others keep their exact times. The
 * test for a remainder avoids writing rows that are already on whole minutes. It all happens in
 * SQL, so no rows have to be read, and the paging serves to report progress between the updates.
 */
const calendarTimesOnWholeMinutes = (sql: Sql, progress: Progress) =>
  eachPage(sql, 'entries', progress, (after, upTo) =>
    sql.query(
      `UPDATE entries SET start = start - start % 60, finish = finish - finish % 60
       WHERE _ROWID_ > ? AND _ROWID_ <= ? AND (start % 60 != 0 OR finish % 60 != 0) AND (
         EXISTS (SELECT 1 FROM meetings WHERE entryId = entries._ROWID_)
         OR EXISTS (
           SELECT 1 FROM studentEntries WHERE entryId = entries._ROWID_ AND (
             EXISTS (SELECT 1 FROM lessons WHERE studentEntryId = studentEntries._ROWID_)
             OR EXISTS (SELECT 1 FROM tests WHERE studentEntryId = studentEntries._ROWID_)
             OR EXISTS (SELECT 1 FROM theories WHERE studentEntryId = studentEntries._ROWID_))))`,
      [after, upTo],
    ),
  );

/** Credit documents from before they had numbers get 9/1, 9/2 and on, in the order in which they were made. */
const numberCredits = (table: string, column: string, condition: string) =>
  `UPDATE ${table} SET ${column} = '9/' || credits.number
   FROM (
     SELECT ${table}._ROWID_ AS id, row_number() OVER (ORDER BY ${table}._ROWID_) AS number
     FROM ${table} JOIN entries ON entries._ROWID_ = ${table}.entryId
     WHERE ${column} = '' AND entries.status = 2 AND ${condition}
   ) AS credits
   WHERE credits.id = ${table}._ROWID_`;

/**
 * The empty step 124 only keeps its number taken. In 119 the setting is inserted if it is missing
 * and then given its value, '40' when there is no dailyViewSlotDuration. In 123 a kind outside 1
 * to 11 becomes an empty text. In 129 the subselects behind NOT IN leave out NULL, because a
 * single NULL in them would make the condition fail for every row; invoices and receipts are
 * counted separately, so both can have a 9/1. After 132 only studentInvoices and studentReceipts
 * keep the teacher that 131 gave them.
 */
export const from111to135: Record<number, Step> = {
  111: ['DROP TABLE IF EXISTS cache_Lessons'],
  // Gives back the room of both.
  112: ['DROP TABLE IF EXISTS cache_StudentInvoices', 'PRAGMA incremental_vacuum'],
  113: ['CREATE TABLE systemSettings(key TEXT, value TEXT, type TEXT)'],
  114: [
    'UPDATE lessons SET free = NULL, readonly_json = NULL',
    'UPDATE theories SET readonly_json = NULL',
    'UPDATE meetings SET readonly_json = NULL',
    'UPDATE students SET readonly_json = NULL',
  ],
  115: ['CREATE TABLE holidays(name TEXT, start INTEGER, finish INTEGER, type INTEGER)'],
  116: [
    `UPDATE studentEntries SET teacherId = 1
     WHERE teacherId = 0 AND studentFileId > 0 AND _ROWID_ IN (SELECT studentEntryId FROM tests WHERE isInternal = 0)`,
  ],
  117: ['ALTER TABLE tests ADD COLUMN isVehicleOccupied INTEGER DEFAULT 1'],
  118: addTeacher('meetings'),
  119: [
    `INSERT INTO userSettings(key, type) SELECT 'calendarDefaultRowInterval', 'int'
     WHERE NOT EXISTS (SELECT 1 FROM userSettings WHERE key = 'calendarDefaultRowInterval')`,
    `UPDATE userSettings SET value = coalesce(
       (SELECT value FROM userSettings WHERE key = 'dailyViewSlotDuration' ORDER BY _ROWID_ LIMIT 1), '40')
     WHERE key = 'calendarDefaultRowInterval'`,
  ],
  120: [
    `DELETE FROM systemSettings
     WHERE key = 'controlRenewalConversionWaitTimeBetweenTestsInDays' AND _ROWID_ != (
       SELECT min(_ROWID_) FROM systemSettings WHERE key = 'controlRenewalConversionWaitTimeBetweenTestsInDays')`,
  ],
  121: addColumn('vehicles', 'internalTestDuration', 'INTEGER', 30),
  122: birthDatesAtMidnight,
  // The kinds of items, which had been numbers, became words.
  123: [
    ...recreate(
      'calendarColorRules',
      'vehicleId INTEGER, entryType TEXT, status INTEGER, background TEXT, font TEXT, isDeleted INTEGER',
      {
        entryType: `CASE entryType
          WHEN 1 THEN 'lesson' WHEN 2 THEN 'test' WHEN 3 THEN 'internalTest' WHEN 4 THEN 'theory' WHEN 5 THEN 'meeting'
          WHEN 6 THEN 'charge' WHEN 7 THEN 'discount' WHEN 8 THEN 'expense' WHEN 9 THEN 'income'
          WHEN 10 THEN 'financial' WHEN 11 THEN 'financialCredit' ELSE '' END`,
      },
    ),
    ...indexes('calendarColorRules', 'vehicleId'),
  ],
  124: [],
  125: [
    'ALTER TABLE invoiceStudentEntries ADD COLUMN isDeleted INTEGER DEFAULT 0',
    'ALTER TABLE invoiceStudentFileAgreements ADD COLUMN isDeleted INTEGER DEFAULT 0',
  ],
  126: addMinibusLicense,
  127: vacations('vehiclesVacations', 'vehicleId'),
  128: calendarTimesOnWholeMinutes,
  129: [
    numberCredits(
      'invoices',
      'legacy_invoiceAndReceiptNumber',
      'sum < 0 AND receiptId > 0 AND invoices._ROWID_ NOT IN (SELECT invoiceId FROM expenseInvoices WHERE invoiceId > 0)',
    ),
    numberCredits(
      'receipts',
      'legacy_receiptNumber',
      `readonly_sum < 0 AND receipts._ROWID_ NOT IN (SELECT receiptId FROM expenseReceipts WHERE receiptId > 0)
       AND receipts._ROWID_ NOT IN (SELECT receiptId FROM invoices WHERE receiptId > 0)`,
    ),
  ],
  130: ['ALTER TABLE expenseTypes ADD COLUMN isDeleted INTEGER DEFAULT 0'],
  131: ['expenses', 'incomes', 'studentInvoices', 'studentReceipts'].flatMap(addTeacher),
  132: ['UPDATE expenses SET teacherId = 0', 'UPDATE incomes SET teacherId = 0'],
  133: [
    ...vacations('teachersVacations', 'teacherId'),
    'CREATE TABLE vehiclesTeachers(vehicleId INTEGER, teacherId INTEGER, isDeleted INTEGER)',
    ...indexes('vehiclesTeachers', 'teacherId', 'vehicleId'),
  ],
  134: ['ALTER TABLE studentFiles ADD COLUMN readonly_doesHavePassedInternalTest INTEGER DEFAULT 0'],
  135: [
    `UPDATE studentFiles SET readonly_doesHavePassedInternalTest = EXISTS (
       SELECT 1 FROM studentEntries
       JOIN tests ON tests.studentEntryId = studentEntries._ROWID_ AND tests.isInternal = 1 AND tests.passed = 1
       JOIN entries ON entries._ROWID_ = studentEntries.entryId AND entries.isDeleted = 0 AND entries.status = 2
       WHERE studentEntries.studentFileId = studentFiles._ROWID_)`,
  ],
};
