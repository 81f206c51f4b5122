/*
 * Runs the queries behind the student lists and reports on small schools and compares their rows
 * with values worked out by hand. Each test opens an empty school first, then saves students,
 * files, lessons and tests through the helpers, and reads them back through the database methods.
 * As a test's school holds nothing but its own records, the expected lists are mostly complete,
 * and a changed condition in the SQL shows as a missing or extra row.
 */
import { expect, test } from 'vitest';
import { aLesson, aStudent, aTeacher, aTest, at, aVehicle, emptySchool } from '../../../test/school';
import { StudentFile } from '../../model/StudentFile';
import { addDays, fromSeconds, toSeconds } from '../../platform/DateUtils';

test('students without events or lessons, and lessons by weeks', async () => {
  const db = await emptySchool();
  // `never` stays without any entry, `busy` gets all the lessons and the test below, and `left`
  // must stay out of the lists because its file is inactive.
  const [never, busy, left] = [
    await aStudent({ person: { firstName: 'אבי' } }),
    await aStudent({ person: { firstName: 'בני' } }),
    await aStudent({ person: { firstName: 'גדי' }, file: { active: 0 } }),
  ];
  const fileId = busy.files.first()!.id;
  const week = 7 * 86_400;
  const first = at('2026-02-01');
  await aLesson({ fileId, start: first, teacherId: 1 });
  // Status 1 makes an event, so it moves lastEvent and fills week4, yet numLesson counts just one
  // of the two lessons that are events.
  await aLesson({ fileId, start: first + 3 * week, teacherId: 2, status: 1 });
  // Status 3 is no event: this lesson neither fills week2 nor keeps `busy` off the list for a
  // range that ends exactly at its start.
  await aLesson({ fileId, start: first + week, teacherId: 1, status: 3 });
  await aTest({ fileId, start: first + 2 * week, passed: 0 });

  const names = (rows: { studentId: number }[]) => rows.map(({ studentId }) => studentId);
  expect(await db.loadStudentsWithoutEventQuery(first)).toMatchObject([{ studentId: never.id, lastEvent: 0 }]);
  // The last event starts at this very moment, and what counts is a later start, so `busy` is
  // listed now. toMatchObject ignores fields not named here but does require the same number of
  // rows.
  expect(await db.loadStudentsWithoutEventQuery(first + 3 * week)).toMatchObject([
    { studentId: never.id },
    { studentId: busy.id, numLesson: 1, numTest: 1, numInternalTest: 0, lastEvent: first + 3 * week },
  ]);
  // Both ends belong to the range: a lesson exactly at `first` keeps `busy` out, and a range from
  // one second later no longer meets it.
  expect(names(await db.loadStudentsWithoutLessonQuery(first, first + week))).toEqual([never.id]);
  expect(names(await db.loadStudentsWithoutLessonQuery(first + 1, first + week))).toEqual([never.id, busy.id]);
  expect(names(await db.loadStudentsWithoutEventQuery(first))).not.toContain(left.id);

  // Each week ends one second before the next begins, so the lesson at first + 3 * week falls in
  // week4 alone.
  const weeks = [0, 1, 2, 3].map((i) => ({ start: first + i * week, end: first + (i + 1) * week - 1 }));
  const ofWeeks = { 0: weeks[0]!, 1: weeks[1]!, 2: weeks[2]!, 3: weeks[3]! };
  const row = { firstName: 'בני', lastName: 'לוי', week1: 1, week2: 0, week3: 0 };
  // Null sets no limit on teachers, so the lessons of teachers 1 and 2 both count.
  expect(await db.lessonsPerStudentByWeeks(ofWeeks, null, [0, 1])).toEqual([{ ...row, week4: 1, count: 2 }]);
  expect(await db.lessonsPerStudentByWeeks(ofWeeks, [1], null)).toEqual([{ ...row, week4: 0, count: 1 }]);
  // An empty list chooses nobody, unlike null.
  expect(await db.lessonsPerStudentByWeeks(ofWeeks, [], null)).toEqual([]);
});

