/*
 * Decides whether a file's student may be put up for the driving test at a given time, and lists
 * the students who may. One query gathers the raw facts of a file, and small functions judge its
 * age, waiting days, internal test and document dates. The methods for a single file and the list
 * share these functions, so a changed rule takes effect in both. For the list, SQL narrows the
 * files first, the functions judge the rest, and a second query fetches what is shown, which is
 * then sorted in memory.
 */
import { addMonths, countDays, fromSeconds, toSeconds } from '../core/DateUtils';
import { service } from '../core/services';
import type { UserSettingKey } from '../core/userSettings';
import { dateOfAge, practicalTestAge } from '../model/ages';
import { License } from '../model/License';
import type { Binding } from '../platform/sqlite/protocol';
import type { Database } from './Database';
import { IS_DONE, PASSED } from './documents';
import { reservedCents, studentBalances } from './studentBalances';

/** All that decides whether a file's student may be put up for the driving test at a time. */
interface Facts {
  studentFileId: number;
  studentId: number;
  birthDate: number;
  eyeDate: number;
  theoryDate: number;
  dmvDate: number;
  physicalDate: number;
  courseDate: number;
  honestyDate: number;
  medicalDate: number;
  minAgePracticalTest: number;
  waitingDaysBetweenTests: number;
  doesNeedInternalTest: number;
  doesNeedMoreDatesForTest: number;
  /** The last driving test that took place before the time; 0 when there was none. */
  lastTest: number;
  /**
   * 1 when the flag for an earlier pass is set or an internal test counts; one that starts exactly
   * at the time does, unlike for lastTest.
   */
  passedInternalTest: number;
  /** A driving test that was passed, or is reserved. */
  hasTest: number;
}

export interface TestCandidate {
  studentId: number;
  firstName: string;
  lastName: string;
  phone: string;
  numOfTest: number;
  /** Dates are whole seconds, 0 for none. */
  lastTestDate: number;
  numOfLessons: number;
  lastLessonDate: number;
  numOfInternalTest: number;
  lastInternalTestDate: number;
  theoryDate: number;
  creationDate: number;
  vehicleDescription: string;
  /** What is left when all that is reserved has been paid. */
  balanceWithResevartions: number;
}

/**
 * A subquery to embed where studentFiles is in scope. The CROSS JOINs make SQLite start from
 * studentEntries and go on from there. With max(start) it yields NULL when nothing fits.
 */
const testsOfFile = (answer: string, condition: string) => `(
  SELECT ${answer} FROM studentEntries
  CROSS JOIN entries ON entries.rowid = studentEntries.entryId AND entries.isDeleted IS NOT 1
  CROSS JOIN tests ON tests.studentEntryId = studentEntries.rowid
  WHERE studentEntries.studentFileId = studentFiles.rowid AND ${condition})`;

/**
 * AND binds tighter than OR, so this reads: status 1, or done and passed. The parentheses keep
 * isInternal = 0 in force for both.
 */
const HAS_TEST = testsOfFile('count(*)', `isInternal = 0 AND (entries.status = 1 OR ${IS_DONE} AND ${PASSED})`);

/** For the time ?1. */
const FACTS = `
  SELECT studentFiles.rowid AS studentFileId, students.rowid AS studentId, birthDate, eyeDate, theoryDate, dmvDate,
    physicalDate, courseDate, honestyDate, medicalDate, minAgePracticalTest, waitingDaysBetweenTests,
    doesNeedInternalTest, doesNeedMoreDatesForTest, ${HAS_TEST} AS hasTest,
    ${testsOfFile('max(start)', 'isInternal = 0 AND status = 2 AND start < ?1')} AS lastTest,
    didPassInternalTestInThePast = 1 OR ${testsOfFile(
      'count(*)',
      'isInternal = 1 AND +passed IN (1, 3) AND status = 2 AND start <= ?1',
    )} AS passedInternalTest
  FROM studentFiles
  JOIN students ON students.rowid = studentFiles.studentId
  JOIN vehicles ON vehicles.rowid = studentFiles.defaultVehicleId
  JOIN licenses ON licenses.rowid = vehicles.licenseId
  WHERE studentFiles.isDeleted IS NOT 1 AND students.isDeleted IS NOT 1`;

/**
 * The time takes ?1, so a condition numbers its own values from ?2. It is appended to the WHERE
 * clause that ends FACTS.
 */
async function loadFacts(db: Database, time: number, condition: string, values: readonly Binding[]): Promise<Facts[]> {
  const { rows } = await db.executeQuery(`${FACTS} AND ${condition}`, [time, ...values]);
  return rows as unknown as Facts[];
}

/**
 * Undefined when the file or its student is deleted, or when the inner joins find no vehicle or
 * licence; callers have to allow for that.
 */
const factsOfFile = async (db: Database, time: number, studentFileId: number) =>
  (await loadFacts(db, time, 'studentFiles.rowid = ?2', [studentFileId]))[0];

