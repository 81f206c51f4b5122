import { toSeconds } from '../../platform/DateUtils';
import type { Database } from '../Database';
import { chosen, IS_DONE, isChosen, PASSED } from '../fragments';

const testsOfFile = (condition: string) => `
  FROM studentEntries
  CROSS JOIN entries ON entries.rowid = studentEntries.entryId
  CROSS JOIN tests ON tests.studentEntryId = studentEntries.rowid
  WHERE studentEntries.studentFileId = ? AND ${condition}`;

type Ids = readonly number[] | 0 | null;

/** The students with a file of these teachers and vehicles: whether one of the files is active, and one was passed. */
const STUDENTS = `
  SELECT max(active = 1) AS isActive, max(studentFiles.rowid IN (
    SELECT studentFileId FROM tests
    CROSS JOIN studentEntries ON studentEntries.rowid = tests.studentEntryId
    CROSS JOIN entries ON entries.rowid = studentEntries.entryId
    WHERE tests.passed = 1 AND isInternal = 0 AND ${IS_DONE})) AS hasPassed
  FROM studentFiles JOIN students ON students.rowid = studentFiles.studentId AND students.isDeleted IS NOT 1
  WHERE studentFiles.isDeleted IS NOT 1
    AND ${isChosen('defaultTeacherId', '?1')} AND ${isChosen('defaultVehicleId', '?2')}
  GROUP BY studentId`;

const countStudents = (condition: string) =>
  function (this: Database, teacherIds: Ids, vehicleIds: Ids): Promise<number> {
    return this.number(`SELECT count(*) FROM (${STUDENTS}) WHERE ${condition}`, [
      chosen(teacherIds),
      chosen(vehicleIds),
    ]);
  };

export interface TestWithoutStudent {
  testId: number;
  /** Whole seconds. */
  start: number;
}

export const tests = {
  loadPassedTestSuccesfulyStudentsCount: countStudents('hasPassed'),
  loadActiveAndWithoutPassedTestSuccesfulyStudentsCount: countStudents('isActive AND NOT hasPassed'),
  loadInActiveStudentsAndActiceWithPassedTestSuccesfulyStudentsCount: countStudents('NOT isActive OR hasPassed'),

  /** Whether the file's driving test was passed; internal ones don't count. */
  async isStudentPassedTest(this: Database, studentFileId: number): Promise<boolean> {
    return (await this.number(`SELECT count(*) ${testsOfFile(`${IS_DONE} AND ${PASSED}`)}`, [studentFileId])) > 0;
  },

  /** The last one that was held; 0 when the file had none. */
  loadLastInternalTestIdByStudentFileId(this: Database, studentFileId: number): Promise<number> {
    return this.number(
      `SELECT tests.rowid ${testsOfFile(`isInternal = 1 AND ${IS_DONE}`)} ORDER BY start DESC LIMIT 1`,
      [studentFileId],
    );
  },

  /** In seconds. */
  getStartDateTimeForTest(this: Database, testId: number): Promise<number> {
    return this.number(
      `SELECT start FROM tests
       JOIN studentEntries ON studentEntries.rowid = tests.studentEntryId
       JOIN entries ON entries.rowid = studentEntries.entryId WHERE tests.rowid = ?`,
      [testId],
    );
  },

  /** How many tests refer to the tester. */
  doesExistsTesterId(this: Database, testerId: number): Promise<number> {
    return this.number('SELECT count(*) FROM tests WHERE testerId = ?', [testerId]);
  },

  async transferTests(this: Database, from: number, to: number): Promise<void> {
    await this.query('UPDATE tests SET testerId = ? WHERE testerId = ?', [to, from]);
  },

  /** Gives a test that the licensing office allotted to a student. */
  async assignTestToStudentFile(this: Database, testId: number, studentFileId: number): Promise<void> {
    await this.query(
      'UPDATE studentEntries SET studentFileId = ? WHERE rowid = (SELECT studentEntryId FROM tests WHERE rowid = ?)',
      [studentFileId, testId],
    );
  },

  /** Driving tests from a time on that wait for a student. */
  async loadTestsWithoutStudents(this: Database, since: Date): Promise<TestWithoutStudent[]> {
    const { rows } = await this.executeQuery(
      `SELECT tests.rowid AS testId, start FROM entries
       CROSS JOIN studentEntries ON studentEntries.entryId = entries.rowid AND coalesce(studentFileId, 0) = 0
       CROSS JOIN tests ON tests.studentEntryId = studentEntries.rowid AND isInternal = 0
       WHERE start >= ? AND status = 1 AND isDeleted IS NOT 1 ORDER BY start`,
      [toSeconds(since)],
    );
    return rows as unknown as TestWithoutStudent[];
  },
};
