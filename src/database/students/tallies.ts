/*
 * Counts lessons, theories and tests and sums lesson minutes, for a student, for study files, or
 * for a vehicle on one day. The totals of students and files start from SQL fragments in which ?1
 * is the student or the files and ?2 the list of statuses. Lessons and tests there include what
 * was brought along; the totals of a vehicle's day cover entries alone.
 */
import { roundToCents } from '../../core/money';
import { Entry } from '../../model/Entry';
import type { Database } from '../Database';
import { entriesWith, IS_DONE } from '../fragments';
import { dayOf } from '../periods';
import { broughtBy, broughtInFile } from './broughtAlong';

const { STATUS_COMPLETE, STATUS_CANCELLED_CHARGED } = Entry;

/**
 * With false a lesson that was cancelled but charged is left out; with true it counts like a
 * completed one.
 */
const counted = (includeCancelledCharged: boolean) =>
  includeCancelledCharged ? [STATUS_COMPLETE, STATUS_CANCELLED_CHARGED] : [STATUS_COMPLETE];

/**
 * SQLite keeps the written order of tables in a CROSS JOIN, so the search starts at the student's
 * files and works outwards. `IS NOT 1` also accepts NULL, which `!= 1` would not. The table's name
 * becomes part of the statement, so it must be a constant.
 */
const itemsOf = (table: string) => `
  FROM studentFiles
  CROSS JOIN studentEntries ON studentEntries.studentFileId = studentFiles.rowid
  CROSS JOIN entries ON entries.rowid = studentEntries.entryId AND entries.isDeleted IS NOT 1
  CROSS JOIN ${table} ON ${table}.studentEntryId = studentEntries.rowid
  WHERE studentFiles.studentId = ?1 AND entries.status IN (SELECT value FROM json_each(?2))`;

/**
 * The sum over no files is NULL, and NULL plus the minutes of the entries would be NULL too; hence
 * the coalesce.
 */
const BROUGHT_MINUTES =
  'coalesce((SELECT sum(lessonBalance) FROM studentFiles WHERE studentId = ?1 AND isDeleted IS NOT 1), 0)';

/** Counts a student's items of these statuses, on top of what the student brought along. */
const countItems = (broughtAlong: string, table: string, condition = 'true') =>
  function (this: Database, statuses: readonly number[] = [STATUS_COMPLETE], studentId: number): Promise<number> {
    // A plain `function` is needed for `this` to be the database. Passing undefined as the
    // statuses counts completed items, and the default condition 'true' filters nothing.
    return this.number(`SELECT count(*) + ${broughtAlong} ${itemsOf(table)} AND ${condition}`, [studentId, statuses]);
  };

/**
 * Counting in a subquery gives a file without lessons its row too, with the opening balance alone.
 * A deleted or unknown file gets no row.
 */
const LESSONS_OF_FILES = `
  SELECT rowid, ${broughtInFile('lessons')} + (
    SELECT count(*) FROM studentEntries
    CROSS JOIN entries ON entries.rowid = studentEntries.entryId AND entries.isDeleted IS NOT 1
    CROSS JOIN lessons ON lessons.studentEntryId = studentEntries.rowid
    WHERE studentFileId = studentFiles.rowid AND entries.status IN (SELECT value FROM json_each(?2)))
  FROM studentFiles WHERE rowid IN (SELECT value FROM json_each(?1)) AND isDeleted IS NOT 1`;

/**
 * The unary plus keeps SQLite from using an index on `vehicleId`, which leaves the range of start
 * times to lead the search. The upper bound is exclusive: an entry that starts exactly at ?2 isn't
 * counted.
 */
const TESTS_OF_DAY = `
  SELECT count(*) FROM ${entriesWith('tests')}
  WHERE entries.start >= ?1 AND entries.start < ?2 AND ${IS_DONE} AND +vehicleId = ?3`;

export const tallies = {
  /** The student's lessons of these statuses with those of the opening balance, which may be a fraction. */
  loadStudentLessonCount: countItems(broughtBy('?1', 'lessons'), 'lessons'),
  loadStudentTheoryCount: countItems('0', 'theories'),
  loadStudentTestCount: countItems(broughtBy('?1', 'tests'), 'tests', 'isInternal IS NOT 1'),
  loadStudentInternalTestCount: countItems(broughtBy('?1', 'internalTests'), 'tests', 'isInternal = 1'),

  /** The lessons of these statuses by the id of their study file, with those of the opening balance. */
  async loadLessonCountsOfFiles(
    this: Database,
    studentFileIds: readonly number[],
    statuses: readonly number[],
  ): Promise<Map<number, number>> {
    // Each row is an array of file id and count, which is just the pair that `Map` takes.
    const { rows } = await this.query(LESSONS_OF_FILES, [studentFileIds, statuses]);
    return new Map(rows as [number, number][]);
  },

  async loadNumberOfLessonsForStudentFile(
    this: Database,
    studentFileId: number,
    includeCancelledCharged: boolean,
  ): Promise<number> {
    const counts = await this.loadLessonCountsOfFiles([studentFileId], counted(includeCancelledCharged));
    return counts.get(studentFileId) ?? 0;
  },

  async loadNumberOfLessonMinutesForStudent(
    this: Database,
    studentId: number,
    includeCancelledCharged: boolean,
  ): Promise<number> {
    // Dividing by 60.0 keeps fractions: 2430 seconds give 40.5 minutes, where dividing by 60 would
    // give 40 for whole seconds. The coalesce keeps the brought minutes when there are no lessons.
    const minutes = await this.number(
      `SELECT coalesce(sum(finish - start), 0) / 60.0 + ${BROUGHT_MINUTES} ${itemsOf('lessons')}`,
      [studentId, counted(includeCancelledCharged)],
    );
    return roundToCents(minutes);
  },

  getNumberOfLessonMinutesInDayForVehicle(this: Database, vehicleId: number, day: Date): Promise<number> {
    return this.number(
      `SELECT sum(finish - start) / 60.0 FROM ${entriesWith('lessons')}
       WHERE entries.start >= ?1 AND entries.start < ?2 AND ${IS_DONE} AND +vehicleId = ?3`,
      [...dayOf(day), vehicleId],
    );
  },

  getNumberOfInternalTestsInDayForVehicle(this: Database, vehicleId: number, day: Date): Promise<number> {
    return this.number(`${TESTS_OF_DAY} AND isInternal = 1`, [...dayOf(day), vehicleId]);
  },

  getNumberOfExternalTestsInDayForVehicle(this: Database, vehicleId: number, day: Date): Promise<number> {
    // `IS NOT 1` puts a test whose `isInternal` is NULL among the external ones, so each test of
    // the day falls into exactly one of the two counts.
    return this.number(`${TESTS_OF_DAY} AND isInternal IS NOT 1`, [...dayOf(day), vehicleId]);
  },
};
