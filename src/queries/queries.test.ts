/*
 * Drives the queries as a user would: each test fills an empty school, opens a screen by an event
 * or its menu, and checks what is shown, saved as a setting or stored in the database. The
 * teacher, vehicle and two students are made anew before each test and shared through variables,
 * as is the navigation once the screens are started. Screens and dialogs appear asynchronously, so
 * the steps wait for what they need before they act on it.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { aLesson, aStudent, aTeacher, aTest, at, aVehicle, emptySchool } from '../../test/school';
import { acknowledge, arrives, openScreen, rowsOf, startScreens, tapRow } from '../../test/screens';
import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import { UserError } from '../core/UserError';
import type { database } from '../database/Database';
import { messagesManager } from '../managers/MessagesManager';
import { settingsManager } from '../managers/SettingsManager';
import { studentsManager } from '../managers/StudentsManager';
import type { Student } from '../model/Student';
import { addDays, toSeconds } from '../platform/DateUtils';
import { formatDate } from '../platform/formatDate';
import * as handOff from '../platform/phone/handOff';
import { isMasked, type NavigationView } from '../platform/ui';
import { press, seen } from '../platform/ui/testing';
import type { Screen } from '../ui/Screen';

// With `spy` the functions stay real but record their calls; a test replaces just the one it must
// not really run.
vi.mock('../platform/phone/handOff', { spy: true });

let db: typeof database;
let navigation: NavigationView;
let fileId: number;
let dan: Student;
let course: { teacherId: number; vehicleId: number };

/**
 * Stored as bare digits, while the dialogs show them with hyphens, which is what the tests look
 * for. Only the first student gets them.
 */
const phones = { cellPhone: '0501111111', workPhone: '0502222222' };
/**
 * In seconds, as the entries hold their start: 9 * 3600 = 32400 seconds are added to what
 * `addDays` gives.
 */
const yesterday = toSeconds(addDays(new Date(), -1)) + 9 * 3600;

// The teacher and the vehicle come first because the students' files refer to their ids. `course`
// holds the same ids, to be spread into lessons and tests.
beforeEach(async () => {
  db = await emptySchool();
  const [teacher, vehicle] = [await aTeacher(), await aVehicle({ description: 'מאזדה' })];
  course = { teacherId: teacher.id, vehicleId: vehicle.id };
  const file = { active: 1, defaultTeacherId: teacher.id, defaultVehicleId: vehicle.id };
  fileId = (await aStudent({ file, person: { firstName: 'נועה', ...phones } })).files.first()!.id;
  dan = await aStudent({ file, person: { firstName: 'דן' } });
});

/** Chooses on the floating list or sheet on top. */
const choose = async (text: string) => {
  // A closing dialog can still be in the page, marked `leaving`; leaving it out keeps an option of
  // the previous list from being clicked.
  const option = await vi.waitFor(() => {
    const found = [...(seen('dialog:not(.leaving)')?.querySelectorAll<HTMLElement>('[role=option]') ?? [])].find(
      (one) => one.textContent === text,
    );
    // Throws while the option is missing, which makes `waitFor` try again.
    expect(found).toBeDefined();
    return found!;
  });
  option.click();
};
/**
 * Returns once the query lies on top of the first view and the mask is gone, so a test starts with
 * a screen that has finished loading. Ten seconds are allowed, as `waitFor` gives up after one by
 * default.
 */
const query = async (name: string): Promise<Screen> => {
  navigation = await startScreens();
  eventCentral.fire(null, new controllerEvents.QueriesRequested());
  await choose(name);
  await vi.waitFor(() => expect(navigation.views).toHaveLength(2));
  await vi.waitFor(() => expect(isMasked()).toBe(false), { timeout: 10_000 });
  return navigation.activeView as Screen;
};
test('debtors are listed with their sum and reminded of what they owe now; a reminder without a text isn’t sent', async () => {
  await aLesson({ fileId, start: yesterday, price: 150.1, ...course });
  const screen = await query('תלמידים חייבים');
  await vi.waitFor(() => expect(rowsOf(screen)).toHaveLength(1));
  expect(screen.textContent).toContain('סך כל החובות: 150.1 ש"ח');
  press('שלח תזכורת אל נועה לוי');
  await acknowledge('שליחת מסרון על החוב לתלמיד');
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('050-222-2222'));
  expect(isMasked()).toBe(false);
  press('חזור');
  await vi.waitFor(() => expect(seen('dialog')).toBeUndefined());

  // Added behind the back of the open screen, which still shows 150.1. The reminder must name
  // 150.1 + 100 = 250.1, and so must the screen afterwards, which proves that the debt is read
  // again before sending.
  await aLesson({ fileId, start: yesterday + 3600, price: 100, ...course });
  // Stands in for handing the message to the phone, and reports success.
  const write = vi.mocked(handOff.writeTextMessage).mockResolvedValue(true);
  press('שלח תזכורת אל נועה לוי');
  await acknowledge('שליחת מסרון על החוב לתלמיד');
  await vi.waitFor(() => press('050-222-2222'));
  // The spaces around the sum keep a longer number, such as 1250.1, from matching.
  await vi.waitFor(() => expect(write).toHaveBeenCalledWith(['050-222-2222'], expect.stringContaining(' 250.1 ')));
  expect(screen.textContent).toContain('סך כל החובות: 250.1 ש"ח');
  await vi.waitFor(() => expect(seen('dialog')).toBeUndefined());

  // With both parts empty the reminder has no wording, so the usual question is followed by a
  // notice.
  await messagesManager.setMessage('hebrewDebt', '{"part1":"","part2":""}');
  press('שלח תזכורת אל נועה לוי');
  await acknowledge('שליחת מסרון על החוב לתלמיד');
  await acknowledge('אין נוסח להודעה על חוב בשפת התלמיד');
  await tapRow(screen, 'נועה');
  await arrives(navigation, 'נועה לוי');
});