test('report rows of students: by kind, order, and what they owe', async () => {
  const db = await emptySchool();
  const [teacher, vehicle] = [await aTeacher(), await aVehicle()];
  const file = { defaultTeacherId: teacher.id, defaultVehicleId: vehicle.id };
  // The names make the orders differ: by last name `learning` comes first, by first name `passed`.
  // The events on 1 and 2 January put `passed` first by lastEvent.
  const passed = await aStudent({ file, person: { firstName: 'אבי', lastName: 'ת' } });
  const learning = await aStudent({ file, person: { firstName: 'בני', lastName: 'א', nickName: 'בן' } });
  await aTest({ fileId: passed.files.first()!.id, start: '2026-01-01', passed: 1, price: 265 });
  await aLesson({ fileId: learning.files.first()!.id, start: '2026-01-02', price: 100 });

  const ids = ({ rows, total }: { rows: { studentId: number }[]; total: number | null }) => [
    ...rows.map(({ studentId }) => studentId),
    total,
  ];
  const list = (kind: number, order = 1) => db.loadStudentsListForReport([0, 1], 0, kind, order, null).then(ids);
  expect(await list(0)).toEqual([learning.id, passed.id, 1]);
  expect(await list(0, 2)).toEqual([passed.id, learning.id, 1]);
  expect(await list(0, 3)).toEqual([passed.id, learning.id, 1]);
  // The total is given for kind 0 alone, so it is null even where the list holds a student who
  // passed.
  expect([await list(1), await list(2)]).toEqual([
    [learning.id, null],
    [passed.id, null],
  ]);
  const data = (kind: number, order = 0) =>
    db.loadStudentDataConcentrationForReport([teacher.id], [vehicle.id], kind, order).then(ids);
  expect(await data(0, 1)).toEqual([passed.id, learning.id, 1]);
  expect([await data(1), await data(2), await data(3)]).toEqual([
    [null],
    [learning.id, passed.id, null],
    [learning.id, null],
  ]);

  // With a second licence, the student is in the list twice, but among those who passed once, as in the summary.
  const second = await new StudentFile({ ...file, studentId: passed.id }).save();
  await aTest({ fileId: second.id, start: '2026-02-01', passed: 1, price: 265 });
  // Rows are courses, so `passed` appears once for each file, while the total counts distinct
  // students and stays 1.
  expect(await list(0)).toEqual([
    learning.id,
    passed.id,
    passed.id,
    await db.loadPassedTestSuccesfulyStudentsCount(0, 0),
  ]);
});

test("the ministry's list holds who has yet to begin, and nobody who stopped long ago", async () => {
  const db = await emptySchool();
  const [fresh, stopped, learning] = [await aStudent(), await aStudent(), await aStudent()];
  await aLesson({ fileId: stopped.files.first()!.id, start: '2001-01-01' });
  // The limit of 24 months is reckoned from today, so this date must be too; a fixed one would
  // drop out of the list in time.
  await aLesson({ fileId: learning.files.first()!.id, start: toSeconds(addDays(new Date(), -1)) });
  const { rows } = await db.loadStudentsForBroshReport('0,1', 0, 1, [], 24, null);
  expect(rows.map(({ studentId }) => studentId)).toEqual([fresh.id, learning.id]);
});

test('every list counts what a student brought along as the card does', async () => {
  const db = await emptySchool();
  const { id, files } = await aStudent({ file: { lessonBalance: 100, testBalance: 2, internalTestBalance: 1 } });
  const fileId = files.first()!.id;
  await aLesson({ fileId, start: '2026-02-01', price: 100 });
  await aTest({ fileId, start: '2026-02-02', passed: 0 });
  // One lesson and a lessonBalance of 100 make 1 + 2.5 = 3.5, so 40 of that balance count as a
  // lesson. One test and testBalance 2 make 3; no internal test and internalTestBalance 1 make 1.
  const [numLesson, numTest, numInternalTest] = [3.5, 3, 1];
  const after = at('2026-03-01');

  expect(await db.loadStudentLessonCount([2], id)).toBe(numLesson);
  expect(await db.loadCountsOfStudents([id], [2])).toMatchObject([
    { numOfLessons: numLesson, numOfTests: numTest, numOfInternalTests: numInternalTest },
  ]);
  expect(await db.loadStudentsWithoutEventQuery(after)).toMatchObject([{ numLesson, numTest, numInternalTest }]);
  expect(await db.loadStudentsWithoutEvent(fromSeconds(after), 0)).toMatchObject([{ numLesson, numTest }]);
  expect((await db.loadStudentsListForReport([0], 0, 0, 1, null)).rows).toMatchObject([{ numLesson, numTest }]);
  expect(await db.loadDataStudentsNegBalance([0])).toMatchObject([{ numLesson }]);
  expect(await db.loadTestsForReport([0], [0], null)).toMatchObject([{ numLesson }]);
});

test('tests that wait for a student are in the mailed list of any vehicle and teacher, until one is chosen', async () => {
  const db = await emptySchool();
  const fileId = (await aStudent()).files.first()!.id;
  const waiting = await aTest({ fileId: 0, start: '2026-03-01 08:00' });
  // A teacher is already set here, and the lists below ask for teacher 1, so this test must be in
  // neither.
  await aTest({ fileId: 0, start: '2026-03-01 08:00', teacherId: 2 });
  const taken = await aTest({ fileId, start: '2026-03-01 09:00', vehicleId: 1, teacherId: 1 });
  const of = async (vehicleId: number) =>
    (await db.loadTestsForReport([vehicleId], [1], null)).map(({ testId }) => testId);
  expect(await of(1)).toEqual([waiting.id, taken.id]);
  expect(await of(2)).toEqual([waiting.id]);
});

