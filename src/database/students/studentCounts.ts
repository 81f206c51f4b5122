/*
 * Answers for a list of student ids what each has left or owes and how many lessons and tests each
 * has taken. The ids are bound as one parameter that json_each unfolds, so a single statement
 * serves the whole list. Both methods read what the student brought along or reserved inside the
 * SQL and hand the rows on as they come.
 */
import type { Database } from '../Database';
import { keepBilledEntries } from '../money/billedEntries';
import { reservedCents, studentBalances } from '../money/studentBalances';
import { broughtBy } from './broughtAlong';

export interface StudentCounts {
  studentId: number;
  numOfLessons: number;
  numOfTests: number;
  numOfInternalTests: number;
}

/**
 * The conditions stand in the left joins and not in a WHERE, so a student without files or entries
 * still gets a row. A deleted entry leaves entries.status null, which keeps its lesson or test
 * from joining and being counted.
 */
const COUNTS = `
  SELECT wanted.value AS studentId,
    count(lessons.rowid) + ${broughtBy('wanted.value', 'lessons')} AS numOfLessons,
    count(tests.rowid) FILTER (WHERE isInternal IS NOT 1) + ${broughtBy('wanted.value', 'tests')} AS numOfTests,
    count(tests.rowid) FILTER (WHERE isInternal = 1) + ${broughtBy('wanted.value', 'internalTests')} AS numOfInternalTests
  FROM json_each(?1) AS wanted
  LEFT JOIN studentFiles ON studentFiles.studentId = wanted.value
  LEFT JOIN studentEntries ON studentEntries.studentFileId = studentFiles.rowid
  LEFT JOIN entries ON entries.rowid = studentEntries.entryId AND entries.isDeleted IS NOT 1
  LEFT JOIN lessons ON lessons.studentEntryId = studentEntries.rowid AND entries.status = 2
  LEFT JOIN tests ON tests.studentEntryId = studentEntries.rowid
    AND entries.status IN (SELECT value FROM json_each(?2))
  GROUP BY wanted.value`;

/**
 * Reservations come in cents and the balance in whole units: -100 with 5000 cents reserved gives
 * -150.
 */
const BALANCES = `
  SELECT studentId, round(balance, 2) AS balance,
    round(balance - ${reservedCents('balances.studentId')} / 100, 2) AS balanceWithReservations
  FROM (${studentBalances('SELECT value FROM json_each(?1)')}) AS balances`;

export const studentCounts = {
  /** What each of the students has left or owes, now and once all that is reserved is paid. */
  async loadBalancesOfStudents(
    this: Database,
    studentIds: readonly number[],
  ): Promise<{ studentId: number; balance: number; balanceWithReservations: number }[]> {
    // Has to finish before the balances are read; loadStudentsWithoutEvent keeps the same order.
    await keepBilledEntries(this);
    return (await this.executeQuery(BALANCES, [studentIds])).rows as never;
  },

  /** The lessons that each of the students took and the tests of these statuses, with what the student brought along. */
  async loadCountsOfStudents(
    this: Database,
    studentIds: readonly number[],
    testStatuses: readonly number[],
  ): Promise<StudentCounts[]> {
    return (await this.executeQuery(COUNTS, [studentIds, testStatuses])).rows as unknown as StudentCounts[];
  },
};
