/*
 * Builds the student lists that reports show, with SQL put together from fragments. One large
 * query yields a row for each student file with its computed columns, and loadCourses wraps it, so
 * that kinds, filters and orders can use those columns by name. The report of debts takes another
 * way: it joins the same rows to the balances of students and folds them into one row for each
 * student. SQL text comes from the constants and small functions here, while ids and dates travel
 * as bindings.
 */
import type { TimeSpan } from '../core/TimeSpan';
import { addMonths, toSeconds } from '../platform/DateUtils';
import type { Binding } from '../platform/sqlite/protocol';
import { keepBilledEntries } from './billedEntries';
import type { Database } from './Database';
import { fullName, IS_DONE, isAmong, NAMES, PASSED as PASSED_TEST, VEHICLE_NAME } from './fragments';
import { secondsOf } from './periods';
import { studentBalances } from './studentBalances';

type Ids = readonly number[];

/** A course of a student as the reports list it. */
export interface StudentReportRow {
  studentId: number;
  studentFileId: number;
  firstName: string;
  lastName: string;
  nickName: string;
  idNum: number;
  cellPhone: string;
  address: string;
  birthDate: number;
  creationDate: number;
  isActive: number;
  teacher: string;
  vehicle: string;
  license: string;
  isControlConversionOrRenewal: number;
  successfulTest: number;
  numLesson: number;
  numTest: number;
  lastEvent: number;
}

export interface StudentReport {
  rows: StudentReportRow[];
  /** How many there are, for the kind that asks for students who passed. */
  total: number | null;
}

/**
 * In SQLite, CROSS JOIN also fixes the order of the loops: first the student entries, then the
 * entry of each by its rowid. This is a FROM clause without WHERE, so that further joins can
 * follow.
 */
const ENTRIES = `studentEntries CROSS JOIN entries ON entries.rowid = studentEntries.entryId AND ${IS_DONE}`;
/**
 * Ties a subquery to the studentFiles row of the query around it, which therefore has to have that
 * table in scope.
 */
const OF_FILE = 'studentEntries.studentFileId = studentFiles.rowid';
/**
 * Already ends in a WHERE, so whoever uses it goes on with AND.
 */
const TESTS = `${ENTRIES} CROSS JOIN tests ON tests.studentEntryId = studentEntries.rowid WHERE ${OF_FILE}`;

/**
 * The left joins keep a course that has no teacher, vehicle or license. IS NOT 1 lets a null
 * isDeleted pass as not deleted, which <> 1 would not. The last two columns aren't in
 * StudentReportRow; they are there for the filters outside.
 */
const COURSES = `
  SELECT students.rowid AS studentId, studentFiles.rowid AS studentFileId, ${NAMES},
    people.idNum, coalesce(people.cellPhone, '') AS cellPhone,
    trim(coalesce(people.address, '') || ' ' || coalesce(people.city, '')) AS address,
    students.birthDate, students.creationDate, studentFiles.active AS isActive,
    ${fullName('teacherPeople')} AS teacher, ${VEHICLE_NAME} AS vehicle,
    coalesce(licenses.name, '') AS license, coalesce(isControlConversionOrRenewal, 0) AS isControlConversionOrRenewal,
    EXISTS (SELECT 1 FROM ${TESTS} AND ${PASSED_TEST}) AS successfulTest,
    (SELECT count(*) FROM ${ENTRIES} CROSS JOIN lessons ON lessons.studentEntryId = studentEntries.rowid WHERE ${OF_FILE})
      AS numLesson,
    (SELECT count(*) FROM ${TESTS} AND isInternal = 0) AS numTest,
    coalesce((SELECT max(start) FROM ${ENTRIES} WHERE ${OF_FILE}), 0) AS lastEvent,
    defaultTeacherId, defaultVehicleId
  FROM studentFiles
  JOIN students ON students.rowid = studentFiles.studentId AND students.isDeleted IS NOT 1
  JOIN people ON people.rowid = students.personId
  LEFT JOIN teachers ON teachers.rowid = defaultTeacherId
  LEFT JOIN people AS teacherPeople ON teacherPeople.rowid = teachers.personId
  LEFT JOIN vehicles ON vehicles.rowid = defaultVehicleId
  LEFT JOIN licenses ON licenses.rowid = vehicles.licenseId
  WHERE studentFiles.isDeleted IS NOT 1`;

