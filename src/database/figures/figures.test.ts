/*
 * Checks the figure queries against plainer ways of getting the same answer from a generated
 * school. A fresh school is opened and connected to the shared `database` before each test, and
 * disconnected after it. The first test runs through `cases`, where a database method and a plain
 * statement must agree, and then compares the work summary of the year with sums of its own. The
 * second test puts the list of test candidates together again from the single checks, file by
 * file, and compares it with the one query that lists them.
 */
import { beforeEach, expect, test } from 'vitest';
import { openSchool, TODAY } from '../../../bench/school';
import { provide } from '../../core/services';
import { TimeSpan } from '../../core/TimeSpan';
import { userSettingDefaults } from '../../core/userSettings';
import { loadWorkSummary } from '../../managers/workSummary';
import { addDays, endOfDay, toSeconds } from '../../platform/DateUtils';
import { type Database, database } from '../Database';
import { fourWeeks } from './studentQueries';

const YEAR = new Date(2025, 0, 1);
/**
 * The plain statements use BETWEEN with these bounds, so the last second of December has to belong
 * to the span.
 */
const year = new TimeSpan(YEAR, endOfDay(new Date(2025, 11, 31)));
const [FROM, TO] = [toSeconds(year.start), toSeconds(year.finish)];
const ALL = [0, 1, 2, 3, 4];

/** The entries of students with all that they belong to, in the plainest way. */
const ENTRIES = `entries JOIN studentEntries ON entryId = entries.rowid JOIN studentFiles ON studentFileId = studentFiles.rowid
  LEFT JOIN lessons ON lessons.studentEntryId = studentEntries.rowid
  LEFT JOIN tests ON tests.studentEntryId = studentEntries.rowid`;
/**
 * `start` stands without a table name, so a statement that uses this may join `entries` just once
 * and no other table with such a column.
 */
const IN_YEAR = `start BETWEEN ${FROM} AND ${TO}`;

/**
 * Adds up every column of every row, so the way a method splits its counts does not matter: rows
 * of 1, 2, 0 and 3, 0, 1 give 7. It needs rows that hold nothing but numbers, and no rows give 0.
 */
const total = (rows: readonly object[]) =>
  rows.reduce((sum: number, row) => sum + Object.values(row).reduce((counts, count) => counts + count, 0), 0);

const student = ({ studentId }: { studentId: number }) => studentId;
/**
 * The comparison is needed because a sort without one compares numbers as text and puts 10 before
 * 9. `toSorted` leaves the given list as it was.
 */
const sorted = (ids: number[]) => ids.toSorted((a, b) => a - b);

