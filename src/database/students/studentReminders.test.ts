/*
 * Checks both reports on students to remind, each in a school of its own. Students are made who
 * differ in one respect, and the expected ids show which difference keeps someone out.
 */
import { expect, test } from 'vitest';
import { aLesson, aStudent, aTest, at, emptySchool } from '../../../test/school';

test('students who still learn but had nothing since a day', async () => {
  const db = await emptySchool();
  const student = (active = 1) => aStudent({ file: { active } });
  const [idle, inactive, booked, passed] = [await student(), await student(0), await student(), await student()];
  for (const { files } of [idle, inactive, booked, passed]) {
    await aLesson({ fileId: files.first()!.id, start: '2026-02-01 10:00', price: 100 });
  }
  // This lesson lies after the day asked about, so the student drops out of each status.
  await aLesson({ fileId: booked.files.first()!.id, start: '2026-03-20 10:00', status: 1 });
  // A passed test ends the learning, so this student isn't reported either.
  await aTest({ fileId: passed.files.first()!.id, start: '2026-02-02 10:00', passed: 1, price: 0 });
  // Only booked, so it moves lastEvent but leaves numLesson at 1 and the balance at -100.
  await aLesson({ fileId: idle.files.first()!.id, start: '2026-02-03 10:00', status: 1 });
  // Months count from 0, so this is 1 March.
  const since = new Date(2026, 2, 1);
  const idsOf = async (status: number) =>
    (await db.loadStudentsWithoutEvent(since, status)).map(({ studentId }) => studentId);
  expect(await idsOf(0)).toEqual([idle.id]);
  expect(await idsOf(1)).toEqual([inactive.id]);
  expect(await idsOf(2)).toEqual([idle.id, inactive.id]);
  const shown = { numLesson: 1, numTest: 0, lastEvent: at('2026-02-03 10:00') };
  expect((await db.loadStudentsWithoutEvent(since, 0))[0]).toMatchObject({ ...shown, balance: -100 });
  expect((await db.loadStudentsWithoutEventQuery(at('2026-03-01')))[0]).toMatchObject(shown);
});

test('students with a document dated before its threshold', async () => {
  const db = await emptySchool();
  const old = at('2024-01-01');
  const thresholds = {
    eyeDate: old,
    theoryDate: old,
    dmvDate: old,
    physicalDate: old,
    honestyDate: old,
    medicalDate: old,
    teoreticalCourseDate: old,
  };
  const eye = await aStudent({ file: { eyeDate: old }, person: { lastName: 'ב' } });
  // This date is kept with the student and the eye date with the file; both must be found.
  const honesty = await aStudent({ student: { honestyDate: old - 1 }, person: { lastName: 'א' } });
  // One second past the threshold is no longer reported.
  await aStudent({ file: { eyeDate: old + 1 } });
  const passed = await aStudent({ file: { eyeDate: old } });
  await aTest({ fileId: passed.files.first()!.id, start: '2026-02-02 10:00', passed: 1, price: 1 });
  const found = await db.loadStudentsExpiredDate(2, 'lastName', thresholds);
  expect(found.map(({ studentId }) => studentId)).toEqual([honesty.id, eye.id]);
  // An order other than firstName sorts by last name, and its text doesn't enter the SQL.
  expect(await db.loadStudentsExpiredDate(1, 'lastName; DROP TABLE students', thresholds)).toEqual([]);
});
