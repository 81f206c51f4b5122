import type { LoadConfig } from '../../data/loadConfig';
import type { ModelClass } from '../../data/Model';
import { Charge } from '../../model/Charge';
import { Lecture } from '../../model/Lecture';
import { Lesson } from '../../model/Lesson';
import { Meeting } from '../../model/Meeting';
import type { Signed } from '../../model/signature';
import { Test } from '../../model/Test';
import { TestOtherStudents } from '../../model/TestOtherStudents';
import { Theory } from '../../model/Theory';
import { fromSeconds, toSeconds } from '../../platform/DateUtils';
import type { RecordStore } from '../../platform/RecordStore';
import type { Database } from '../Database';
import { among } from '../loads';

/** What the calendar wants to see while it looks for a time for one student. */
export interface WeeklySchedulingRequest<C> {
  studentId: number;
  teacherId: number;
  vehicleId: number;
  start: Date;
  finish: Date;
  loadConfig: LoadConfig<C>;
}

const BOOKED = 'entries.status IN (1, 2) AND entries.isDeleted IS NOT 1';
const IN_WEEK = `entries.start BETWEEN ?1 AND ?2 AND ${BOOKED}`;

/** Items of a student kind that take the teacher, the student or the vehicle; each is NULL where there is none. */
const ofStudents = (table: string) => `
  SELECT item.rowid FROM entries
  CROSS JOIN studentEntries ON studentEntries.entryId = entries.rowid
  CROSS JOIN ${table} AS item ON item.studentEntryId = studentEntries.rowid
  WHERE ${IN_WEEK} AND (
    teacherId = ?3 OR studentFileId IN (SELECT rowid FROM studentFiles WHERE studentId = ?4) OR vehicleId = ?5)`;

/** Items of another kind; they take the teacher, if anybody. */
const others = (table: string) => `
  SELECT item.rowid FROM entries CROSS JOIN ${table} AS item ON item.entryId = entries.rowid WHERE ${IN_WEEK}`;

/** `wanted` is how many of the values the statement asks for: the period, the teacher, the student, the vehicle. */
function loadWeek<C extends ModelClass>(modelClass: C, select: string, wanted: 2 | 3 | 5) {
  return async function (this: Database, request: WeeklySchedulingRequest<C>): Promise<RecordStore<InstanceType<C>>> {
    const { studentId, teacherId, vehicleId, start, finish, loadConfig } = request;
    const taken = [teacherId, studentId, vehicleId].map((id) => id || null);
    const values = [toSeconds(start), toSeconds(finish), ...taken].slice(0, wanted);
    return this.loadRecordsByConfig(modelClass, among(loadConfig, await this.values(select, values)));
  };
}

function loadOfStudent<C extends ModelClass>(modelClass: C) {
  const { table } = modelClass;
  return async function (
    this: Database,
    studentId: number,
    config: LoadConfig<C> = {},
  ): Promise<RecordStore<InstanceType<C>>> {
    const ids = await this.values(
      `SELECT item.rowid FROM studentFiles
       CROSS JOIN studentEntries ON studentEntries.studentFileId = studentFiles.rowid
       CROSS JOIN ${table} AS item ON item.studentEntryId = studentEntries.rowid
       WHERE studentFiles.studentId = ?`,
      [studentId],
    );
    return this.loadRecordsByConfig(modelClass, among(config, ids));
  };
}

/** No lesson lasts longer, which keeps the search for what overlaps within a day. */
const LONGEST = 86_400;

/** Lessons that share more than their edge with a period, without the one that is being edited. */
const OVERLAPPING = `
  SELECT count(*) FROM entries
  CROSS JOIN studentEntries ON studentEntries.entryId = entries.rowid
  CROSS JOIN lessons ON lessons.studentEntryId = studentEntries.rowid
  WHERE entries.start > ?3 - ${LONGEST} AND entries.start < ?4 AND +entries.finish > ?3 AND ${BOOKED}
    AND studentEntries.rowid IS NOT ?1 AND +vehicleId = ?2`;

