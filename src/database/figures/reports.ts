/*
 * Loads the rows of the test reports and the expense report. Both test reports go through
 * `loadTests`, which runs the one statement TESTS with a flag for internal tests and takes its
 * rows as they come. The expense report runs EXPENSES and folds the sorted rows into types,
 * suppliers and single expenses. The column aliases in the statements are the field names of the
 * row types, and the numbered marks are shared by several fragments, so neither can be changed in
 * one place alone.
 */
import type { TimeSpan } from '../../core/TimeSpan';
import { toSeconds } from '../../platform/DateUtils';
import type { Value } from '../../platform/sqlite/protocol';
import type { Database } from '../Database';
import { chosen, entriesWith, formattedName, IN_PERIOD, IS_DONE, isChosen, PRICE, VEHICLE_NAME } from '../fragments';
import { keepBilledEntries } from '../money/billedEntries';
import { EXPENSES_WITH_DOCUMENT } from '../money/documents';
import { reservedCents, studentBalances } from '../money/studentBalances';
import { secondsOf } from '../periods';
import { broughtBy } from '../students/broughtAlong';

type Ids = readonly number[];

export interface TestReportRow {
  testId: number;
  /** Whole seconds. */
  date: number;
  status: number;
  /**
   * 1 and 3 are a pass and 0 is a fail, as the monthly series count them.
   */
  passed: number;
  student: string;
  /**
   * 0 when the test has no student yet or the student has no number.
   */
  idNum: number;
  cellPhone: string;
  teacher: string;
  vehicle: string;
  license: string;
  /** The examiner of a driving test, the professional manager of an internal one. */
  tester: string;
  /**
   * A price of -1 without a charge shows as 0, and a charge of -1 stays a discount.
   */
  price: number;
  comments: string;
  /** What the student did, has left (below 0 owes), and has left once all that is reserved is paid, as of now. */
  numLesson: number;
  balance: number;
  balanceWithReservations: number;
}

export interface ExpenseReportLeaf {
  expenseId: number;
  /**
   * Seconds, as the entry stores them.
   */
  date: number;
  comment: string;
  /** The supplier's own number for the document. */
  manualNumber: string;
  /**
   * An expense without an amount counts as 1.
   */
  quantity: number;
  /**
   * The sum of the invoice, or else that of the receipt, or else 0.
   */
  sum: number;
  /**
   * The answer of an SQL comparison, so 1 or 0 rather than a boolean.
   */
  hasInvoice: number;
  vehicle: string;
  teacher: string;
}

export interface ExpenseReportSupplier {
  firstName: string;
  lastName: string;
  children: ExpenseReportLeaf[];
}

export interface ExpenseReportType {
  name: string;
  children: ExpenseReportSupplier[];
}

/** A test that waits for its student may become anybody's until a vehicle or a teacher is chosen. */
const isChosenOrOpen = (id: string, mark: string) =>
  `(${isChosen(id, mark)} OR coalesce(studentFileId, 0) = 0 AND coalesce(${id}, 0) = 0)`;

/**
 * Both TESTED and TESTS use this condition, and numbered marks let one bound value serve both
 * places. It does not look at the status, so cancelled tests are listed too, and the rows carry
 * their status. A test without a student and without a vehicle passes the vehicle part whatever
 * was chosen; once it has vehicle 2, it shows only when 2 is chosen.
 */
const OF_CHOSEN = `
  ${IN_PERIOD} AND entries.isDeleted IS NOT 1 AND isInternal = ?5
  AND ${isChosenOrOpen('studentEntries.vehicleId', '?3')} AND ${isChosenOrOpen('studentEntries.teacherId', '?4')}`;

/**
 * The students whose balances TESTS needs, each once, so that balances are not worked out for the
 * whole school. The join with `studentFiles` drops tests that still wait for a student.
 */
const TESTED = `
  SELECT DISTINCT studentId FROM ${entriesWith('tests')}
  CROSS JOIN studentFiles ON studentFiles.rowid = studentEntries.studentFileId
  WHERE ${OF_CHOSEN}`;