/** What a query answers, and the plain statement that must answer the same: one number, or the ids of students. */
const cases: [string, (db: Database) => Promise<number | number[]>, string][] = [
  [
    'what students owe',
    async (db) => (await db.loadDataStudentsNegBalance([0])).reduce((cents, { balance }) => cents + balance * 100, 0),
    `SELECT -100 * sum(balance) FROM (
       SELECT students.rowid,
         coalesce((SELECT sum(price) FROM ${ENTRIES} WHERE studentId = students.rowid AND studentEntries.rowid IN (
           SELECT studentEntryId FROM invoiceStudentEntries)), 0)
         + coalesce((SELECT sum(sum) FROM studentInvoices JOIN invoices ON invoices.rowid = invoiceId
           WHERE studentId = students.rowid AND receiptId > 0), 0)
         + coalesce((SELECT sum(readonly_sum) FROM studentReceipts JOIN receipts ON receipts.rowid = receiptId
           WHERE studentId = students.rowid), 0)
         - coalesce((SELECT sum(agreementPrice) FROM studentFileAgreements JOIN agreements ON agreements.rowid = agreementId
           JOIN studentFiles ON studentFiles.rowid = studentFileId WHERE studentId = students.rowid), 0)
         - coalesce((SELECT sum(price) FROM ${ENTRIES} WHERE studentId = students.rowid AND status IN (2, 4)), 0) AS balance
       FROM students) WHERE balance < 0`,
  ],
  [
    'students without an event in 30 days',
    async (db) => (await db.loadStudentsWithoutEventQuery(toSeconds(addDays(TODAY, -30)))).map(student),
    `SELECT studentId FROM studentFiles WHERE active = 1 EXCEPT
     SELECT studentId FROM ${ENTRIES} WHERE status IN (1, 2) AND start > ${toSeconds(addDays(TODAY, -30))}`,
  ],
  [
    'students without a lesson in December',
    async (db) => (await db.loadStudentsWithoutLessonQuery(toSeconds(new Date(2025, 11, 1)), TO)).map(student),
    `SELECT studentId FROM studentFiles WHERE active = 1 EXCEPT
     SELECT studentId FROM ${ENTRIES} WHERE lessons.rowid AND status IN (1, 2)
       AND start BETWEEN ${toSeconds(new Date(2025, 11, 1))} AND ${TO}`,
  ],
  [
    'lessons in four weeks',
    async (db) => {
      // The four weeks reach from 21 days before TODAY to 7 days after it, which makes 28 days.
      // The plain statement leaves its end out, so a lesson at the very start of the fifth week
      // belongs to neither side.
      const rows = await db.lessonsPerStudentByWeeks(fourWeeks(-1, TODAY), [0], [0]);
      return rows.reduce((lessons, { count }) => lessons + count, 0);
    },
    `SELECT count(*) FROM ${ENTRIES} WHERE lessons.rowid AND status IN (1, 2)
       AND start >= ${toSeconds(addDays(TODAY, -21))} AND start < ${toSeconds(addDays(TODAY, 7))}`,
  ],
  ...Object.entries({
    // Each of these methods splits the same driving tests by something else. Their groups together
    // must take in every test exactly once, or the total differs from the plain count. If the
    // generated school gets more teachers, vehicles or testers, these lists must grow with it.
    teachers: (db) => db.countingTestsForTeachers(year, [1, 2, 3]),
    vehicles: (db) => db.countingTestsForVehicles(year, [1, 2, 3, 4]),
    // The 0 asks for the tests that have no tester; without it they would be missing from the
    // total.
    testers: (db) => db.countingTestsForTesters(year, [0, 1, 2, 3, 4, 5]),
    men: (db) => db.countingTestsForGender(year),
    // The bounds are birth dates, so the youngest age has the later date and the larger number.
    ages: (db) => db.countingTestsForAge(year, [{ minBirthDate: TO, maxBirthDate: 0 }]),
    // The spans meet at 12, and a test at noon still counts once, because a span takes its first
    // hour and leaves out its end.
    hours: (db) => db.countingTestsForFullHours(year, [new TimeSpan(0, 12), new TimeSpan(12, 24)]),
    // A limit of 2 gives three groups: first tests, second tests and those after them.
    attempts: (db) => db.countingTestsForNumTest(year, 2),
    months: (db) => db.countingAllPassedStatusMonthlyTestsByYear(YEAR),
  } satisfies Record<string, (db: Database) => Promise<object[]>>).map(([by, load]): (typeof cases)[number] => [
    `driving tests by ${by}`,
    async (db) => total(await load(db)),
    `SELECT count(*) FROM ${ENTRIES} WHERE isInternal = 0 AND status = 2 AND ${IN_YEAR}`,
  ]),
  [
    'students in all',
    async (db) =>
      (await db.loadActiveAndWithoutPassedTestSuccesfulyStudentsCount(ALL, ALL)) +
      (await db.loadInActiveStudentsAndActiceWithPassedTestSuccesfulyStudentsCount(ALL, ALL)),
    'SELECT count(*) FROM students',
  ],
  [
    'income by months',
    async (db) => total(await db.sumMonthlyReceiptsByYear(YEAR)),
    `SELECT sum(readonly_sum) FROM receipts JOIN entries ON entries.rowid = entryId WHERE ${IN_YEAR}
       AND receipts.rowid NOT IN (
         SELECT receiptId FROM expenseInvoices JOIN invoices ON invoices.rowid = invoiceId)`,
  ],
];

// Vitest runs the returned function after each test. It takes the connection away from the shared
// `database` before terminating it, so that the object does not go on holding a dead one.
beforeEach(async () => {
  // Settings answer with their defaults, so the figures depend on the generated data alone.
  provide('SettingsManager', { getUserSetting: (key) => userSettingDefaults[key] });
  const connection = await openSchool({ years: 2, studentsPerYear: 100 });
  database.connect(connection);
  return () => {
    database.connect(undefined);
    connection.terminate();
  };
});

