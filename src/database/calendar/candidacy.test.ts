/*
 * Checks who may be put up for the driving test, once through the single checks on a file and once
 * through the list of candidates, and that both agree. Tests start from `emptySchool`, add
 * students, lessons and tests with the school helpers, and then ask the database. `answers`
 * reduces the five single checks to the names of those that fail, so an empty string means a
 * candidate. Times are in seconds, and the cases are laid around 1 March 2026.
 */
import { beforeEach, expect, test } from 'vitest';
import { aLesson, aReceipt, aStudent, aTest, at, aVehicle, emptySchool } from '../../../test/school';
import { provide } from '../../core/services';
import { userSettingDefaults } from '../../core/userSettings';
import { fromSeconds } from '../../platform/DateUtils';
import type { Database } from '../Database';

beforeEach(() => {
  // The validity of documents in months is read from this service, so the date checks need it;
  // here it answers with the defaults.
  provide('SettingsManager', { getUserSetting: (key) => userSettingDefaults[key] });
});

const NOW = at('2026-03-01');
/**
 * Reaches 16 years and 9 months on 1 October 2025, so age is no obstacle unless a case gives
 * another birth date.
 */
const BORN = { birthDate: at('2009-01-01') };

/** A student on a car that can be driven from 16 years and 9 months. */
async function aDriver(file = {}, student = BORN) {
  // The facts about a file are joined through its default vehicle to the licence. Without that
  // vehicle there would be no row, and the checks would fail for the wrong reason.
  const vehicle = await aVehicle({ licenseId: 1, description: 'לבנה' });
  return aStudent({ student, file: { defaultVehicleId: vehicle.id, ...file } });
}

const fileOf = (student: Awaited<ReturnType<typeof aDriver>>) => student.files.first()!.id;

async function answers(db: Database, fileId: number, time = NOW) {
  // This operation answers a time and not yes or no; null, for a student without a birth date,
  // counts as not old enough.
  const age = await db.testAgeForTest(fileId);
  const given = {
    age: age !== null && time >= age,
    waited: await db.checkWaitingDaysForTest(time, fileId),
    internal: await db.checkInternalTestForTest(time, fileId),
    dates: await db.testExpiredDatesForStudentTestCandidate(time, fileId),
    noTest: !(await db.checkHasTestForTest(fileId)),
  };
  return Object.entries(given)
    .filter(([, isMet]) => !isMet)
    .map(([name]) => name)
    .join(' ');
}

/**
 * Lies before `NOW`, so the internal test is no obstacle; its price of 0 keeps it out of the
 * balance checked further down.
 */
const passedInternal = (fileId: number) =>
  aTest({ fileId, start: '2026-01-01 08:00', isInternal: 1, passed: 1, price: 0 });

// A row holds its title, what is special about the driver, what happens after the internal test,
// and the check expected to fail. The dates sit on both sides of a limit: born on 2 June 2009, a
// student is old enough on 2 March 2026, a day late. From 8 February at 09:00 to midnight of 1
// March is less than 21 times 24 hours, but counts as 21 days because calendar days are compared.
// The eye test may be 24 months old, back to 1 March 2024.
test.each<[string, { file?: object; student?: typeof BORN }, (fileId: number) => Promise<unknown>, string]>([
  ['an internal test was passed', {}, async () => {}, ''],
  ['too young by a day', { student: { birthDate: at('2009-06-02') } }, async () => {}, 'age'],
  ['old enough today', { student: { birthDate: at('2009-06-01') } }, async () => {}, ''],
  ['failed 20 days ago', {}, (fileId) => aTest({ fileId, start: '2026-02-09 09:00', passed: 0 }), 'waited'],
  ['failed 21 days ago', {}, (fileId) => aTest({ fileId, start: '2026-02-08 09:00', passed: 0 }), ''],
  ['a test is reserved', {}, (fileId) => aTest({ fileId, start: '2026-03-09 09:00' }), 'noTest'],
  ['passed', {}, (fileId) => aTest({ fileId, start: '2026-01-09 09:00', passed: 1 }), 'noTest'],
  ['the eye test has expired', { file: { eyeDate: at('2024-02-28') } }, async () => {}, 'dates'],
  ['the eye test just holds', { file: { eyeDate: at('2024-03-01') } }, async () => {}, ''],
])('%s', async (_, { file, student }, happens, expected) => {
  const db = await emptySchool();
  const driver = await aDriver(file, student);
  await passedInternal(fileOf(driver));
  await happens(fileOf(driver));
  expect(await answers(db, fileOf(driver))).toBe(expected);
  // The list applies the same rules in one query for many files, so it must hold the driver
  // exactly when no single check fails.
  const listed = await db.loadTestCandidatesStudents(new Date(NOW * 1000), null, [], [0], [0]);
  expect(listed.map(({ studentId }) => studentId)).toEqual(expected ? [] : [driver.id]);
});