/**
 * Counts the completed lessons of a student over all of the student's files and all time, not just
 * the period of the report. The aliases `taken` and `lessonEntries` keep these rows apart from the
 * test's own `studentEntries` and `entries` in the outer statement.
 */
const LESSONS = `(
  SELECT count(*) FROM studentFiles AS files
  CROSS JOIN studentEntries AS taken ON taken.studentFileId = files.rowid
  CROSS JOIN entries AS lessonEntries ON lessonEntries.rowid = taken.entryId
    AND lessonEntries.status = 2 AND lessonEntries.isDeleted IS NOT 1
  CROSS JOIN lessons ON lessons.studentEntryId = taken.rowid
  WHERE files.studentId = students.rowid)`;

/**
 * The LEFT JOINs keep a test in the report when its student, teacher, vehicle or tester is
 * missing. The reserved amount is in cents and the balance is not, hence the division: a balance
 * of -50 with 12000 cents reserved gives -170. One join serves both kinds of tester, as `iif`
 * picks the person of the professional for an internal test and that of the examiner otherwise.
 */
const TESTS = `
  SELECT tests.rowid AS testId, entries.start AS date, entries.status, passed, ${formattedName()} AS student,
    coalesce(people.idNum, 0) AS idNum, coalesce(people.cellPhone, '') AS cellPhone, ${formattedName('teacherPeople')} AS teacher,
    ${VEHICLE_NAME} AS vehicle, coalesce(licenses.name, '') AS license, ${formattedName('testerPeople')} AS tester,
    round(${PRICE}, 2) AS price, coalesce(testerComments, '') AS comments,
    ${LESSONS} + ${broughtBy('students.rowid', 'lessons')} AS numLesson, coalesce(balance, 0) AS balance,
    coalesce(round(balance - ${reservedCents('students.rowid')} / 100, 2), 0) AS balanceWithReservations
  FROM ${entriesWith('tests')}
  LEFT JOIN studentFiles ON studentFiles.rowid = studentEntries.studentFileId
  LEFT JOIN students ON students.rowid = studentFiles.studentId
  LEFT JOIN people ON people.rowid = students.personId
  LEFT JOIN teachers ON teachers.rowid = studentEntries.teacherId
  LEFT JOIN people AS teacherPeople ON teacherPeople.rowid = teachers.personId
  LEFT JOIN vehicles ON vehicles.rowid = studentEntries.vehicleId
  LEFT JOIN licenses ON licenses.rowid = vehicles.licenseId
  LEFT JOIN testers ON testers.rowid = testerId
  LEFT JOIN professionals ON professionals.rowid = teacherTesterId
  LEFT JOIN people AS testerPeople
    ON testerPeople.rowid = iif(isInternal = 1, professionals.personId, testers.personId)
  LEFT JOIN (${studentBalances(TESTED)}) AS balances ON balances.studentId = students.rowid
  WHERE ${OF_CHOSEN}
  ORDER BY entries.start`;

/**
 * The first three columns are the keys for grouping and the rest become the fields of a leaf, so a
 * new column belongs after the third. The order of the rows is also the order of the finished
 * report.
 */
const EXPENSES = `
  SELECT coalesce(expenseTypes.name, ''), coalesce(people.firstName, ''), coalesce(people.lastName, ''),
    owner.rowid AS expenseId, entries.start AS date, coalesce(entries.comment, '') AS comment,
    coalesce(nullif(invoices.manualNumber, ''), receipts.manualNumber, '') AS manualNumber,
    coalesce(owner.amount, 1) AS quantity, coalesce(invoices.sum, receipts.readonly_sum, 0) AS sum,
    invoices.rowid IS NOT NULL AS hasInvoice, ${VEHICLE_NAME} AS vehicle, ${formattedName('teacherPeople')} AS teacher
  FROM ${EXPENSES_WITH_DOCUMENT}
  LEFT JOIN expenseTypes ON expenseTypes.rowid = owner.expenseTypeId
  LEFT JOIN supplier ON supplier.rowid = owner.supplierId
  LEFT JOIN people ON people.rowid = supplier.personId
  LEFT JOIN vehicles ON vehicles.rowid = owner.vehicleId
  LEFT JOIN teachers ON teachers.rowid = owner.teacherId
  LEFT JOIN people AS teacherPeople ON teacherPeople.rowid = teachers.personId
  WHERE ${IN_PERIOD} AND ${IS_DONE} AND ${isChosen('owner.vehicleId', '?3')}
  ORDER BY expenseTypes.orderIndex, owner.expenseTypeId, people.firstName, owner.supplierId, entries.start`;

