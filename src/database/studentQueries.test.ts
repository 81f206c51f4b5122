/*
 * Runs the queries behind student lists, reports and message templates against an empty school
 * that each test fills with a few rows. The expected values rest on exact seconds, on statuses and
 * on the alphabetical order of the Hebrew names, so a change to the data set up at the top of a
 * test shifts several expectations below it.
 */
import { expect, test } from 'vitest';
import { aLesson, aStudent, aTeacher, aTest, at, aVehicle, emptySchool } from '../../test/school';

test('students without events or lessons, and lessons by weeks', async () => {
  const db = await emptySchool();
  const [never, busy, left] = [
    await aStudent({ person: { firstName: 'אבי' } }),
    await aStudent({ person: { firstName: 'בני' } }),
    await aStudent({ person: { firstName: 'גדי' }, file: { active: 0 } }),
  ];
  // Only this student gets events: a lesson in the first week, a lesson of status 3 in the second,
  // a failed test in the third and a lesson of status 1 in the fourth.
  const fileId = busy.files.first()!.id;
  const week = 7 * 86_400;
  const first = at('2026-02-01');
  await aLesson({ fileId, start: first, teacherId: 1 });
  await aLesson({ fileId, start: first + 3 * week, teacherId: 2, status: 1 });
  await aLesson({ fileId, start: first + week, teacherId: 1, status: 3 });
  await aTest({ fileId, start: first + 2 * week, passed: 0 });

  const names = (rows: { studentId: number }[]) => rows.map(({ studentId }) => studentId);
  expect(await db.loadStudentsWithoutEventQuery(first)).toMatchObject([{ studentId: never.id, lastEvent: 0 }]);
  // The moment equals the start of the last lesson, and the student is listed all the same. That
  // lesson sets lastEvent but isn't counted, nor is the one of status 3, which leaves numLesson at
  // 1.
  expect(await db.loadStudentsWithoutEventQuery(first + 3 * week)).toMatchObject([
    { studentId: never.id },
    { studentId: busy.id, numLesson: 1, numTest: 1, numInternalTest: 0, lastEvent: first + 3 * week },
  ]);
  // The lesson at the very first second counts, so the start of the span is included.
  expect(names(await db.loadStudentsWithoutLessonQuery(first, first + week))).toEqual([never.id]);
  // One second later that lesson is outside, and the one at first + week has status 3 and doesn't
  // count, so the student appears.
  expect(names(await db.loadStudentsWithoutLessonQuery(first + 1, first + week))).toEqual([never.id, busy.id]);
  expect(names(await db.loadStudentsWithoutEventQuery(first))).not.toContain(left.id);

  // Each week ends a second before the next begins, so no lesson can fall into two.
  const weeks = [0, 1, 2, 3].map((i) => ({ start: first + i * week, end: first + (i + 1) * week - 1 }));
  const ofWeeks = { 0: weeks[0]!, 1: weeks[1]!, 2: weeks[2]!, 3: weeks[3]! };
  const row = { firstName: 'בני', lastName: 'לוי', week1: 1, week2: 0, week3: 0 };
  expect(await db.lessonsPerStudentByWeeks(ofWeeks, null, [0, 1])).toEqual([{ ...row, week4: 1, count: 2 }]);
  // Restricted to teacher 1, the lesson of teacher 2 in the fourth week drops out and the count
  // goes from 2 to 1.
  expect(await db.lessonsPerStudentByWeeks(ofWeeks, [1], null)).toEqual([{ ...row, week4: 0, count: 1 }]);
  // An empty list matches nobody, whereas null sets no limit.
  expect(await db.lessonsPerStudentByWeeks(ofWeeks, [], null)).toEqual([]);
});

test('report rows of students: by kind, order, and what they owe', async () => {
  const db = await emptySchool();
  const [teacher, vehicle] = [await aTeacher(), await aVehicle()];
  const file = { defaultTeacherId: teacher.id, defaultVehicleId: vehicle.id };
  const passed = await aStudent({ file, person: { firstName: 'אבי', lastName: 'ת' } });
  const learning = await aStudent({ file, person: { firstName: 'בני', lastName: 'א', nickName: 'בן' } });
  await aTest({ fileId: passed.files.first()!.id, start: '2026-01-01', passed: 1, price: 265 });
  await aLesson({ fileId: learning.files.first()!.id, start: '2026-01-02', price: 100 });

  const ids = ({ rows, total }: { rows: { studentId: number }[]; total: number | null }) => [
    ...rows.map(({ studentId }) => studentId),
    total,
  ];
  const teachers = [0, teacher.id];
  // Vehicle 0 stands for any vehicle, and the 1 at the end is the total, which comes with kind 0
  // alone.
  expect(ids(await db.loadStudentsListForReport(teachers, 0, 0, 1, null))).toEqual([passed.id, 1]);
  expect(ids(await db.loadStudentsListForReport(teachers, vehicle.id, 1, 1, null))).toEqual([learning.id, null]);
  // Kind 9 is unknown and so holds every course; order 2 sorts by last name, which puts א before
  // ת.
  expect(ids(await db.loadStudentDataConcentrationForReport(teachers, [vehicle.id], 9, 2))).toEqual([
    learning.id,
    passed.id,
    null,
  ]);

  const owed = (date: string, ...show: [boolean, boolean, boolean, boolean]) =>
    db.loadStudentsForNegBalanceReport([teacher.id], new Date(date), 'firstName', ...show);
  const debts = await owed('2026-01-03', true, true, true, true);
  expect(debts.map(({ name, balance }) => [name, balance])).toEqual([
    ['אבי ת', 265],
    ['בני (בן) א', 100],
  ]);
  // At noon on the first the test has been held, but the lesson of the second isn't owed yet.
  expect(await owed('2026-01-01 12:00', true, true, true, true)).toHaveLength(1);
  // Each student has either paid the fee or not, so with both choices off nobody is left.
  expect(await owed('2026-01-03', true, true, false, false)).toEqual([]);
});

test('message templates are stored once, and keep what the school wrote', async () => {
  const db = await emptySchool();
  await db.loadMessages({ a: 'one' });
  // Stands for a school that has edited the text; the next load must add b and leave this one
  // alone.
  await db.query("UPDATE messages SET value = 'ours'");
  const messages = await db.loadMessages({ a: 'one', b: 'two' });
  expect([...messages.values()].map(({ key, value }) => [key, value])).toEqual([
    ['a', 'ours'],
    ['b', 'two'],
  ]);
  // The same id shows that a further load found the stored row instead of writing another.
  expect((await db.loadMessages({ a: 'one', b: 'two' })).get('b')?.id).toBe(messages.get('b')?.id);
});