export const entries = {
  loadLessonsForWeeklySchedulingView: loadWeek(Lesson, ofStudents('lessons'), 5),
  loadTestsForWeeklySchedulingView: loadWeek(Test, ofStudents('tests'), 5),
  loadTheoriesForWeeklySchedulingView: loadWeek(Theory, ofStudents('theories'), 5),
  loadMeetingsForWeeklySchedulingView: loadWeek(Meeting, `${others('meetings')} AND teacherId = ?3`, 3),
  loadLecturesForWeeklySchedulingView: loadWeek(Lecture, `${others('lectures')} AND teacherId = ?3`, 3),
  loadTestsOtherStudentsForWeeklySchedulingView: loadWeek(TestOtherStudents, others('testsOtherStudents'), 2),

  loadLessonsByStudentId: loadOfStudent(Lesson),
  loadTestsByStudentId: loadOfStudent(Test),
  loadTheoriesByStudentId: loadOfStudent(Theory),
  loadChargesByStudentId: loadOfStudent(Charge),

  /** How many other lessons of the vehicle overlap a period, in seconds. A new lesson has no student entry yet. */
  testLessonTimeForCalendarWithSameVehicle(
    this: Database,
    studentEntryId: number | null,
    vehicleId: number,
    start: number,
    finish: number,
  ): Promise<number> {
    return this.number(OVERLAPPING, [studentEntryId, vehicleId || null, start, finish]);
  },

  /** The same, of those that the same teacher gives. */
  testLessonTimeForCalendar(
    this: Database,
    studentEntryId: number | null,
    vehicleId: number,
    teacherId: number,
    start: number,
    finish: number,
  ): Promise<number> {
    return this.number(`${OVERLAPPING} AND teacherId = ?5`, [
      studentEntryId,
      vehicleId || null,
      start,
      finish,
      teacherId || null,
    ]);
  },

  /** When the file has another lesson that day, in seconds; 0 when it has none. */
  loadTimeOfLessonForStudentInDay(
    this: Database,
    studentEntryId: number | null,
    studentFileId: number,
    dayStart: number,
    dayEnd: number,
  ): Promise<number> {
    return this.number(
      `SELECT min(entries.start) FROM studentEntries
       CROSS JOIN entries ON entries.rowid = studentEntries.entryId
       CROSS JOIN lessons ON lessons.studentEntryId = studentEntries.rowid
       WHERE studentFileId = ?2 AND studentEntries.rowid IS NOT ?1 AND entries.start BETWEEN ?3 AND ?4 AND ${BOOKED}`,
      [studentEntryId, studentFileId, dayStart, dayEnd],
    );
  },

  async changeStudentEntryTeacher(this: Database, studentEntryId: number, teacherId: number): Promise<void> {
    await this.query('UPDATE studentEntries SET teacherId = ? WHERE rowid = ?', [teacherId, studentEntryId]);
  },

  async changeStudentEntryVehicle(this: Database, studentEntryId: number, vehicleId: number): Promise<void> {
    await this.query('UPDATE studentEntries SET vehicleId = ? WHERE rowid = ?', [vehicleId, studentEntryId]);
  },

  /** The signature alone: the rest may have changed since the item was loaded. */
  async saveHealthSignature(this: Database, record: Signed, signature: string): Promise<void> {
    await this.query(`UPDATE ${record.modelClass.table} SET coronaSignature = ? WHERE rowid = ?`, [
      signature,
      record.id,
    ]);
    record.learn({ coronaSignature: signature });
  },

  /** True when the student has none: the screens have always read it so. */
  async doesStudentHaveEntries(this: Database, studentId: number): Promise<boolean> {
    const found = await this.number(
      `SELECT EXISTS (
         SELECT 1 FROM studentFiles
         CROSS JOIN studentEntries ON studentEntries.studentFileId = studentFiles.rowid
         CROSS JOIN entries ON entries.rowid = studentEntries.entryId AND entries.isDeleted IS NOT 1
         WHERE studentFiles.studentId = ?)`,
      [studentId],
    );
    return found === 0;
  },

  async getDateForEntry(this: Database, entryId: number): Promise<Date | undefined> {
    const [start] = await this.values('SELECT start FROM entries WHERE rowid = ?', [entryId]);
    return start === undefined ? undefined : fromSeconds(start);
  },

  async isLessonType(this: Database, studentEntryId: number): Promise<boolean> {
    return (await this.number('SELECT count(*) FROM lessons WHERE studentEntryId = ?', [studentEntryId])) > 0;
  },
};