test('an entry that stayed open is settled from the list', async () => {
  const lesson = await aLesson({ fileId, start: yesterday, status: 1, price: 100, ...course });
  const screen = await query('ארועים פתוחים');
  await vi.waitFor(() => expect(screen.textContent).toContain('שיעורים: 1'));
  await tapRow(screen, 'נועה');
  await vi.waitFor(() => press('בוצע'));
  await vi.waitFor(() => expect(rowsOf(screen)).toEqual([]), { timeout: 10_000 });
  // An empty list only shows that the entry is no longer open; the stored status, 1 before and 2
  // now, shows that it was marked as done.
  expect(await db.values('SELECT status FROM entries WHERE rowid = ?', [lesson.getEntry().id])).toEqual([2]);
});

test('an open entry that is given to another student is listed as theirs', async () => {
  await aLesson({ fileId, start: yesterday, status: 1, ...course });
  const screen = await query('ארועים פתוחים');
  await tapRow(screen, 'נועה');
  await vi.waitFor(() => press('העבר לתלמיד אחר'));
  // The third view is the one where a student is chosen, above the query and the first view.
  const students = await vi.waitFor(() => {
    expect(navigation.views).toHaveLength(3);
    return navigation.activeView as Screen;
  });
  // Fired by that screen itself, in place of a tap on one of its rows.
  students.fire(new controllerEvents.StudentSelected({ studentId: dan.id }));
  await acknowledge('פגי תוקף');
  await vi.waitFor(() => expect(rowsOf(screen).join()).toContain('דן לוי'));
  // Still one row: the entry has moved to the other student and wasn't copied.
  expect(rowsOf(screen)).toHaveLength(1);
});

test('students without a lesson: this month, or in a period that stays chosen; the title is that of the rows', async () => {
  // The lesson of today takes the first student off the list, which leaves one row, the second
  // student's.
  await aLesson({ fileId, start: toSeconds(new Date()), ...course });
  const screen = await query('תלמידים ללא שיעור');
  expect(screen.title).toBe(`תלמידים ללא שיעור לחודש ${formatDate(new Date(), 'm/Y')}`);
  await vi.waitFor(() => expect(rowsOf(screen).join()).toContain('דן לוי'));
  expect(rowsOf(screen)).toHaveLength(1);
  press('אחר');
  await arrives(navigation, 'בחר תאריכים');
  press('אישור');
  await vi.waitFor(() => expect(screen.title).toContain(`תלמידים ללא שיעור מ01/01/${new Date().getFullYear()} עד `));
  // The period is saved as two numbers joined by a hyphen.
  expect(settingsManager.getUserSetting('studentsWithoutLessonsDateFilter')).toMatch(/^\d+-\d+$/);

  // The title as it was before the failing load. The rows of the earlier period stay, so their
  // title must stay too.
  const { title } = screen;
  // Only the next load fails; later ones would reach the real method again.
  vi.spyOn(studentsManager, 'loadStudentsWithoutLessonQuery').mockRejectedValueOnce(new UserError('אין גישה'));
  press('היום');
  await acknowledge('אין גישה');
  expect(screen.title).toBe(title);
});