test('balances at a date: debts, and if wanted what is left and who owes nothing', async () => {
  const db = await emptySchool();
  const teacher = await aTeacher();
  const file = { defaultTeacherId: teacher.id };
  // A debt is an existingBalance below 0, and the report turns the sign round: -100.5 is shown as
  // 100.5, and 30 as -30.
  const student = (firstName: string, existingBalance: number, active = 1) =>
    aStudent({
      file: { ...file, active },
      student: { existingBalance },
      person: { firstName, lastName: 'א', nickName: 'בן' },
    });
  const late = await student('אבי', 0);
  await student('בני', -100.5);
  await student('גדי', 30);
  await student('דני', -1, 0);
  await aLesson({ fileId: late.files.first()!.id, start: '2026-01-02', price: 265 });

  // `show` holds, in this order, credit, zero, active and inactive. Date reads a text without a
  // time as UTC; the dates used lie far enough from the lesson of 2 January for the time zone not
  // to matter.
  const found = async (order: string, date: string, ...show: [boolean, boolean, boolean, boolean]) => {
    const rows = await db.loadStudentsForNegBalanceReport([teacher.id], new Date(date), order, ...show);
    return rows.map(({ name, balance }) => `${name} ${balance}`);
  };
  const [avi, benny, gadi, danny] = ['אבי (בן) א 265', 'בני (בן) א 100.5', 'גדי (בן) א -30', 'דני (בן) א 1'];
  expect(await found('balance', '2026-01-03', false, false, true, true)).toEqual([avi, benny, danny]);
  expect(await found('firstName', '2026-01-03', true, false, true, false)).toEqual([avi, benny, gadi]);
  // On 1 January the lesson is not charged yet, so the balance is 0, and the row is there because
  // zero was asked for.
  expect(await found('firstName', '2026-01-01', false, true, true, false)).toEqual(['אבי (בן) א 0', benny]);
  // Text that is no known sort column gives the order by last name. With active students left out,
  // just the inactive one remains.
  expect(await found('lastName; DROP TABLE people', '2026-01-03', true, true, false, true)).toEqual([danny]);
});

test('the mailed debts name the teacher and the vehicle that the list of students shows', async () => {
  const db = await emptySchool();
  const [first, second] = [await aTeacher(), await aTeacher()];
  const [mazda, kia] = [await aVehicle({ description: 'מאזדה' }), await aVehicle({ description: 'קיה' })];
  await db.query("UPDATE people SET firstName = 'דנה', nickName = 'דנדן' WHERE rowid = ?", [first.personId]);
  // Each student gets three files, the oldest inactive. With 1, the second file is the first
  // active one and gives `first` and `mazda`; with 0, it is the third, with `second` and `kia`.
  for (const firstIsActive of [1, 0]) {
    const files = [
      { active: 0, defaultTeacherId: second.id, defaultVehicleId: kia.id },
      { active: firstIsActive, defaultTeacherId: first.id, defaultVehicleId: mazda.id },
      { active: 1, defaultTeacherId: second.id, defaultVehicleId: kia.id },
    ];
    const { id: studentId } = await aStudent({ file: files[0]!, student: { existingBalance: -1 } });
    for (const file of files.slice(1)) await new StudentFile({ ...file, studentId }).save();
  }
  const students = await db.loadStudentsByConfig({
    associations: {
      studentFile: { associations: { teacher: { associations: { person: {} } }, vehicle: {} } },
    },
  });
  const shown = Array.from(students, (student) => [student.getDefaultTeacher(), student.getVehicle()]);
  const rows = await db.loadStudentsForNegBalanceReport([0], new Date(), 'lastName', false, false, true, true);
  expect(rows.map(({ teacher, vehicle }) => [teacher, vehicle])).toEqual(shown);
  // The values are fixed as well, since both sources could agree on the same wrong file.
  expect(shown).toEqual([
    ['דנה (דנדן) לוי', 'מאזדה'],
    ['מורה לוי', 'קיה'],
  ]);
});

test('message templates are stored once, and keep what the school wrote', async () => {
  const db = await emptySchool();
  await db.loadMessages({ a: 'one' });
  await db.query("UPDATE messages SET value = 'ours'");
  // The texts passed in are defaults: `a` is stored already and keeps 'ours', while `b` is new and
  // is added.
  const messages = await db.loadMessages({ a: 'one', b: 'two' });
  expect([...messages.values()].map(({ key, value }) => [key, value])).toEqual([
    ['a', 'ours'],
    ['b', 'two'],
  ]);
  expect((await db.loadMessages({ a: 'one', b: 'two' })).get('b')?.id).toBe(messages.get('b')?.id);
});
