/*
 * Runs the managers of calendar items against a new school database and checks both the stored
 * rows and the events heard. Each test starts with one student file, and the factories below build
 * unsaved items around it. Events come later than the result of a save, so tests wait for expected
 * ones with `vi.waitFor` and let a timer turn pass before claiming that none came. The two imports
 * without a name load managers that the items reach through `getManager`.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { hear } from '../../test/heard';
import { aCharge, aLesson, aStudent, aTest, aTheory, emptySchool } from '../../test/school';
import { managerEvents } from '../core/events/managerEvents';
import type { Database } from '../database/Database';
import { Charge } from '../model/Charge';
import { Entry } from '../model/Entry';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import { Lecture } from '../model/Lecture';
import { Lesson } from '../model/Lesson';
import { Meeting } from '../model/Meeting';
import { StudentEntry } from '../model/StudentEntry';
import type { StudentFile } from '../model/StudentFile';
import { Test } from '../model/Test';
import { TestOtherStudents } from '../model/TestOtherStudents';
import { Theory } from '../model/Theory';
import { press } from '../platform/ui/testing';
import { chargesManager } from './ChargesManager';
import { lecturesManager } from './LecturesManager';
import { lessonsManager } from './LessonsManager';
import './MeetingsManager';
import { testOtherStudentsIncomesManager } from './TestOtherStudentsIncomesManager';
import { testsManager } from './TestsManager';
import './TestsOtherStudentsManager';
import { TestOtherStudentsIncome } from '../model/TestOtherStudentsIncome';
import { theorysManager } from './TheorysManager';

let db: Database;
let file: StudentFile;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  db = await emptySchool();
  file = (await aStudent()).files.first()!;
});

/**
 * A function, so that no two items share an entry. It lasts 2400 seconds, which is 40 minutes.
 */
const entry = () => new Entry({ start: 1_800_000_000, finish: 1_800_002_400, status: 1 });

/**
 * Returns a factory and not an item: the table of `test.each` is built when the module loads,
 * before `beforeEach` has set `file`.
 */
const ofStudent = (kind: new () => Lesson | Test | Theory | Charge) => () => {
  const item = new kind();
  item.studentEntry = new StudentEntry({ price: -20 });
  item.studentEntry.studentFile = file;
  item.studentEntry.entry = entry();
  return item;
};

/**
 * These kinds hold their entry directly, with no student entry between.
 */
const ofTeacher = (kind: new () => Meeting | Lecture | TestOtherStudents) => () => {
  const item = new kind();
  item.entry = entry();
  return item;
};

test.each<[string, () => CalendarItem]>([
  ['Lesson', ofStudent(Lesson)],
  ['Test', ofStudent(Test)],
  ['Theory', ofStudent(Theory)],
  ['Charge', ofStudent(Charge)],
  ['Meeting', ofTeacher(Meeting)],
  ['Lecture', ofTeacher(Lecture)],
  ['TestOtherStudents', ofTeacher(TestOtherStudents)],
])('a %s is announced as created, then as edited, each time after its caller knows', async (name, make) => {
  // The name is known only at run time; the cast merely gives the compiler one event type to work
  // with.
  const created = managerEvents[`${name}Created` as 'LessonCreated'];
  const heard = hear(created, managerEvents[`${name}Edited` as 'LessonEdited']);
  const item = make();
  const manager = item.getManager();
  await manager.save(item);
  expect(item.id).toBeGreaterThan(0);
  // Both this and the deletion save the item again, so one creation and two edits are expected
  // below.
  await manager.changeStatus(item, 2);
  await manager.deleteEntry(item);
  // The row is still there after the deletion, with status 2 and the mark 1.
  expect(await db.query('SELECT status, isDeleted FROM entries WHERE rowid = ?', [item.getEntry().id])).toMatchObject({
    rows: [[2, 1]],
  });
  await vi.waitFor(() => expect(heard).toHaveLength(3));
  expect(heard.map((event) => event.name)).toEqual([`${name}Created`, `${name}Edited`, `${name}Edited`]);
  // Only the first letter changes: `TestOtherStudents` is announced with `testOtherStudentsId` and
  // `testOtherStudents`.
  const property = name.charAt(0).toLowerCase() + name.slice(1);
  expect(heard[0]!.event).toMatchObject({ [`${property}Id`]: item.id, [property]: item });
  if (name === 'Charge') expect(heard[0]!.event.studentId).toBe(file.studentId);
});

test('the caller knows first', async () => {
  const heard = hear(managerEvents.LessonCreated);
  const lesson = await lessonsManager.saveLesson(ofStudent(Lesson)() as Lesson);
  // The save has resolved by now, yet no listener has run.
  expect(heard).toEqual([]);
  await vi.waitFor(() => expect(heard[0]!.event.lesson).toBe(lesson));
  await lessonsManager.saveLesson(ofStudent(Lesson)() as Lesson, { silent: true });
  // Gives a wrongly sent event the time to arrive; without the pause the count of 1 would prove
  // nothing.
  await new Promise((resolve) => setTimeout(resolve));
  expect(heard).toHaveLength(1);
});

