import type { TimeSpan } from '../../core/TimeSpan';
import { addMonths, toSeconds } from '../../platform/DateUtils';
import type { Database } from '../Database';
import { chosen, formattedName, IS_ACTIVE, IS_DONE, isChosen, NAMES, PASSED, VEHICLE_NAME } from '../fragments';
import { keepBilledEntries } from '../money/billedEntries';
import { studentBalances } from '../money/studentBalances';
import { secondsOf } from '../periods';
import { broughtInFile } from '../students/broughtAlong';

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
  /** How many of them passed the driving test, where everybody was asked for. */
  total: number | null;
}

const ENTRIES = `studentEntries CROSS JOIN entries ON entries.rowid = studentEntries.entryId AND ${IS_DONE}`;
const OF_FILE = 'studentEntries.studentFileId = studentFiles.rowid';
const TESTS = `${ENTRIES} CROSS JOIN tests ON tests.studentEntryId = studentEntries.rowid WHERE ${OF_FILE}`;

const COURSES = `
  SELECT students.rowid AS studentId, studentFiles.rowid AS studentFileId, ${NAMES},
    people.idNum, coalesce(people.cellPhone, '') AS cellPhone,
    trim(coalesce(people.address, '') || ' ' || coalesce(people.city, '')) AS address,
    students.birthDate, students.creationDate, studentFiles.active AS isActive,
    ${formattedName('teacherPeople')} AS teacher, ${VEHICLE_NAME} AS vehicle,
    coalesce(licenses.name, '') AS license, coalesce(isControlConversionOrRenewal, 0) AS isControlConversionOrRenewal,
    EXISTS (SELECT 1 FROM ${TESTS} AND ${PASSED}) AS successfulTest,
    (SELECT count(*) FROM ${ENTRIES} CROSS JOIN lessons ON lessons.studentEntryId = studentEntries.rowid WHERE ${OF_FILE})
      + ${broughtInFile('lessons')} AS numLesson,
    (SELECT count(*) FROM ${TESTS} AND isInternal = 0) + ${broughtInFile('tests')} AS numTest,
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

const LEARNING = 'isActive = 1 AND NOT successfulTest';
const FINISHED = '(isActive IS NOT 1 OR successfulTest)';

/** Which courses each kind of report holds; 0 is everybody. */
const LIST_KINDS: Record<number, string> = { 1: LEARNING, 2: FINISHED };
const CONCENTRATION_KINDS: Record<number, string> = { 1: 'isActive IS NOT 1', 2: 'isActive = 1', 3: LEARNING };

interface Wanted {
  teacherIds: Ids;
  vehicleIds: Ids;
  /** One of the conditions above; everybody if not given. */
  kind: string | undefined;
  /** When the students were entered; ever if not given. */
  created?: TimeSpan | null;
  /** From when on those who have begun must have had an event, in seconds. */
  since?: number;
}

async function loadCourses(db: Database, wanted: Wanted, order: string): Promise<StudentReport> {
  const { teacherIds, vehicleIds, kind, created, since = 0 } = wanted;
  const { rows } = await db.executeQuery(
    `SELECT * FROM (${COURSES})
     WHERE ${kind ?? 'true'} AND ${isChosen('defaultTeacherId', '?1')} AND ${isChosen('defaultVehicleId', '?2')}
       AND (?3 IS NULL OR creationDate BETWEEN ?3 AND ?4) AND (lastEvent = 0 OR lastEvent >= ?5)
     ORDER BY ${order}, studentFileId`,
    [chosen(teacherIds), chosen(vehicleIds), ...(created ? secondsOf(created) : [null, null]), since],
  );
  // Who passed in two courses is one student.
  const passed = new Set(rows.filter(({ successfulTest }) => successfulTest).map(({ studentId }) => studentId));
  return { rows: rows as unknown as StudentReportRow[], total: kind || !rows.length ? null : passed.size };
}

const BY_FIRST_NAME = 'firstName, lastName';
const BY_LAST_NAME = 'lastName, firstName';

const LIST_ORDERS: Record<number, string> = {
  1: BY_LAST_NAME,
  2: BY_FIRST_NAME,
  3: 'lastEvent',
  4: 'creationDate',
};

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
  /** What the student owes; below 0, what is left. */
  balance: number;
  isActive: boolean;
  registrationFees: boolean;
  cellPhone: string;
  teacher: string;
  vehicle: string;
  lastEvent: number;
}

/** The largest debt first. */
const BALANCE_ORDERS: Record<string, string> = { firstName: 'name', balance: 'balances.balance, name' };

/** Each student with one file, that of the course taken now: the first active one of the chosen teachers, else the first. */
const BALANCES = `
  SELECT ${formattedName()} AS name, -balance AS balance, ${IS_ACTIVE} AS isActive,
    coalesce(registrationFees, 0) AS registrationFees, coalesce(people.cellPhone, '') AS cellPhone,
    ${formattedName('teacherPeople')} AS teacher, ${VEHICLE_NAME} AS vehicle,
    coalesce((
      SELECT max(start) FROM studentFiles AS files CROSS JOIN ${ENTRIES}
      WHERE files.studentId = students.rowid AND studentEntries.studentFileId = files.rowid), 0) AS lastEvent
  FROM (${studentBalances('SELECT rowid FROM students WHERE isDeleted IS NOT 1', '?1')}) AS balances
  JOIN students ON students.rowid = balances.studentId
  JOIN people ON people.rowid = students.personId
  JOIN studentFiles ON studentFiles.rowid = (
    SELECT rowid FROM studentFiles AS files
    WHERE files.studentId = students.rowid AND files.isDeleted IS NOT 1 AND ${isChosen('files.defaultTeacherId', '?2')}
    ORDER BY files.active DESC, files.rowid LIMIT 1)
  LEFT JOIN teachers ON teachers.rowid = defaultTeacherId
  LEFT JOIN people AS teacherPeople ON teacherPeople.rowid = teachers.personId
  LEFT JOIN vehicles ON vehicles.rowid = defaultVehicleId
  WHERE (balance < 0 OR balance > 0 AND ?3 OR balance = 0 AND ?4) AND iif(${IS_ACTIVE}, ?5, ?6)`;

/** Lists of students for reports. */
export const studentReports = {
  /** `kind`: 0 everybody, 1 who still learn, 2 the others. `vehicleId`: 0 for all. */
  loadStudentsListForReport(
    this: Database,
    teacherIds: Ids,
    vehicleId: number,
    kind: number,
    nameOrder: number,
    timeSpan: TimeSpan | null,
  ): Promise<StudentReport> {
    const wanted = { teacherIds, vehicleIds: [vehicleId], kind: LIST_KINDS[kind], created: timeSpan };
    return loadCourses(this, wanted, LIST_ORDERS[nameOrder] ?? BY_LAST_NAME);
  },

  /** `kind`: 0 everybody, 1 inactive, 2 active, 3 who still learn. */
  loadStudentDataConcentrationForReport(
    this: Database,
    teacherIds: Ids,
    vehicleIds: Ids,
    kind: number,
    nameOrder: number,
  ): Promise<StudentReport> {
    const wanted = { teacherIds, vehicleIds, kind: CONCENTRATION_KINDS[kind] };
    return loadCourses(this, wanted, nameOrder === 1 ? BY_FIRST_NAME : BY_LAST_NAME);
  },

  /** The students of these teachers, a text of ids with commas, but for those whose last event is more months ago. */
  loadStudentsForBroshReport(
    this: Database,
    teacherIds: string,
    vehicleId: number,
    kind: number,
    sortKeys: readonly SortKey[],
    months: number,
    timeSpan: TimeSpan | null,
  ): Promise<StudentReport> {
    const wanted = {
      teacherIds: JSON.parse(`[${teacherIds}]`),
      vehicleIds: [vehicleId],
      kind: LIST_KINDS[kind],
      created: timeSpan,
      since: toSeconds(addMonths(new Date(), -months)),
    };
    const order = sortKeys
      .filter(({ value }) => BROSH_ORDERS[value])
      .map(({ value, descOrder }) => `${BROSH_ORDERS[value]}${descOrder === 1 ? ' DESC' : ''}`);
    return loadCourses(this, wanted, order.join(', ') || BY_LAST_NAME);
  },

  /** What students owed at a date: all debts, and if wanted what others had left, or that nothing was left. */
  async loadStudentsForNegBalanceReport(
    this: Database,
    teacherIds: Ids,
    date: Date,
    sortColumn: string,
    showCredit: boolean,
    showZero: boolean,
    includeActive: boolean,
    includeInactive: boolean,
  ): Promise<StudentBalanceRow[]> {
    await keepBilledEntries(this);
    const { rows } = await this.executeQuery(
      `${BALANCES} ORDER BY ${BALANCE_ORDERS[sortColumn] ?? 'people.lastName, name'}`,
      [toSeconds(date), chosen(teacherIds), showCredit, showZero, includeActive, includeInactive],
    );
    return rows.map(
      (row) =>
        ({
          ...row,
          isActive: row.isActive === 1,
          registrationFees: row.registrationFees === 1,
        }) as unknown as StudentBalanceRow,
    );
  },
};