/**
 * Needs a birth date, which both callers check first.
 */
const oldEnoughFrom = ({ birthDate, minAgePracticalTest }: Facts) =>
  toSeconds(dateOfAge(birthDate, practicalTestAge(new License({ minAgePracticalTest }))));

/**
 * With 30 waiting days, a countDays result of 29 fails and 30 passes. Without an earlier test
 * there is nothing to wait for.
 */
const hasWaited = ({ lastTest, waitingDaysBetweenTests }: Facts, time: number) =>
  !lastTest || countDays(fromSeconds(lastTest), fromSeconds(time)) >= waitingDaysBetweenTests;

/**
 * The SQL OR can give NULL for passedInternalTest; that is not greater than 0 here, so it counts
 * as not passed.
 */
const hasInternalTest = ({ doesNeedInternalTest, passedInternalTest }: Facts) =>
  !doesNeedInternalTest || passedInternalTest > 0;

/** A document that has no date yet is missing, not expired. */
function areDatesValid(facts: Facts, time: number): boolean {
  // The limit is counted back from the asked time, not from today: with 6 months and a time of 1
  // September, a date of 1 March still passes.
  const isValid = (date: number, validity: UserSettingKey) =>
    !date ||
    date >= toSeconds(addMonths(fromSeconds(time), -Number(service('SettingsManager').getUserSetting(validity))));
  // The licence chooses the set: when it needs more dates, course, honesty and medical are checked
  // and the physical date is ignored; otherwise it is the other way round.
  return (
    isValid(facts.dmvDate, 'dmvValidityInMonths') &&
    isValid(facts.theoryDate, 'theoryValidityInMonths') &&
    isValid(facts.eyeDate, 'eyeValidityInMonths') &&
    (facts.doesNeedMoreDatesForTest
      ? isValid(facts.courseDate, 'teoreticalCourseValidityInMonths') &&
        isValid(facts.honestyDate, 'honestyValidityInMonths') &&
        isValid(facts.medicalDate, 'medicalValidityInMonths')
      : isValid(facts.physicalDate, 'physicalValidityInMonths'))
  );
}

/** What the numbers of the sort options stand for. */
const SORT_FIELDS: Record<number, keyof TestCandidate> = {
  1: 'numOfTest',
  2: 'lastTestDate',
  3: 'numOfLessons',
  4: 'lastLessonDate',
  5: 'numOfInternalTest',
  6: 'lastInternalTestDate',
  7: 'balanceWithResevartions',
  8: 'vehicleDescription',
  9: 'theoryDate',
  10: 'creationDate',
};

interface SortKey {
  value: number;
  descOrder: number;
}

/**
 * Earlier keys weigh more: a later one is asked only while those before it tie. If none decides,
 * the stable sort keeps the order of the rows.
 */
function compareBy(keys: readonly SortKey[]) {
  return (a: TestCandidate, b: TestCandidate): number => {
    for (const { value, descOrder } of keys) {
      const field = SORT_FIELDS[value];
      if (!field) continue;
      const [first, second] = [a[field], b[field]];
      // Text is compared by Hebrew collation, numbers by difference: balances of -50 and 20 give
      // -70, so the lower one comes first unless descOrder turns it into 70.
      const order = typeof first === 'string' ? first.localeCompare(String(second), 'he') : first - Number(second);
      if (order) return descOrder ? -order : order;
    }
    return 0;
  };
}

/**
 * Like testsOfFile, but for a table of choice, limited to entries that IS_DONE accepts, and with 0
 * in place of NULL.
 */
const of = (table: string, answer: string, condition = 'true') => `coalesce((
  SELECT ${answer} FROM studentEntries
  CROSS JOIN entries ON entries.rowid = studentEntries.entryId AND ${IS_DONE}
  CROSS JOIN ${table} ON ${table}.studentEntryId = studentEntries.rowid
  WHERE studentEntries.studentFileId = studentFiles.rowid AND ${condition}), 0)`;

/**
 * The one list of file ids is used twice: to pick the files and to limit the balances to their
 * students. The nullif calls let an empty phone number fall through to the next.
 */
const CANDIDATES = `
  SELECT students.rowid AS studentId, coalesce(firstName, '') AS firstName, coalesce(lastName, '') AS lastName,
    coalesce(nullif(cellPhone, ''), nullif(homePhone, ''), workPhone, '') AS phone,
    ${of('tests', 'count(*)', 'isInternal = 0')} AS numOfTest, ${of('tests', 'max(start)', 'isInternal = 0')} AS lastTestDate,
    ${of('lessons', 'count(*)')} AS numOfLessons, ${of('lessons', 'max(start)')} AS lastLessonDate,
    ${of('tests', 'count(*)', 'isInternal = 1')} AS numOfInternalTest,
    ${of('tests', 'max(start)', 'isInternal = 1')} AS lastInternalTestDate,
    coalesce(theoryDate, 0) AS theoryDate, coalesce(creationDate, 0) AS creationDate,
    coalesce(nullif(vehicles.description, ''), vehicles.licensePlate, '') AS vehicleDescription,
    round(balance - ${reservedCents('students.rowid')} / 100, 2) AS balanceWithResevartions
  FROM studentFiles
  JOIN students ON students.rowid = studentFiles.studentId
  JOIN people ON people.rowid = students.personId
  JOIN vehicles ON vehicles.rowid = studentFiles.defaultVehicleId
  JOIN (${studentBalances(
    'SELECT studentId FROM studentFiles WHERE rowid IN (SELECT value FROM json_each(?1))',
  )}) AS balances ON balances.studentId = students.rowid
  WHERE studentFiles.rowid IN (SELECT value FROM json_each(?1))`;

