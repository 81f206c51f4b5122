import { service } from '../../core/services';
import { systemSettingDefaults, type UserSettingKey } from '../../core/userSettings';
import { dateOfAge, practicalTestAge } from '../../model/ages';
import { License } from '../../model/License';
import { addDays, addMonths, countDays, fromSeconds, toSeconds } from '../../platform/DateUtils';
import type { Binding } from '../../platform/sqlite/protocol';
import type { Database } from '../Database';
import { IS_DONE, PASSED } from '../fragments';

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
  passedInternalTest: number;
  /** A driving test that was passed, or is reserved. */
  hasTest: number;
}

/** Of a student's many entries few are tests, so these are sorted out first. */
const testsOfFile = (answer: string, condition: string) => `(
  SELECT ${answer} FROM studentEntries
  CROSS JOIN tests ON tests.studentEntryId = studentEntries.rowid
  CROSS JOIN entries ON entries.rowid = studentEntries.entryId AND entries.isDeleted IS NOT 1
  WHERE studentEntries.studentFileId = studentFiles.rowid AND ${condition})`;

const HAS_TEST = testsOfFile('count(*)', `isInternal = 0 AND (entries.status = 1 OR ${IS_DONE} AND ${PASSED})`);

/** Who renews or converts a licence waits for another time between tests than who gets the first one. */
const WAITING_DAYS = `iif(isControlConversionOrRenewal = 1, coalesce(
  (SELECT value + 0 FROM systemSettings WHERE key = 'controlRenewalConversionWaitTimeBetweenTestsInDays'),
  ${systemSettingDefaults.controlRenewalConversionWaitTimeBetweenTestsInDays}), waitingDaysBetweenTests)`;

/** For the time ?1. */
const FACTS = `
  SELECT studentFiles.rowid AS studentFileId, students.rowid AS studentId, birthDate, eyeDate, theoryDate, dmvDate,
    physicalDate, courseDate, honestyDate, medicalDate, minAgePracticalTest,
    ${WAITING_DAYS} AS waitingDaysBetweenTests,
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

export async function loadFacts(
  db: Database,
  time: number,
  condition: string,
  values: readonly Binding[],
): Promise<Facts[]> {
  const { rows } = await db.executeQuery(`${FACTS} AND ${condition}`, [time, ...values]);
  return rows as unknown as Facts[];
}

const factsOfFile = async (db: Database, time: number, studentFileId: number) =>
  (await loadFacts(db, time, 'studentFiles.rowid = ?2', [studentFileId]))[0];

const oldEnoughFrom = ({ birthDate, minAgePracticalTest }: Facts) =>
  toSeconds(dateOfAge(birthDate, practicalTestAge(new License({ minAgePracticalTest }))));

const hasWaited = ({ lastTest, waitingDaysBetweenTests }: Facts, time: number) =>
  !lastTest || countDays(fromSeconds(lastTest), fromSeconds(time)) >= waitingDaysBetweenTests;

const hasInternalTest = ({ doesNeedInternalTest, passedInternalTest }: Facts) =>
  !doesNeedInternalTest || passedInternalTest > 0;

/** A document that has no date yet is missing, not expired; its last day is a whole one. */
function areDatesValid(facts: Facts, time: number): boolean {
  const day = addDays(fromSeconds(time), 0);
  const isValid = (date: number, validity: UserSettingKey) =>
    !date || date >= toSeconds(addMonths(day, -Number(service('SettingsManager').getUserSetting(validity))));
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

/** Whether the student may be put up for the test, where one is neither passed nor reserved. */
export const isCandidate = (facts: Facts, time: number): boolean =>
  facts.birthDate !== 0 &&
  oldEnoughFrom(facts) <= time &&
  hasWaited(facts, time) &&
  hasInternalTest(facts) &&
  areDatesValid(facts, time);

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
};