/**
 * These conditions name columns computed in COURSES, so they work only around it, not inside it.
 */
const PASSED = 'successfulTest';
const LEARNING = 'isActive = 1 AND NOT successfulTest';
/**
 * The exact opposite of LEARNING: a course with a null isActive falls here, so each course belongs
 * to one of the two and never to both.
 */
const FINISHED = '(isActive IS NOT 1 OR successfulTest)';

/** Which courses each kind of report holds; any other kind holds all. */
const LIST_KINDS: Record<number, string> = { 0: PASSED, 1: LEARNING, 2: FINISHED };
/**
 * The numbers don't mean the same as in LIST_KINDS: 1 here includes active courses whose test was
 * passed, and those still learning are 3.
 */
const CONCENTRATION_KINDS: Record<number, string> = {
  0: PASSED,
  1: 'isActive = 1',
  2: 'isActive IS NOT 1',
  3: LEARNING,
};

/**
 * A condition with the values for its question marks, in the order in which they stand.
 */
interface Filter {
  sql: string;
  values?: readonly Binding[];
}

/**
 * The whole list is one value for one question mark, hence the array around it.
 */
const ofTeachers = (ids: Ids): Filter => ({ sql: isAmong('defaultTeacherId', '?'), values: [ids] });
const ofVehicles = (ids: Ids): Filter => ({ sql: isAmong('defaultVehicleId', '?'), values: [ids] });
/**
 * An id of 0 or less means any vehicle; the condition 'true' then needs no value.
 */
const ofVehicle = (id: number): Filter => (id > 0 ? { sql: 'defaultVehicleId = ?', values: [id] } : { sql: 'true' });
/**
 * Both ends of the span belong to it.
 */
const createdIn = (timeSpan: TimeSpan | null): Filter =>
  timeSpan ? { sql: 'creationDate BETWEEN ? AND ?', values: secondsOf(timeSpan) } : { sql: 'true' };

/**
 * Joins the kind and the filters with AND. `kind` and `order` become part of the SQL text, so
 * callers must take them from the constants here and never pass on what a user typed.
 */
async function loadCourses(
  db: Database,
  kind: string | undefined,
  filters: readonly Filter[],
  order: string,
): Promise<StudentReport> {
  // flatMap removes one level only: [[3, 5]] and [7] become [3, 5] and 7, which matches two
  // question marks. The file's id at the end of the order settles ties, so equal names keep their
  // places between runs.
  const { rows } = await db.executeQuery(
    `SELECT * FROM (${COURSES}) WHERE ${[kind ?? 'true', ...filters.map(({ sql }) => sql)].join(' AND ')}
     ORDER BY ${order}, studentFileId`,
    filters.flatMap(({ values = [] }) => values),
  );
  // Twelve courses of the passed kind give a total of 12; the same kind without rows gives null,
  // not 0, as do all other kinds.
  return { rows: rows as unknown as StudentReportRow[], total: kind === PASSED && rows.length ? rows.length : null };
}

const LIST_ORDERS: Record<number, string> = { 1: 'firstName', 2: 'lastName', 3: 'teacher' };

/** The columns by the numbers that the sort options have. */
const BROSH_ORDERS: Record<number, string> = {
  1: 'teacher',
  2: 'vehicle',
  3: 'isControlConversionOrRenewal',
  4: 'firstName',
  5: 'lastName',
  6: 'lastEvent',
  7: 'numTest',
};

export interface SortKey {
  value: number;
  /** 1 for the highest first. */
  descOrder: number;
}

export interface StudentBalanceRow {
  name: string;
  /**
   * What is owed, as a positive amount: a balance of -265 appears as 265.
   */
  balance: number;
  isActive: boolean;
  registrationFees: boolean;
  cellPhone: string;
  teacher: string;
  vehicle: string;
  lastEvent: number;
}

/**
 * In ORDER BY, SQLite takes `balance` for the result column with its sign turned, so the smallest
 * debt comes first.
 */
const BALANCE_ORDERS: Record<string, string> = {
  firstName: 'firstName',
  lastName: 'lastName',
  balance: 'balance',
  lastEvent: 'lastEvent DESC',
};

/**
 * ?1 is the date and ?2 the teachers. The teachers decide which students appear, while the balance
 * is reckoned for the student. A student with several matching courses is folded into one row,
 * active if any of these is and with their latest event. WHERE still sees the balance before its
 * sign is turned, hence < 0.
 */
