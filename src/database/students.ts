/*
 * Answers questions about students: their names and emails, whether a student, a course or a
 * vehicle may be deleted, which bookings are overdue, who has had no event and whose documents
 * have expired. The SQL is assembled once from shared fragments, several of which refer to a table
 * of the query around them, and the methods add the bindings and the type of the rows. Null names
 * are turned into empty texts in the queries, so callers needn't check for them.
 */
import { toSeconds } from '../core/DateUtils';
import type { LoadConfig } from '../data/loadConfig';
import type { Student } from '../model/Student';
import type { Database } from './Database';
import { IS_DONE, PASSED } from './documents';
import { studentBalances } from './studentBalances';

export interface StudentName {
  firstName: string;
  lastName: string;
  nickName: string;
}

export interface ReservedEntry {
  /** The id of the lesson, test, theory lesson or meeting. */
  rowid: number;
  /** Whole seconds. */
  date: number;
  /**
   * For a meeting this holds the comment of its entry, and lastName is empty.
   */
  firstName: string;
  lastName: string;
  entryType: 'שיעור' | 'טסט' | 'תאוריה' | 'מבחן פנימי' | 'פגישה';
}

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
  /**
   * Compared with the column courseDate, which goes by another name here.
   */
  teoreticalCourseDate: number;
}

/**
 * A row carries all seven dates, not just the expired ones. There is one for each matching course,
 * so a student with two courses can come twice.
 */
export interface StudentWithExpiredDates extends StudentName {
  studentId: number;
  cellPhone: string;
  eyeDate: number;
  theoryDate: number;
  dmvDate: number;
  physicalDate: number;
  honestyDate: number;
  medicalDate: number;
  courseDate: number;
}

/**
 * Needs `students` in the query around it. One active course that isn't deleted is enough; whether
 * the student is deleted isn't looked at here.
 */
const IS_ACTIVE = `EXISTS (
  SELECT 1 FROM studentFiles WHERE studentId = students.rowid AND active = 1 AND isDeleted IS NOT 1)`;

/** The students that a report is about: 0 the active ones, 1 the others, 2 all. */
const ofStatus = (status: number) => ({ 0: IS_ACTIVE, 1: `NOT ${IS_ACTIVE}` })[status] ?? 'true';

/**
 * Begins the SELECT, so users go on either with a comma and more columns or with FROM.
 */
const NAME = `SELECT coalesce(firstName, '') AS firstName, coalesce(lastName, '') AS lastName,
  coalesce(nickName, '') AS nickName`;
const OF_STUDENT = 'FROM students JOIN people ON people.rowid = students.personId WHERE students.rowid = ?';
const OF_FILE = `FROM studentFiles JOIN students ON students.rowid = studentFiles.studentId
  JOIN people ON people.rowid = students.personId WHERE studentFiles.rowid = ?`;

/**
 * CROSS JOIN keeps SQLite to this order: from the courses, narrowed by the student in the WHERE
 * that follows, to their entries. Otherwise it might start from all entries.
 */
const ENTRIES_OF_STUDENT = `studentFiles
  CROSS JOIN studentEntries ON studentEntries.studentFileId = studentFiles.rowid
  CROSS JOIN entries ON entries.rowid = studentEntries.entryId`;

/**
 * The three conditions joined by AND give 1 or 0. ?1 stands in each of them, so the id is bound
 * once. Deleted entries don't stand in the way, but one entry, receipt or invoice that isn't
 * deleted makes it 0.
 */
const CAN_DELETE_STUDENT = `SELECT
  NOT EXISTS (SELECT 1 FROM ${ENTRIES_OF_STUDENT} WHERE studentId = ?1 AND entries.isDeleted IS NOT 1)
  AND NOT EXISTS (
    SELECT 1 FROM studentReceipts JOIN receipts ON receipts.rowid = receiptId
    JOIN entries ON entries.rowid = receipts.entryId WHERE studentId = ?1 AND entries.isDeleted IS NOT 1)
  AND NOT EXISTS (
    SELECT 1 FROM studentInvoices JOIN invoices ON invoices.rowid = invoiceId
    JOIN entries ON entries.rowid = invoices.entryId WHERE studentId = ?1 AND entries.isDeleted IS NOT 1)`;

