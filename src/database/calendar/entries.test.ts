/*
 * Checks the calendar queries against a new school: what fills a week, what a student card loads,
 * which lessons overlap and how lessons and tests are tallied. Every test calls emptySchool before
 * the helpers, which store their records without being handed a database. Many of the stored rows
 * are near misses, alike but for one property, so a count that is off points to the condition that
 * slipped.
 */
import { expect, test } from 'vitest';
import {
  aCharge,
  aLesson,
  anAgreement,
  aStudent,
  aTest,
  aTheory,
  at,
  aVehicle,
  emptySchool,
} from '../../../test/school';
import { Entry } from '../../model/Entry';
import { Meeting } from '../../model/Meeting';

test('the week of one student shows what takes the student, the teacher or the vehicle', async () => {
  const db = await emptySchool();
  const [mine, other] = [await aStudent(), await aStudent()];
  const [fileId, otherFile] = [mine.files.first()!.id, other.files.first()!.id];
  const start = '2026-03-02 10:00';
  // Each of the three qualifies by one reason alone: the student's own file, then teacher 1, then
  // vehicle 1. The 9s match nothing that is asked for.
  const lessons = [
    await aLesson({ fileId, start, teacherId: 9, vehicleId: 9 }),
    await aLesson({ fileId: otherFile, start, teacherId: 1, vehicleId: 9, status: 1 }),
    await aLesson({ fileId: otherFile, start, teacherId: 9, vehicleId: 1 }),
  ];
  // These three must stay out: the first shares nobody with the request, the second has status 3,
  // which is not a booked one, and the third lies a week later.
  await aLesson({ fileId: otherFile, start, teacherId: 9, vehicleId: 9 });
  await aLesson({ fileId, start, teacherId: 1, vehicleId: 1, status: 3 });
  await aLesson({ fileId, start: '2026-03-09 10:00', teacherId: 1, vehicleId: 1 });
  for (const teacherId of [1, 2]) {
    const meeting = new Meeting({ teacherId });
    meeting.entry = new Entry({ start: at(start), status: 1 });
    await db.saveMeeting(meeting);
  }
  const week = {
    studentId: mine.id,
    teacherId: 1,
    vehicleId: 1,
    start: new Date(2026, 2, 1),
    finish: new Date(2026, 2, 8),
  };
  const shown = await db.loadLessonsForWeeklySchedulingView({
    ...week,
    loadConfig: { associations: { studentEntry: {} } },
  });
  expect([...shown].map(({ id }) => id)).toEqual(lessons.map(({ id }) => id));
  expect((await db.loadMeetingsForWeeklySchedulingView({ ...week, loadConfig: {} })).getCount()).toBe(1);
  expect((await db.loadLecturesForWeeklySchedulingView({ ...week, loadConfig: {} })).getCount()).toBe(0);
  expect((await db.loadTestsOtherStudentsForWeeklySchedulingView({ ...week, loadConfig: {} })).getCount()).toBe(0);
});

test('a student card holds the items of each kind from all files', async () => {
  const db = await emptySchool();
  const student = await aStudent();
  const fileId = student.files.first()!.id;
  await aLesson({ fileId, start: '2026-03-01' });
  await aTest({ fileId, start: '2026-03-01' });
  await aTheory({ fileId, start: '2026-03-01' });
  await aCharge({ fileId, start: '2026-03-01' });
  const config = { associations: { studentEntry: { associations: { entry: {} } } } };
  // All four loads share this object, so a load that wrote its ids into it would narrow the next
  // one; the copy as text shows that none does.
  const before = JSON.stringify(config);
  for (const load of [
    'loadLessonsByStudentId',
    'loadTestsByStudentId',
    'loadTheoriesByStudentId',
    'loadChargesByStudentId',
  ] as const) {
    expect((await db[load](student.id, config)).getCount(), load).toBe(1);
    // An id without files finds no items, and that must load nothing instead of everything.
    expect((await db[load](student.id + 1, config)).getCount(), load).toBe(0);
  }
  expect(JSON.stringify(config)).toBe(before);
});

