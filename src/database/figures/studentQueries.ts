/*
 * Finds active students who had no event after a moment or no lesson in a range, and counts
 * lessons per student over four weeks. The SQL is put together once, when the module loads, from
 * fragments that refer to tables of the query around them; the methods just bind values and run it
 * on the Database they are called on. Rows are cast and not checked, so the column aliases must
 * stay equal to the field names of the interfaces.
 */
import { addDays, getSundayOfWeek, toSeconds } from '../../platform/DateUtils';
import type { Database } from '../Database';
import { chosen, entriesWith, IS_ACTIVE, IS_DONE, IS_EVENT, isChosen } from '../fragments';
import { broughtBy } from '../students/broughtAlong';

/**
 * The counts add what the student brought along to what is done here, so numLesson can be a
 * fraction.
 */
export interface StudentWithCounts {
  studentId: number;
  firstName: string;
  lastName: string;
  cellPhone: string;
  numLesson: number;
  numInternalTest: number;
  numTest: number;
  /** Whole seconds; 0 when there was none. */
  lastEvent: number;
}

/** A week in whole seconds, both ends included. */
export interface Week {
  start: number;
  end: number;
}

/**
 * `count` is the sum of the four weeks, as each counted row belongs to exactly one of them.
 */
export interface LessonsByWeeks {
  firstName: string;
  lastName: string;
  week1: number;
  week2: number;
  week3: number;
  week4: number;
  count: number;
}

export type Weeks = Readonly<Record<0 | 1 | 2 | 3, Week>>;

/** The week of a day and the three before it (-1) or after it (1), each from Sunday to the end of Saturday. */
export function fourWeeks(direction: -1 | 1, day = new Date()): Weeks {
  const sunday = getSundayOfWeek(day);
  // For Wednesday 4 February 2026 and direction -1, index 0 starts on Sunday 1 February, and index
  // 1 runs from 25 January to the last second of 31 January.
  const week = (index: number): Week => ({
    start: toSeconds(addDays(sunday, index * 7 * direction)),
    end: toSeconds(addDays(sunday, index * 7 * direction + 7)) - 1,
  });
  return { 0: week(0), 1: week(1), 2: week(2), 3: week(3) };
}

/**
 * Needs `students` in the query around it. It takes in all files of the student, not just the
 * active one.
 */
const OF_STUDENT = 'studentFileId IN (SELECT rowid FROM studentFiles WHERE studentId = students.rowid)';

/**
 * `condition` goes on from the ON clause, so it must begin with AND. SQLite keeps the table order
 * of a CROSS JOIN, so the search starts from the student's own entries.
 */
const done = (table: 'lessons' | 'tests', condition = '') => `(
  SELECT count(*) FROM studentEntries
  CROSS JOIN entries ON entries.rowid = studentEntries.entryId AND ${IS_DONE}
  CROSS JOIN ${table} ON ${table}.studentEntryId = studentEntries.rowid ${condition}
  WHERE ${OF_STUDENT})`;

const EVENTS = `studentEntries CROSS JOIN entries ON entries.rowid = studentEntries.entryId AND ${IS_EVENT}`;

/** Students at the school now, with what they did so far. */
const students = (condition: string) => `
  SELECT students.rowid AS studentId, coalesce(firstName, '') AS firstName, coalesce(lastName, '') AS lastName,
    coalesce(cellPhone, '') AS cellPhone, ${done('lessons')} + ${broughtBy('students.rowid', 'lessons')} AS numLesson,
    ${done('tests', 'AND isInternal = 1')} + ${broughtBy('students.rowid', 'internalTests')} AS numInternalTest,
    ${done('tests', 'AND isInternal = 0')} + ${broughtBy('students.rowid', 'tests')} AS numTest,
    coalesce((SELECT max(entries.start) FROM ${EVENTS} WHERE ${OF_STUDENT}), 0) AS lastEvent
  FROM students JOIN people ON people.rowid = students.personId
  WHERE students.isDeleted IS NOT 1
    AND ${IS_ACTIVE}
    AND NOT EXISTS (${condition})
  ORDER BY firstName, lastName`;

/**
 * Stands inside NOT EXISTS, so students with no event at all are found too.
 */
const WITHOUT_EVENT = students(`SELECT 1 FROM ${EVENTS} WHERE ${OF_STUDENT} AND entries.start > ?1`);
/**
 * The join to lessons means that a test in the range does not keep a student off this list.
 */
const WITHOUT_LESSON = students(`
  SELECT 1 FROM ${EVENTS} CROSS JOIN lessons ON lessons.studentEntryId = studentEntries.rowid
  WHERE ${OF_STUDENT} AND entries.start BETWEEN ?1 AND ?2`);

/**
 * json_each numbers the array from 0, so week1 counts the rows with key 0 and week4 those with key
 * 3.
 */
const WEEKS = [1, 2, 3, 4].map((week) => `count(*) FILTER (WHERE week.key = ${week - 1}) AS week${week}`);

export const studentQueries = {
  /** The active students with nothing after a moment. */
  async loadStudentsWithoutEventQuery(this: Database, since: number): Promise<StudentWithCounts[]> {
    return (await this.executeQuery(WITHOUT_EVENT, [since])).rows as unknown as StudentWithCounts[];
  },

  async loadStudentsWithoutLessonQuery(this: Database, from: number, to: number): Promise<StudentWithCounts[]> {
    return (await this.executeQuery(WITHOUT_LESSON, [from, to])).rows as unknown as StudentWithCounts[];
  },

  /** The students who have lessons in any of four weeks. */
  async lessonsPerStudentByWeeks(
    this: Database,
    weeks: Weeks,
    teacherIds: readonly number[] | null,
    vehicleIds: readonly number[] | null,
  ): Promise<LessonsByWeeks[]> {
    // Each lesson is paired with the week that its start falls in; who has none in the four weeks
    // gets no row. The teacher and vehicle compared are those of the lesson, not the defaults of
    // the file.
    const { rows } = await this.executeQuery(
      `SELECT coalesce(firstName, '') AS firstName, coalesce(lastName, '') AS lastName, ${WEEKS}, count(*) AS count
       FROM json_each(?1) AS week CROSS JOIN ${entriesWith('lessons')}
       JOIN studentFiles ON studentFiles.rowid = studentEntries.studentFileId
       JOIN students ON students.rowid = studentFiles.studentId
       JOIN people ON people.rowid = students.personId
       WHERE entries.start BETWEEN week.value ->> 'start' AND week.value ->> 'end'
         AND ${IS_EVENT}
         AND ${isChosen('studentEntries.teacherId', '?2')} AND ${isChosen('studentEntries.vehicleId', '?3')}
       GROUP BY students.rowid ORDER BY firstName, lastName`,
      [JSON.stringify([weeks[0], weeks[1], weeks[2], weeks[3]]), chosen(teacherIds), chosen(vehicleIds)],
    );
    return rows as unknown as LessonsByWeeks[];
  },
};