/**
 * An agreement counts once for each time it was billed, and not at all while it wasn't: three
 * entries and one agreement billed twice make 5.
 */
const REFERENCES_TO_FILE = `SELECT
  (SELECT count(*) FROM studentEntries JOIN entries ON entries.rowid = studentEntries.entryId
   WHERE studentFileId = ?1 AND entries.isDeleted IS NOT 1)
  + (SELECT count(*) FROM studentFileAgreements
     JOIN invoiceStudentFileAgreements AS billed ON billed.studentFileAgreementId = studentFileAgreements.rowid
     WHERE studentFileId = ?1 AND billed.isDeleted IS NOT 1)`;

/**
 * For tables that have both a vehicleId and an entryId; the entry tells whether the record is
 * deleted.
 */
const withEntry = (table: string) => `(
  SELECT count(*) FROM ${table} AS item JOIN entries ON entries.rowid = item.entryId
  WHERE item.vehicleId = ?1 AND entries.isDeleted IS NOT 1)`;
/**
 * A sum of counts, none of which can be negative, so 0 means that each of them is 0.
 */
const REFERENCES_TO_VEHICLE = `SELECT ${[
  withEntry('studentEntries'),
  withEntry('incomes'),
  withEntry('expenses'),
  '(SELECT count(*) FROM studentFiles WHERE defaultVehicleId = ?1 AND isDeleted IS NOT 1)',
  '(SELECT count(*) FROM vehicleMileageEntries WHERE vehicleId = ?1 AND isDeleted IS NOT 1)',
  '(SELECT count(*) FROM studentReceipts WHERE vehicleId = ?1)',
  '(SELECT count(*) FROM studentInvoices WHERE vehicleId = ?1)',
].join(' + ')}`;

/**
 * One part of RESERVED, whose list `open` it reads. The left joins keep an item even when its
 * course, student or person can't be found; its names are then empty.
 */
const reserved = (table: string, entryType: string, condition = 'true') => `
  SELECT ${table}.rowid, open.start AS date, coalesce(firstName, '') AS firstName, coalesce(lastName, '') AS lastName,
    '${entryType}' AS entryType
  FROM open
  CROSS JOIN studentEntries ON studentEntries.entryId = open.id
  CROSS JOIN ${table} ON ${table}.studentEntryId = studentEntries.rowid AND ${condition}
  LEFT JOIN studentFiles ON studentFiles.rowid = studentEntries.studentFileId
  LEFT JOIN students ON students.rowid = studentFiles.studentId
  LEFT JOIN people ON people.rowid = students.personId`;

/**
 * MATERIALIZED has the open entries gathered once for the five parts that read them. The plus
 * before start keeps SQLite from using an index on that column. Tests are split by isInternal,
 * where IS NOT 1 also takes null, so each test appears in one part. The parts are matched by
 * position and take their column names from the first, so a new column must go into both
 * `reserved` and the meetings.
 */
const RESERVED = `
  WITH open AS MATERIALIZED (
    SELECT rowid AS id, start, comment FROM entries WHERE +start <= ?1 AND status = 1 AND isDeleted IS NOT 1
  )
  ${reserved('lessons', 'שיעור')}
  UNION ALL ${reserved('tests', 'טסט', 'isInternal IS NOT 1')}
  UNION ALL ${reserved('theories', 'תאוריה')}
  UNION ALL ${reserved('tests', 'מבחן פנימי', 'isInternal = 1')}
  UNION ALL
  SELECT meetings.rowid, open.start, coalesce(open.comment, ''), '', 'פגישה'
  FROM open CROSS JOIN meetings ON meetings.entryId = open.id
  ORDER BY date`;