test('results of tests by what the user chooses; nothing chosen leaves all as it was', async () => {
  await aTest({ fileId, start: toSeconds(new Date()), passed: 1, ...course });
  const screen = await query('סטטיסטיקה לטסטים');
  await vi.waitFor(() => expect(screen.querySelectorAll('table')).toHaveLength(2));
  const category = async (name: string) => {
    screen.querySelector<HTMLElement>('.select-field [role=combobox]')!.click();
    await choose(name);
  };
  await category('שעות');
  await vi.waitFor(() => expect(screen.textContent).toContain('בין 8:00 ל 9:00'));
  await category('מורים');
  // Held on to while the dialog is open, so that the state of the first box can still be read
  // after confirming.
  const boxes = await vi.waitFor(() => {
    const found = seen('dialog:not(.leaving)')?.querySelectorAll<HTMLInputElement>('input[type=checkbox]');
    expect(found?.length).toBe(2);
    return found!;
  });
  press('אישור');
  await vi.waitFor(() => expect(screen.textContent).toContain('סך לכלל המורים שנבחרו'));
  expect(boxes[0]!.checked).toBe(true);
  // The only test was passed, so the share is 1 of 1.
  expect(screen.textContent).toContain('100.00');
});

test('internal tests are asked for by what is ticked, at first nothing; of a single teacher by all', async () => {
  await query('מבחנים פנימיים');
  press('אישור');
  await vi.waitFor(() => expect(navigation.views).toHaveLength(3));
  expect(settingsManager.getUserSetting('internalTestsLicensesFilter')).toBe('[]');
  expect(settingsManager.getUserSetting('internalTestsTeachersFilter')).toBe(`[0,${course.teacherId}]`);
  await vi.waitFor(() => expect(isMasked()).toBe(false), { timeout: 10_000 });
});

test('internal tests are listed, with what the examiner wrote', async () => {
  const given = await aTest({ fileId, start: '2026-03-01 10:00', isInternal: 1, passed: 0, ...course });
  // Has both markup and a line break, to show that the dialog treats the words as plain text.
  given.testerComments = 'לא הביט <b>במראות</b>\nונסע מהר';
  await given.save();
  // Of a course without a vehicle nobody knows the licence, but it is one of all.
  await aTest({ fileId, start: '2026-03-01 11:00', isInternal: 1, passed: 1, teacherId: course.teacherId });
  navigation = await startScreens();
  // `at` gives seconds and `Date` takes milliseconds, hence the factor of 1000.
  const span = { start: new Date(at('2026-03-01') * 1000), finish: new Date(at('2026-03-02') * 1000) };
  const list = (teachers: number[]) =>
    openScreen(
      navigation,
      new controllerEvents.InternalTestsListRequested({
        timeSpan: span,
        selectedLicenses: [0],
        students: { teachers },
        otherStudents: { teachers: [] },
      }),
    );
  // Without teachers nothing is listed, although both tests lie in the period; the next call
  // differs only in its teachers.
  expect(rowsOf(await list([]))).toEqual([]);
  const screen = await list([0, course.teacherId]);
  expect(rowsOf(screen)).toHaveLength(2);
  await tapRow(screen, 'נועה');
  // Had the words been parsed as markup, `textContent` would lack the tags. The style checked next
  // is what makes the line break visible.
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('לא הביט <b>במראות</b>\nונסע מהר'));
  expect(getComputedStyle(seen('dialog p')!).whiteSpace).toBe('pre-line');
});

test('the work of a day adds up, and a year has its chart', async () => {
  await aLesson({ fileId, start: toSeconds(new Date()), minutes: 100, ...course });
  const screen = await query('סיכום עבודה');
  // 100 minutes / 40 = 2.50 lessons. The cells run together because `textContent` puts nothing
  // between them.
  await vi.waitFor(() => expect(screen.textContent).toContain('שיעורים1לפי 40 דקות2.50'));
  // Asked again after midnight, today is the new day.
  vi.useFakeTimers({ toFake: ['Date'], now: addDays(new Date(), 1) });
  // Registered at once, so that the real clock returns even if a later expectation fails. Only
  // `Date` is faked, since `waitFor` needs timers that run.
  onTestFinished(() => void vi.useRealTimers());
  press('היום');
  await vi.waitFor(() => expect(screen.textContent).toContain('שיעורים0'));
  // Back to the real date before the chart, whose title is compared with the current year.
  vi.useRealTimers();
  press('חזור');
  await vi.waitFor(() => expect(navigation.views).toHaveLength(1));
  eventCentral.fire(null, new controllerEvents.ChartsRequested());
  await choose('כמות שיעורים לפי חודשים');
  await vi.waitFor(() => expect(seen('dialog:not(.leaving)')?.textContent).toContain('שנה'));
  press('אישור');
  const chart = await arrives(navigation, `כמות שיעורים לשנת ${new Date().getFullYear()}`);
  // A row for each month, though only one has a lesson.
  await vi.waitFor(() => expect(chart.querySelectorAll('tbody tr')).toHaveLength(12));
});