/**
 * Of the agreements still running at ?1, the one that ends first: with ends at 100, 200 and 300
 * and a time of 150, the one ending at 200. Without any it is NULL, which no list contains, so
 * choosing agreements excludes the file.
 */
const AGREEMENT = `(
  SELECT agreementId FROM studentFileAgreements AS links
  WHERE links.studentFileId = studentFiles.rowid AND links.isDeleted IS NOT 1 AND links.expirationDate > ?1
  ORDER BY links.expirationDate LIMIT 1)`;

/** An empty list, or one that holds 0, stands for all. */
const isChosen = (id: string, list: string) =>
  `(json_array_length(${list}) = 0 OR ${id} IN (SELECT value FROM json_each(${list})))`;
/**
 * Turns [0, 7] into [], so the SQL has to recognise only the empty list as all.
 */
const chosen = (ids: readonly number[]) => (ids.includes(0) ? [] : ids);

export const candidacy = {
  /** From when on the file's student is old enough for the driving test, in seconds. */
  async testAgeForTest(this: Database, studentFileId: number): Promise<number | null> {
    const facts = await factsOfFile(this, 0, studentFileId);
    return facts?.birthDate ? oldEnoughFrom(facts) : null;
  },

  /** Whether the days that the licence asks for have passed since the last driving test. */
  async checkWaitingDaysForTest(this: Database, time: number, studentFileId: number): Promise<boolean> {
    const facts = await factsOfFile(this, time, studentFileId);
    return facts !== undefined && hasWaited(facts, time);
  },

  /** Whether an internal test was passed, where the licence asks for one. */
  async checkInternalTestForTest(this: Database, time: number, studentFileId: number): Promise<boolean> {
    const facts = await factsOfFile(this, time, studentFileId);
    return facts !== undefined && hasInternalTest(facts);
  },

  /** Whether no document that the licence asks for has expired. */
  async testExpiredDatesForStudentTestCandidate(this: Database, time: number, studentFileId: number): Promise<boolean> {
    const facts = await factsOfFile(this, time, studentFileId);
    return facts !== undefined && areDatesValid(facts, time);
  },

  async testExpiredDatesForStudentTestCandidateForTest(
    this: Database,
    testId: number,
    studentFileId: number,
  ): Promise<boolean> {
    return this.testExpiredDatesForStudentTestCandidate(await this.getStartDateTimeForTest(testId), studentFileId);
  },

  /** Whether the driving test was passed or is reserved. */
  async checkHasTestForTest(this: Database, studentFileId: number): Promise<boolean> {
    return (await this.number(`SELECT ${HAS_TEST} FROM studentFiles WHERE rowid = ?`, [studentFileId])) > 0;
  },

  /** The students who may be put up for the driving test on a day, by the same rules as one alone. */
  async loadTestCandidatesStudents(
    this: Database,
    date: Date,
    licenseCategory: number | null,
    sortKeys: readonly SortKey[],
    vehicleIds: readonly number[],
    agreementIds: readonly number[],
  ): Promise<TestCandidate[]> {
    const time = toSeconds(date);
    // SQL drops what it can decide alone; a null category lets all licences through. SQLite allows
    // the alias hasTest in a WHERE clause.
    const facts = await loadFacts(
      this,
      time,
      `studentFiles.active = 1 AND NOT hasTest AND (?2 IS NULL OR licenseCategory = ?2)
       AND ${isChosen('studentFiles.defaultVehicleId', '?3')} AND ${isChosen(AGREEMENT, '?4')}`,
      [licenseCategory, chosen(vehicleIds), chosen(agreementIds)],
    );
    // A file without a birth date is left out, as its age is unknown. That check has to come
    // before oldEnoughFrom.
    const files = facts.filter(
      (file) =>
        file.birthDate &&
        oldEnoughFrom(file) <= time &&
        hasWaited(file, time) &&
        hasInternalTest(file) &&
        areDatesValid(file, time),
    );
    const { rows } = await this.executeQuery(CANDIDATES, [files.map(({ studentFileId }) => studentFileId)]);
    return (rows as unknown as TestCandidate[]).sort(compareBy(sortKeys));
  },
};