/**
 * A subquery for the student of the query around it, over entries that are done. `answer` is what
 * it selects, such as a count.
 */
const doneOf = (table: string, answer: string, condition = 'true') => `(
  SELECT ${answer} FROM ${ENTRIES_OF_STUDENT} CROSS JOIN ${table} ON ${table}.studentEntryId = studentEntries.rowid
  WHERE studentFiles.studentId = students.rowid AND ${IS_DONE} AND ${condition})`;

/**
 * Leaves out whoever has passed a test, and whoever has an entry of status 1 or 2 from ?1 on,
 * however far ahead. With ?1 on 1 March, a lesson done on 20 February keeps a student in the list,
 * while one booked for 5 April takes them out. NOT before a count holds when it is 0. Deleted
 * students drop out through the join with the balances, which are asked for the others.
 */
const withoutEvent = (status: number) => `
  ${NAME}, students.rowid AS studentId, coalesce(cellPhone, '') AS cellPhone, balance,
    ${doneOf('lessons', 'count(*)')} AS numLesson, ${doneOf('tests', 'count(*)', 'isInternal IS NOT 1')} AS numTest,
    coalesce((
      SELECT max(start) FROM ${ENTRIES_OF_STUDENT} WHERE studentId = students.rowid AND ${IS_DONE}), 0) AS lastEvent
  FROM students JOIN people ON people.rowid = students.personId
  JOIN (${studentBalances('SELECT rowid FROM students WHERE isDeleted IS NOT 1')}) AS balances
    ON balances.studentId = students.rowid
  WHERE ${ofStatus(status)} AND NOT ${doneOf('tests', 'count(*)', PASSED)}
    AND NOT EXISTS (
      SELECT 1 FROM ${ENTRIES_OF_STUDENT}
      WHERE studentId = students.rowid AND start >= ?1 AND status IN (1, 2) AND entries.isDeleted IS NOT 1)
  ORDER BY firstName, lastName`;

/** Documents dated at or before their thresholds; what has no date yet hasn't expired. */
const hasExpired = (column: string, mark: number) => `coalesce(${column}, 0) BETWEEN 1 AND ?${mark}`;

/**
 * The place of a column in this array gives the number of its threshold, eyeDate ?1 to courseDate
 * ?7, so the bindings in loadStudentsExpiredDate must keep the same order. The brackets around the
 * ORs let a further AND apply to all of them.
 */
const EXPIRED = `
  ${NAME}, students.rowid AS studentId, coalesce(cellPhone, '') AS cellPhone, eyeDate, theoryDate, dmvDate,
    physicalDate, honestyDate, medicalDate, courseDate
  FROM students JOIN people ON people.rowid = students.personId
  JOIN studentFiles ON studentFiles.studentId = students.rowid AND studentFiles.isDeleted IS NOT 1
  WHERE students.isDeleted IS NOT 1 AND (${[
    'eyeDate',
    'theoryDate',
    'dmvDate',
    'physicalDate',
    'honestyDate',
    'medicalDate',
    'courseDate',
  ]
    .map((column, i) => hasExpired(column, i + 1))
    .join(' OR ')})`;

/**
 * The first row or null. The statement must have a single parameter, the id.
 */
async function first<T>(db: Database, sql: string, id: number): Promise<T | null> {
  return ((await db.executeQuery(sql, [id])).rows[0] as T | undefined) ?? null;
}