test('who renews or converts a licence waits the days of the setting; a document holds for its whole last day', async () => {
  const db = await emptySchool();
  const driver = await aDriver({ isControlConversionOrRenewal: 1, eyeDate: at('2024-03-01') });
  await passedInternal(fileOf(driver));
  await aTest({ fileId: fileOf(driver), start: '2026-02-22 09:00', passed: 0 });
  // The failed test is 7 days back, too few for a first licence but enough here. At 14:30 the eye
  // test still holds, because its age is measured from the start of the day.
  expect(await answers(db, fileOf(driver), at('2026-03-01 14:30'))).toBe('');
  // Despite its name, this is given the value to use; the waiting days are then read from
  // `systemSettings`, and 7 days no longer reach 8.
  await db.loadSystemSettings({ controlRenewalConversionWaitTimeBetweenTestsInDays: 8 });
  expect(await answers(db, fileOf(driver))).toBe('waited');
});

test('candidates are asked for by the day: what happened on it counts', async () => {
  const db = await emptySchool();
  const [ready, failed] = [await aDriver(), await aDriver()];
  const list = async (time: string, category: number | null = 0) =>
    (await db.loadTestCandidatesStudents(fromSeconds(at(time)), category, [], [0], [0])).map((row) => row.studentId);
  await aTest({ fileId: fileOf(ready), start: '2026-03-01 08:00', isInternal: 1, passed: 1, price: 0 });
  await passedInternal(fileOf(failed));
  await aTest({ fileId: fileOf(failed), start: '2026-03-01 09:00', passed: 0 });
  // Asked for at midnight, the list still counts the internal test of 08:00 and the failure of
  // 09:00, whereas the single checks go by the exact time.
  expect(await list('2026-03-01')).toEqual([ready.id]);
  expect(await list('2026-03-01 23:00', null)).toEqual([ready.id]);
  // A day earlier neither has happened yet, so the two students change places.
  expect(await list('2026-02-28')).toEqual([failed.id]);
  expect(await list('2026-03-01', 99)).toEqual([]);
});

test('an internal test is asked for, here or in the past', async () => {
  const db = await emptySchool();
  const driver = await aDriver();
  expect(await answers(db, fileOf(driver))).toBe('internal');
  expect(await answers(db, fileOf(await aDriver({ didPassInternalTestInThePast: 1 })))).toBe('');
  expect(await db.loadLastInternalTestIdByStudentFileId(fileOf(driver))).toBe(0);
  const { id } = await passedInternal(fileOf(driver));
  expect(await db.loadLastInternalTestIdByStudentFileId(fileOf(driver))).toBe(id);
  // An internal test that was passed does not count as passing the driving test.
  expect(await db.isStudentPassedTest(fileOf(driver))).toBe(false);
});

test('candidates come sorted, with what their cards show', async () => {
  const db = await emptySchool();
  const [first, second] = [await aDriver({ lessonBalance: 60, internalTestBalance: 1 }), await aDriver()];
  for (const driver of [first, second]) await passedInternal(fileOf(driver));
  await aLesson({ fileId: fileOf(first), start: '2026-02-01 10:00', price: 100 });
  await aLesson({ fileId: fileOf(first), start: '2026-04-01 10:00', price: 50.5, status: 1 });
  await aReceipt({ studentId: first.id, start: '2026-02-01', sum: 30 });
  // An agreement without an end goes on.
  await db.query('UPDATE studentFileAgreements SET expirationDate = NULL');
  const load = (descOrder: number) =>
    db.loadTestCandidatesStudents(
      new Date(NOW * 1000),
      1,
      [
        { value: 1, descOrder: 0 },
        { value: 3, descOrder },
      ],
      [0, 1],
      [1],
    );
  // Only the direction of the second sort key changes between the two loads. That the order turns
  // round shows that the students are equal in the first key.
  expect((await load(0)).map(({ studentId }) => studentId)).toEqual([second.id, first.id]);
  // The booked lesson of April counts in the balance, 30 - 100 - 50.5 = -120.5, but not as the
  // last lesson. The two internal tests are the one in the file's opening balance and the one
  // passed here.
  expect((await load(1))[0]).toMatchObject({
    studentId: first.id,
    numOfLessons: 2.5,
    lastLessonDate: at('2026-02-01 10:00'),
    numOfInternalTest: 2,
    numOfTest: 0,
    vehicleDescription: 'לבנה',
    balanceWithResevartions: -120.5,
  });
});

test('students who passed, and those who still learn, by teacher', async () => {
  const db = await emptySchool();
  const learning = await aStudent({ file: { defaultTeacherId: 1 } });
  const passed = await aStudent({ file: { defaultTeacherId: 2 } });
  await aStudent({ file: { defaultTeacherId: 2, active: 0 } });
  await passedInternal(fileOf(learning));
  await aTest({ fileId: fileOf(passed), start: '2026-01-01 08:00', passed: 1, price: 1 });
  const counts = async (teachers: readonly number[] | 0) => [
    await db.loadPassedTestSuccesfulyStudentsCount(teachers, 0),
    await db.loadActiveAndWithoutPassedTestSuccesfulyStudentsCount(teachers, 0),
    await db.loadInActiveStudentsAndActiceWithPassedTestSuccesfulyStudentsCount(teachers, 0),
  ];
  // A 0 in place of the list asks for all teachers. The last count joins the inactive student and
  // the active one who passed, which makes 2; the student with only an internal test still counts
  // as learning.
  expect(await counts(0)).toEqual([1, 1, 2]);
  expect(await counts([1])).toEqual([0, 1, 0]);
  expect(await counts([2])).toEqual([1, 0, 2]);
});