test('lessons that overlap, and those of the same day', async () => {
  const db = await emptySchool();
  const fileId = (await aStudent()).files.first()!.id;
  const { studentEntryId } = await aLesson({
    fileId,
    start: '2026-03-01 10:00',
    teacherId: 1,
    vehicleId: 1,
    status: 1,
  });
  const ofVehicle = (from: string, to: string, edited: number | null = null) =>
    db.testLessonTimeForCalendarWithSameVehicle(edited, 1, at(`2026-03-01 ${from}`), at(`2026-03-01 ${to}`));
  // The lesson lasts from 10:00 to 10:40. 10:39 shares its last minute and counts, while a period
  // that ends at 10:00 or begins at 10:40 only touches it and does not.
  expect(await ofVehicle('10:39', '11:00')).toBe(1);
  expect(await ofVehicle('10:10', '10:20')).toBe(1);
  expect(await ofVehicle('09:20', '10:00')).toBe(0);
  expect(await ofVehicle('10:40', '11:20')).toBe(0);
  expect(await ofVehicle('10:00', '10:40', studentEntryId)).toBe(0);
  const [start, finish] = [at('2026-03-01 09:50'), at('2026-03-01 10:30')];
  expect(await db.testLessonTimeForCalendar(null, 1, 1, start, finish)).toBe(1);
  // Vehicle 1 still matches, but teacher 2 does not; both have to.
  expect(await db.testLessonTimeForCalendar(null, 1, 2, start, finish)).toBe(0);

  // Both ends of the day are included in the search, so the last second is the one before
  // midnight.
  const day = [at('2026-03-01'), at('2026-03-02') - 1] as const;
  expect(await db.loadTimeOfLessonForStudentInDay(null, fileId, ...day)).toBe(at('2026-03-01 10:00'));
  expect(await db.loadTimeOfLessonForStudentInDay(studentEntryId, fileId, ...day)).toBe(0);
});

test('tallies count what was done, and what the student brought along', async () => {
  const db = await emptySchool();
  const student = await aStudent({ file: { lessonBalance: 100, testBalance: 1, internalTestBalance: 2 } });
  const { id: fileId } = student.files.first()!;
  const { id: vehicleId } = await aVehicle();
  const lesson = { fileId, vehicleId, minutes: 60 };
  await aLesson({ ...lesson, start: '2026-03-01 08:00' });
  await aLesson({ ...lesson, start: '2026-03-01 10:00', status: 4 });
  await aLesson({ ...lesson, start: '2026-03-02 10:00', status: 1 });
  await aTest({ fileId, vehicleId, start: '2026-03-01 12:00', passed: 0 });
  await aTest({ fileId, vehicleId, start: '2026-03-01 13:00', passed: 1, isInternal: 1 });

  // 100 minutes brought along at 40 a lesson make 2.5, and the lesson done adds 1 although it
  // lasts 60 minutes. Asking for status 1 or 4 as well adds one more lesson, hence 4.5.
  expect(await db.loadStudentLessonCount([2], student.id)).toBe(3.5);
  expect(await db.loadStudentLessonCount([2, 1], student.id)).toBe(4.5);
  expect(await db.loadLessonCountsOfFiles([fileId], [2, 4])).toEqual(new Map([[fileId, 4.5]]));
  expect(await db.loadNumberOfLessonsForStudentFile(fileId, true)).toBe(4.5);
  expect(await db.loadNumberOfLessonMinutesForStudent(student.id, false)).toBe(160);
  expect(await db.loadStudentTestCount([2], student.id)).toBe(2);
  expect(await db.loadStudentInternalTestCount([2], student.id)).toBe(3);
  expect(await db.loadStudentTheoryCount([2], student.id)).toBe(0);

  // Later than all entries of that day: the day counts, not the moment. The lesson with status 4
  // is not among the 60 minutes.
  const day = new Date(2026, 2, 1, 17);
  expect(await db.getNumberOfLessonMinutesInDayForVehicle(vehicleId, day)).toBe(60);
  expect(await db.getNumberOfInternalTestsInDayForVehicle(vehicleId, day)).toBe(1);
  expect(await db.getNumberOfExternalTestsInDayForVehicle(vehicleId, day)).toBe(1);
  expect(await db.getNumberOfLessonMinutesInDayForVehicle(vehicleId, new Date(2026, 2, 3))).toBe(0);
});

test('an agreement without a length of its lessons divides nothing by 0', async () => {
  const db = await emptySchool();
  const { id: agreementId } = await anAgreement({ agreementType: 1, lessonDuration: 0 });
  const student = await aStudent({ agreementId, file: { lessonBalance: 80 } });
  // With no length agreed, 40 minutes stand in: 80 / 40 = 2.
  expect(await db.loadStudentLessonCount([2], student.id)).toBe(2);
});