test('the queries agree with plain statements', async () => {
  for (const [name, ask, statement] of cases) {
    const answer = await ask(database);
    const plain = await database.values(statement);
    // A list of ids is compared as a whole, in order of number, and a single figure by the first
    // value of the statement. Rounding removes the tiny differences of floating-point sums:
    // 12345.0000001 and 12345 are the same number of cents.
    const expected = Array.isArray(answer) ? sorted(plain) : Math.round(plain[0]!);
    // The name stands on both sides so that a failure shows which case it belongs to.
    expect([name, Array.isArray(answer) ? sorted(answer) : Math.round(answer)]).toEqual([name, expected]);
    // Two empty answers would agree without proving anything. A case therefore fails when its list
    // is empty or its number is 0.
    expect([expected].flat().length && [expected].flat()[0], name).toBeTruthy();
  }

  const summary = await loadWorkSummary(database, year, ALL, ALL);
  // One row for each kind of invoice, in the order student, income, sponsor, expense, which the
  // indexes below rely on. UNION without ALL would merge two equal sums into one row and shift the
  // rest.
  const sums = await database.values(`
    SELECT sum(sum) FROM studentInvoices JOIN invoices ON invoices.rowid = invoiceId JOIN entries ON entries.rowid = entryId
      WHERE ${IN_YEAR}
    UNION ALL SELECT sum(sum) FROM incomeInvoices JOIN invoices ON invoices.rowid = invoiceId
      JOIN entries ON entries.rowid = entryId WHERE ${IN_YEAR}
    UNION ALL SELECT sum(sum) FROM sponsorInvoices JOIN invoices ON invoices.rowid = invoiceId
      JOIN entries ON entries.rowid = entryId WHERE ${IN_YEAR}
    UNION ALL SELECT sum(sum) FROM expenseInvoices JOIN invoices ON invoices.rowid = invoiceId
      JOIN entries ON entries.rowid = entryId WHERE ${IN_YEAR}`);
  // The summary has no separate figure for sponsors here: its income invoices are the second and
  // third sums together.
  expect([summary.studentInvoices.sum, summary.incomeInvoices.sum, summary.expenseInvoices.sum]).toEqual([
    sums[0],
    sums[1]! + sums[2]!,
    sums[3],
  ]);
  expect(summary.sumIncomes).toBe(total(await database.sumMonthlyReceiptsByYear(YEAR)));
  // Lessons with status 4 count as work too, whereas the monthly series of lessons takes status 2
  // alone.
  expect(summary.countingLessons).toBe(
    await database.number(`SELECT count(*) FROM ${ENTRIES} WHERE lessons.rowid AND status IN (2, 4) AND ${IN_YEAR}`),
  );
});

test('candidates for a test are those whom each question alone lets through', async () => {
  const time = toSeconds(endOfDay(TODAY));
  const expected: number[] = [];
  const files = (await database.query('SELECT rowid, studentId FROM studentFiles WHERE active = 1')).rows;
  for (const [fileId, studentId] of files as [number, number][]) {
    // This is compared with a time in seconds, so it is the moment from which the student is old
    // enough and not a number of years. Null rules the student out.
    const age = await database.testAgeForTest(fileId);
    const isCandidate =
      age !== null &&
      age <= time &&
      !(await database.checkHasTestForTest(fileId)) &&
      (await database.checkWaitingDaysForTest(time, fileId)) &&
      (await database.checkInternalTestForTest(time, fileId)) &&
      (await database.testExpiredDatesForStudentTestCandidate(time, fileId));
    // A student is added once for each active file that passes. Duplicates are kept on both sides,
    // so the number of rows must agree as well as the ids.
    if (isCandidate) expected.push(studentId);
  }
  // Without a single candidate, the comparison below would hold for two empty lists.
  expect(expected.length).toBeGreaterThan(0);
  const listed = await database.loadTestCandidatesStudents(TODAY, 0, [], [0], [0]);
  expect(sorted(listed.map(student))).toEqual(sorted(expected));
});
