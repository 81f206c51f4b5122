/*
 * Runs two reports on students who haven't passed yet: those without an event since a moment, and
 * those with a document dated up to its threshold. The first looks at a student's files together,
 * so one passed test on any of them takes the student out. The second looks at each file by itself
 * and can give a student several rows. The SQL is put together from shared fragments, and the
 * status is turned into a condition within it while dates are bound as parameters.
 */
import { toSeconds } from '../../platform/DateUtils';
import type { Database } from '../Database';
import { IS_ACTIVE, IS_DONE, IS_EVENT, NAMES, PASSED } from '../fragments';
import { keepBilledEntries } from '../money/billedEntries';
import { studentBalances } from '../money/studentBalances';
import { broughtBy } from './broughtAlong';
import type { StudentName } from './students';

export interface StudentWithoutEvent extends StudentName {
  studentId: number;
  cellPhone: string;
  balance: number;
  numLesson: number;
  numTest: number;
  /** Whole seconds, 0 when there was none. */
  lastEvent: number;
}

/** In whole seconds. */
export interface ExpiryThresholds {
  eyeDate: number;
  theoryDate: number;
  dmvDate: number;
  physicalDate: number;
  honestyDate: number;
  medicalDate: number;
  teoreticalCourseDate: number;
}

/**
 * The date of the course is called courseDate in these rows, but teoreticalCourseDate among the
 * thresholds.
 */
export interface StudentWithExpiredDates extends StudentName, Omit<ExpiryThresholds, 'teoreticalCourseDate'> {
  studentId: number;
  cellPhone: string;
  courseDate: number;
}

/** The students that a report is about: 0 the active ones, 1 the others, 2 all. */
const ofStatus = (status: number) => ({ 0: IS_ACTIVE, 1: `NOT ${IS_ACTIVE}` })[status] ?? 'true';

/**
 * The CROSS JOINs make SQLite start at the files of the one student and go on to the entries,
 * which suits subqueries that run for each student.
 */
const ENTRIES_OF_STUDENT = `studentFiles
  CROSS JOIN studentEntries ON studentEntries.studentFileId = studentFiles.rowid
  CROSS JOIN entries ON entries.rowid = studentEntries.entryId`;

/**
 * A subquery on what one student has done. With count(*) as the answer it gives 0 and not null
 * when there is nothing, so that it can be added to and NOT turns it into true.
 */
const doneOf = (table: string, answer: string, condition = 'true') => `(
  SELECT ${answer} FROM ${ENTRIES_OF_STUDENT} CROSS JOIN ${table} ON ${table}.studentEntryId = studentEntries.rowid
  WHERE studentFiles.studentId = students.rowid AND ${IS_DONE} AND ${condition})`;

/**
 * Nothing from ?1 on may exist, so lastEvent lies before that moment or is 0. Deleted students
 * have no row among the balances, and the inner join drops them.
 */
const withoutEvent = (status: number) => `
  SELECT ${NAMES}, students.rowid AS studentId, coalesce(cellPhone, '') AS cellPhone, balance,
    ${doneOf('lessons', 'count(*)')} + ${broughtBy('students.rowid', 'lessons')} AS numLesson,
    ${doneOf('tests', 'count(*)', 'isInternal IS NOT 1')} + ${broughtBy('students.rowid', 'tests')} AS numTest,
    coalesce((
      SELECT max(start) FROM ${ENTRIES_OF_STUDENT} WHERE studentId = students.rowid AND ${IS_EVENT}), 0) AS lastEvent
  FROM students JOIN people ON people.rowid = students.personId
  JOIN (${studentBalances('SELECT rowid FROM students WHERE isDeleted IS NOT 1')}) AS balances
    ON balances.studentId = students.rowid
  WHERE ${ofStatus(status)} AND NOT ${doneOf('tests', 'count(*)', PASSED)}
    AND NOT EXISTS (
      SELECT 1 FROM ${ENTRIES_OF_STUDENT}
      WHERE studentId = students.rowid AND start >= ?1 AND ${IS_EVENT})
  ORDER BY firstName, lastName`;

/** Documents dated at or before their thresholds; what has no date yet hasn't expired. */
const hasExpired = (column: string, mark: number) => `coalesce(${column}, 0) BETWEEN 1 AND ?${mark}`;

/**
 * The place of a column in this list is the number of its parameter: eyeDate is compared with ?1
 * and courseDate with ?7. The comparisons stand in brackets because the caller appends a further
 * AND, which would otherwise bind to the last of them alone.
 */
const EXPIRED = `
  SELECT ${NAMES}, students.rowid AS studentId, coalesce(cellPhone, '') AS cellPhone, eyeDate, theoryDate, dmvDate,
    physicalDate, honestyDate, medicalDate, courseDate
  FROM students JOIN people ON people.rowid = students.personId
  JOIN studentFiles ON studentFiles.studentId = students.rowid AND studentFiles.isDeleted IS NOT 1
  WHERE students.isDeleted IS NOT 1 AND NOT EXISTS (
    SELECT 1 FROM studentEntries
    CROSS JOIN entries ON entries.rowid = studentEntries.entryId AND ${IS_DONE}
    CROSS JOIN tests ON tests.studentEntryId = studentEntries.rowid AND ${PASSED}
    WHERE studentEntries.studentFileId = studentFiles.rowid
  ) AND (${['eyeDate', 'theoryDate', 'dmvDate', 'physicalDate', 'honestyDate', 'medicalDate', 'courseDate']
    .map((column, i) => hasExpired(column, i + 1))
    .join(' OR ')})`;

/** Students whom the school should remind: without events, or with documents that expire. */
export const studentReminders = {
  /** Students who still learn and have had nothing, nor have anything booked, since a moment. */
  async loadStudentsWithoutEvent(this: Database, since: Date, status: number): Promise<StudentWithoutEvent[]> {
    // Must be done before the statement, which reads the balances.
    await keepBilledEntries(this);
    const { rows } = await this.executeQuery(withoutEvent(status), [toSeconds(since)]);
    return rows as unknown as StudentWithoutEvent[];
  },

  /** The courses that still go on, or on which a student gave up, with a document that expires. */
  async loadStudentsExpiredDate(
    this: Database,
    status: number,
    order: string,
    thresholds: ExpiryThresholds,
  ): Promise<StudentWithExpiredDates[]> {
    const { eyeDate, theoryDate, dmvDate, physicalDate, honestyDate, medicalDate, teoreticalCourseDate } = thresholds;
    // For status 0 the file of the row must itself be active, so an inactive file isn't listed
    // along with the active one of the same student.
    const condition = status === 0 ? 'studentFiles.active = 1' : ofStatus(status);
    // Only these two fixed texts can get into the ORDER BY; whatever isn't firstName sorts by last
    // name.
    const sorting = order === 'firstName' ? 'firstName, lastName' : 'lastName, firstName';
    // The values follow the order of the columns in EXPIRED, and changing one list means changing
    // the other. A threshold of 0 finds nothing, since no date lies between 1 and 0.
    const { rows } = await this.executeQuery(`${EXPIRED} AND ${condition} ORDER BY ${sorting}`, [
      eyeDate,
      theoryDate,
      dmvDate,
      physicalDate,
      honestyDate,
      medicalDate,
      teoreticalCourseDate,
    ]);
    return rows as unknown as StudentWithExpiredDates[];
  },
};