export const students = {
  /** The id of the person with this identity number; 0 when nobody has it. */
  doesPersonExist(this: Database, idNum: number): Promise<number> {
    // Should several people share the number, one of them is returned.
    return this.number('SELECT rowid FROM people WHERE idNum = ? LIMIT 1', [idNum]);
  },

  getStudentNameById(this: Database, studentId: number): Promise<StudentName | null> {
    return first(this, `${NAME} ${OF_STUDENT}`, studentId);
  },

  getStudentNameByStudentFileId(this: Database, studentFileId: number): Promise<StudentName | null> {
    return first(this, `${NAME} ${OF_FILE}`, studentFileId);
  },

  async getStudentEmailByStudentId(this: Database, studentId: number): Promise<string | null> {
    // Null both for an unknown student and for one without an email, so the two can't be told
    // apart.
    return (await this.values<string | null>(`SELECT email ${OF_STUDENT}`, [studentId]))[0] ?? null;
  },

  async loadStudentEmailByStudentFileId(this: Database, studentFileId: number): Promise<string | null> {
    return (await this.values<string | null>(`SELECT email ${OF_FILE}`, [studentFileId]))[0] ?? null;
  },

  /** 1 when nothing took place, is booked or was paid. */
  ifCanDeleteStudent(this: Database, studentId: number): Promise<number> {
    return this.number(CAN_DELETE_STUDENT, [studentId]);
  },

  /** How many records still refer to the file; it may go at 0. */
  ifCanDeleteStudentFile(this: Database, studentFileId: number): Promise<number> {
    return this.number(REFERENCES_TO_FILE, [studentFileId]);
  },

  /** How many records still refer to the vehicle; it may go at 0. */
  ifCanDelete(this: Database, vehicleId: number): Promise<number> {
    return this.number(REFERENCES_TO_VEHICLE, [vehicleId]);
  },

  /** The student, but only while active. */
  async loadActiveStudentById(
    this: Database,
    studentId: number,
    config?: LoadConfig<typeof Student>,
  ): Promise<Student | undefined> {
    // A rowid is unique, so this is 0 or 1. The student is loaded only at 1; an unknown id and an
    // inactive student both give undefined.
    const isActive = await this.number(`SELECT count(*) FROM students WHERE rowid = ? AND ${IS_ACTIVE}`, [studentId]);
    return isActive ? this.loadStudentByIdAndConfig(studentId, config) : undefined;
  },

  async transferStudents(this: Database, studentFileIds: readonly number[], vehicleId: number): Promise<void> {
    // json_each unpacks the ids from a single parameter, so the statement stays the same for any
    // number of them, and an empty list changes nothing.
    await this.query('UPDATE studentFiles SET defaultVehicleId = ? WHERE rowid IN (SELECT value FROM json_each(?))', [
      vehicleId,
      studentFileIds,
    ]);
  },

  async updateCreationDate(this: Database, studentId: number, creationDate: number): Promise<void> {
    // Reports compare this column with time spans in seconds, so it has to be given in seconds
    // too.
    await this.query('UPDATE students SET creationDate = ? WHERE rowid = ?', [creationDate, studentId]);
  },

  /** What is still reserved although its time has come. */
  async loadEventsDataToDateReservationStatus(this: Database, time: number): Promise<ReservedEntry[]> {
    return (await this.executeQuery(RESERVED, [time])).rows as unknown as ReservedEntry[];
  },

  /** Students who still learn and have had nothing, nor have anything booked, since a moment. */
  async loadStudentsWithoutEvent(this: Database, since: Date, status: number): Promise<StudentWithoutEvent[]> {
    // The status picks one of three fixed conditions for the text, which leaves the moment as the
    // one value to bind.
    const { rows } = await this.executeQuery(withoutEvent(status), [toSeconds(since)]);
    return rows as unknown as StudentWithoutEvent[];
  },

  async loadStudentsExpiredDate(
    this: Database,
    status: number,
    order: string,
    thresholds: ExpiryThresholds,
  ): Promise<StudentWithExpiredDates[]> {
    // A threshold of 0 switches its document off: no date lies between 1 and 0.
    const { eyeDate, theoryDate, dmvDate, physicalDate, honestyDate, medicalDate, teoreticalCourseDate } = thresholds;
    // Any order other than 'firstName' sorts by last name; the other name settles ties.
    const sorting = order === 'firstName' ? 'firstName, lastName' : 'lastName, firstName';
    const { rows } = await this.executeQuery(`${EXPIRED} AND ${ofStatus(status)} ORDER BY ${sorting}`, [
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