test('settling stores the new status; only some kinds tell of it', async () => {
  const heard = hear(
    managerEvents.LessonEdited,
    managerEvents.TestEdited,
    managerEvents.TheoryEdited,
    managerEvents.ChargeEdited,
  );
  const options = { fileId: file.id, start: '2026-01-05 10:00', status: 1 };
  // Created one after another, so that the order by `rowid` below is the order of this list.
  const items = [await aLesson(options), await aTest(options), await aTheory(options), await aCharge(options)] as const;
  await lessonsManager.markAsDone(items[0]);
  await testsManager.markAsDone(items[1]);
  await theorysManager.cancel(items[2]);
  await chargesManager.cancel(items[3]);
  // `markAsDone` stores 2 and `cancel` stores 3, for two items each.
  expect(await db.values('SELECT status FROM entries ORDER BY rowid')).toEqual([2, 2, 3, 3]);
  // All four were changed, but the test and the charge send no event.
  await vi.waitFor(() => expect(heard.map(({ name }) => name)).toEqual(['LessonEdited', 'TheoryEdited']));
});

test('a change that could not be stored is undone in memory', async () => {
  const lesson = await aLesson({ fileId: file.id, start: '2026-01-05 10:00', status: 1 });
  // The trigger makes each update of an entry fail, so the error comes when the new value is
  // already set in memory.
  await db.query(`CREATE TRIGGER refuse BEFORE UPDATE ON entries BEGIN SELECT RAISE(ABORT, 'refused'); END`);
  await expect(lessonsManager.changeStatus(lesson, 2)).rejects.toThrow('refused');
  await expect(lessonsManager.deleteEntry(lesson)).rejects.toThrow('refused');
  // Both changes were taken back: the status is 1 again and not 2, and the mark is 0.
  expect(lesson.getEntry()).toMatchObject({ status: 1, isDeleted: 0 });
});

test('tests without students stand one after another, internal ones without a category', async () => {
  const heard = hear(managerEvents.TestCreated);
  const start = new Date('2026-03-01 08:00');
  // Each test begins where the one before ends: with 45 minutes from 08:00 the starts are 08:00,
  // 08:45 and 09:30. The last one is returned.
  const last = await testsManager.createEntry(start, { count: 3, duration: 45, licenseCategory: 2, comment: 'חניון' });
  const tests = await testsManager.loadEntries({ associations: { studentEntry: { associations: { entry: {} } } } });
  expect([...tests].map((made) => made.getEntry().getTimeTextForCalendar())).toEqual([
    '08:00-08:45',
    '08:45-09:30',
    '09:30-10:15',
  ]);
  // `getAt` counts from zero, so 2 is the third test.
  expect(last).toMatchObject({ id: tests.getAt(2)!.id, licenseCategory: 2, passed: 2 });
  expect(last.studentEntry).toMatchObject({ studentFileId: 0, teacherId: 0, price: 0, entry: { comment: 'חניון' } });
  await vi.waitFor(() => expect(heard).toHaveLength(3));

  const internal = await testsManager.createNextApplicableEntryForStudent(file, start, {
    isInternal: true,
    licenseCategory: 2,
  });
  // Category 2 was asked for, but an internal test is stored with 0.
  expect(internal.entries[0]).toMatchObject({ isInternal: 1, licenseCategory: 0 });
  expect(internal.entries[0]!.getDuration()).toBe(30);
  const theory = await theorysManager.createNextApplicableEntryForStudent(file, start);
  expect(theory.entries[0]!.getDurationTextForCalendar()).toBe(40);
});

test("the teacher chooses a test's result from a list", async () => {
  const taken = await aTest({ fileId: file.id, start: '2026-01-05 10:00', passed: 0 });
  const changed = testsManager.promptUserToChangeTestResult(taken);
  // The list may not be open yet, so the press is tried again until it succeeds.
  await vi.waitFor(() => press('לא ידוע'));
  await changed;
  expect(await db.values('SELECT passed FROM tests')).toEqual([2]);
});

test('lectures are billed together and tell no one', async () => {
  const heard = hear(managerEvents.LectureEdited);
  const lectures = [];
  // Each lecture is saved first, so that the joint save below updates stored rows.
  for (let i = 0; i < 3; i++) lectures.push(await lecturesManager.save(ofTeacher(Lecture)() as Lecture));
  for (const lecture of lectures) lecture.incomeId = 9;
  await lecturesManager.saveLectures(lectures);
  expect(await lecturesManager.checkingIfIncomeIsLecture(9)).toBe(true);
  expect(await db.values('SELECT incomeId FROM lectures')).toEqual([9, 9, 9]);
  // Waits a timer turn, as silence can be shown only after events had their chance.
  await new Promise((resolve) => setTimeout(resolve));
  expect(heard).toEqual([]);
});

test("the income of another school's test is the first that paid for it", async () => {
  const incomes = testOtherStudentsIncomesManager;
  // Stored through the model and before `init`, so the manager can know of it only by loading it.
  await new TestOtherStudentsIncome({ testOtherStudentsId: 5, incomeId: 0 }).save();
  await incomes.init();
  // A record with no income yet answers 0, while a test without a record answers undefined.
  expect([incomes.getIncomeIdByTestOtherStudentsId(5), incomes.getIncomeIdByTestOtherStudentsId(6)]).toEqual([
    0,
    undefined,
  ]);
  const paid = await incomes.save(new TestOtherStudentsIncome({ testOtherStudentsId: 5, incomeId: 11 }));
  await incomes.save(new TestOtherStudentsIncome({ testOtherStudentsId: 5, incomeId: 12 }));
  // The record with 0 is older but gives way to a real income, and 11 was saved before 12.
  expect(incomes.getIncomeIdByTestOtherStudentsId(5)).toBe(11);
  paid.incomeId = 13;
  await incomes.save(paid);
  // Once the record with 11 has moved to 13, the income 12 is the first.
  expect(incomes.getIncomeIdByTestOtherStudentsId(5)).toBe(12);
  // Saving `paid` again changed its record and added none: the three are those with 0, 13 and 12.
  expect(incomes.getTestOtherStudentsIncomes().getCount()).toBe(3);
});