/**
 * The condition has two bounds in any case, so "no span" is passed as the widest range that a
 * number holds exactly.
 */
const EVER: readonly [number, number] = [0, Number.MAX_SAFE_INTEGER];

async function loadTests(
  db: Database,
  vehicleIds: Ids,
  teacherIds: Ids,
  timeSpan: TimeSpan | null,
  isInternal: 0 | 1,
): Promise<TestReportRow[]> {
  // Awaited first, so that the balances in TESTS are read from the state that this call leaves
  // behind. The expense report reads no balances and does without it.
  await keepBilledEntries(db);
  const period = timeSpan ? secondsOf(timeSpan) : EVER;
  // In the order of the marks ?1 to ?5.
  const values = [...period, chosen(vehicleIds), chosen(teacherIds), isInternal];
  // The cast is not checked: an alias renamed in TESTS would compile and leave its field
  // undefined.
  return (await db.executeQuery(TESTS, values)).rows as unknown as TestReportRow[];
}

/** The rows in groups that follow each other. */
const groups = <R, K>(rows: readonly R[], key: (row: R) => K) => [...Map.groupBy(rows, key).values()];

export const reports = {
  /** Driving tests of chosen vehicles and teachers, over all time when no span is given. */
  loadTestsForReport(
    this: Database,
    vehicleIds: Ids,
    teacherIds: Ids,
    timeSpan: TimeSpan | null,
  ): Promise<TestReportRow[]> {
    return loadTests(this, vehicleIds, teacherIds, timeSpan, 0);
  },

  // Takes the same choices as the report on driving tests, but lists the internal ones, with the
  // professional as tester.
  loadInternalTestsForReport(
    this: Database,
    vehicleIds: Ids,
    teacherIds: Ids,
    timeSpan: TimeSpan | null,
  ): Promise<TestReportRow[]> {
    return loadTests(this, vehicleIds, teacherIds, timeSpan, 1);
  },

  /** The expenses of these vehicles by type and then by supplier; nothing when the period has none. */
  async loadExpensesByExpenseTypeForReport(
    this: Database,
    vehicleIds: Ids | null,
    from: Date,
    to: Date,
  ): Promise<ExpenseReportType[] | null> {
    const { columns, rows } = await this.query(EXPENSES, [toSeconds(from), toSeconds(to), chosen(vehicleIds)]);
    if (!rows.length) return null;
    // The leaf starts at column 3, so `i` = 0 reads `row[3]`, the `expenseId`.
    const toLeaf = (row: readonly Value[]) =>
      Object.fromEntries(columns.slice(3).map((name, i) => [name, row[i + 3]])) as unknown as ExpenseReportLeaf;
    // Grouping goes by name and keeps the order in which names first appear, so types and
    // suppliers stay as the statement sorted them. The line break in the supplier's key separates
    // the two names: "Jo" "Anna" and "JoAnn" "a" would otherwise be one supplier. A group has at
    // least one row, which makes reading its first row possible.
    return groups(rows, ([type]) => type).map((ofType) => ({
      name: String(ofType[0]![0]),
      children: groups(ofType, ([, first, last]) => `${first}\n${last}`).map((ofSupplier) => ({
        firstName: String(ofSupplier[0]![1]),
        lastName: String(ofSupplier[0]![2]),
        children: ofSupplier.map(toLeaf),
      })),
    }));
  },
};