const IN_DEBT = `
  SELECT firstName || iif(nickName = '', '', ' (' || nickName || ')') || ' ' || lastName AS name, -balance AS balance,
    max(isActive) AS isActive, coalesce(registrationFees, 0) AS registrationFees, cellPhone, teacher, vehicle,
    max(lastEvent) AS lastEvent
  FROM (${studentBalances('SELECT rowid FROM students WHERE isDeleted IS NOT 1', '?1')}) AS balances
  JOIN students ON students.rowid = balances.studentId
  JOIN (
    SELECT studentId, firstName, lastName, nickName, cellPhone, isActive, teacher, vehicle, lastEvent
    FROM (${COURSES}) WHERE ${isAmong('defaultTeacherId', '?2')}
  ) AS courses ON courses.studentId = balances.studentId
  WHERE balance < 0 GROUP BY balances.studentId`;

/** Lists of students for reports. */
export const studentReports = {
  loadStudentsListForReport(
    this: Database,
    teacherIds: Ids,
    vehicleId: number,
    kind: number,
    nameOrder: number,
    timeSpan: TimeSpan | null,
  ): Promise<StudentReport> {
    const filters = [ofTeachers(teacherIds), ofVehicle(vehicleId), createdIn(timeSpan)];
    // An unknown number for the order sorts by creation date.
    return loadCourses(this, LIST_KINDS[kind], filters, LIST_ORDERS[nameOrder] ?? 'creationDate');
  },

  loadStudentDataConcentrationForReport(
    this: Database,
    teacherIds: Ids,
    vehicleIds: Ids,
    kind: number,
    nameOrder: number,
  ): Promise<StudentReport> {
    const order = nameOrder === 1 ? 'firstName' : 'lastName';
    return loadCourses(this, CONCENTRATION_KINDS[kind], [ofTeachers(teacherIds), ofVehicles(vehicleIds)], order);
  },

  /** The students of these teachers, a text of ids with commas, who had an event in the last months. */
  loadStudentsForBroshReport(
    this: Database,
    teacherIds: string,
    vehicleId: number,
    kind: number,
    sortKeys: readonly SortKey[],
    months: number,
    timeSpan: TimeSpan | null,
  ): Promise<StudentReport> {
    // A course where nothing has been done has lastEvent 0, so it drops out here as well.
    const since: Filter = { sql: 'lastEvent >= ?', values: [toSeconds(addMonths(new Date(), -months))] };
    const filters = [ofTeachers(teacherIds.split(',').map(Number)), ofVehicle(vehicleId), createdIn(timeSpan), since];
    // Keys without a column are skipped, and the first one left weighs most: value 6 with
    // descOrder 1, then value 4 with 0, gives 'lastEvent DESC, firstName'. With none left, the
    // last name decides.
    const order = sortKeys
      .filter(({ value }) => BROSH_ORDERS[value])
      .map(({ value, descOrder }) => `${BROSH_ORDERS[value]}${descOrder === 1 ? ' DESC' : ''}`);
    return loadCourses(this, LIST_KINDS[kind], filters, order.join(', ') || 'lastName');
  },

  /** What students owed at a date, by whether they are active and whether they paid the registration fee. */
  async loadStudentsForNegBalanceReport(
    this: Database,
    teacherIds: Ids,
    date: Date,
    sortColumn: string,
    showActive: boolean,
    showInactive: boolean,
    keepPaidFees: boolean,
    keepUnpaidFees: boolean,
  ): Promise<StudentBalanceRow[]> {
    await keepBilledEntries(this);
    // The values must stand in this order, since the query refers to them by number.
    const { rows } = await this.executeQuery(`${IN_DEBT} ORDER BY ${BALANCE_ORDERS[sortColumn] ?? 'lastName'}`, [
      toSeconds(date),
      teacherIds,
    ]);
    // SQLite returns 0 and 1, which become booleans before the choices are applied. A row has to
    // pass both filters, so switching off both choices of either pair empties the list.
    return rows
      .map((row) => ({ ...row, isActive: row.isActive === 1, registrationFees: row.registrationFees === 1 }))
      .map((row) => row as unknown as StudentBalanceRow)
      .filter((row) => (row.isActive ? showActive : showInactive))
      .filter((row) => (row.registrationFees ? keepPaidFees : keepUnpaidFees));
  },
};
