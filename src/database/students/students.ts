/*
 * Looks up a person or student by id and makes two small updates. Each function takes the database
 * as `this`, so it has to be called as a method of a `Database`. The name and email lookups share
 * two FROM clauses, one that starts from a student's id and one that starts from a study file's
 * id; both end at the person's row, where a missing row becomes null.
 */
import type { LoadConfig } from '../../data/loadConfig';
import type { Student } from '../../model/Student';
import type { Database } from '../Database';
import { IS_ACTIVE, NAMES } from '../fragments';

export interface StudentName {
  firstName: string;
  lastName: string;
  nickName: string;
}

const OF_STUDENT = 'FROM students JOIN people ON people.rowid = students.personId WHERE students.rowid = ?';
const OF_FILE = `FROM studentFiles JOIN students ON students.rowid = studentFiles.studentId
  JOIN people ON people.rowid = students.personId WHERE studentFiles.rowid = ?`;

/** Each of their rows has a person of its own. */
const ROLES = [
  'students',
  'teachers',
  'sponsors',
  'testers',
  'professionals',
  'clients',
  'supplier',
  'otherStudents',
] as const;

/**
 * The cast checks nothing, so `T` must match the columns that the statement selects.
 */
async function first<T>(db: Database, sql: string, id: number): Promise<T | null> {
  return ((await db.executeQuery(sql, [id])).rows[0] as T | undefined) ?? null;
}

export const students = {
  /** The id of the person with this identity number; 0 when nobody has it, or only who was deleted. */
  doesPersonExist(this: Database, idNum: number): Promise<number> {
    // One deleted role is enough to drop a person: who is a deleted student and a current teacher
    // matches one EXISTS, and the NOT leaves that person out.
    const wasDeleted = (role: string) =>
      `EXISTS (SELECT 1 FROM ${role} WHERE personId = people.rowid AND isDeleted = 1)`;
    // Without `idNum != 0`, asking for 0 would find somebody whose number was stored as 0.
    return this.number(
      `SELECT rowid FROM people WHERE idNum = ? AND idNum != 0 AND NOT (${ROLES.map(wasDeleted).join(' OR ')}) LIMIT 1`,
      [idNum],
    );
  },

  getStudentNameById(this: Database, studentId: number): Promise<StudentName | null> {
    return first(this, `SELECT ${NAMES} ${OF_STUDENT}`, studentId);
  },

  getStudentNameByStudentFileId(this: Database, studentFileId: number): Promise<StudentName | null> {
    return first(this, `SELECT ${NAMES} ${OF_FILE}`, studentFileId);
  },

  async getStudentEmailByStudentId(this: Database, studentId: number): Promise<string | null> {
    // A missing student and a student whose email is NULL both end as null here.
    return (await this.values<string | null>(`SELECT email ${OF_STUDENT}`, [studentId]))[0] ?? null;
  },

  async loadStudentEmailByStudentFileId(this: Database, studentFileId: number): Promise<string | null> {
    return (await this.values<string | null>(`SELECT email ${OF_FILE}`, [studentFileId]))[0] ?? null;
  },

  /** The student, but only while active. */
  async loadActiveStudentById(
    this: Database,
    studentId: number,
    config?: LoadConfig<typeof Student>,
  ): Promise<Student | undefined> {
    // The count is 0 or 1, since a rowid is unique. The record itself is loaded by a second query,
    // once the first has found the student active.
    const isActive = await this.number(`SELECT count(*) FROM students WHERE rowid = ? AND ${IS_ACTIVE}`, [studentId]);
    return isActive ? this.loadStudentByIdAndConfig(studentId, config) : undefined;
  },

  async transferStudents(this: Database, studentFileIds: readonly number[], vehicleId: number): Promise<void> {
    // The ids are bound as one parameter and spread into rows by `json_each`, so the statement is
    // the same for any number of files. An empty list updates nothing.
    await this.query('UPDATE studentFiles SET defaultVehicleId = ? WHERE rowid IN (SELECT value FROM json_each(?))', [
      vehicleId,
      studentFileIds,
    ]);
  },

  async updateCreationDate(this: Database, studentId: number, creationDate: number): Promise<void> {
    await this.query('UPDATE students SET creationDate = ? WHERE rowid = ?', [creationDate, studentId]);
  },
};
