/*
 * Drives the one-day calendar through its real screens, with a database that is filled anew before
 * each test. The setup makes one teacher, one vehicle and one student with a course, and keeps
 * that course in the shared variable file, which lessonAt reads. A test stores its entries first
 * and then calls open, whose helpers read the visible tiles afresh at each call. Taps, holds and
 * answered messages follow, and the outcome is read from the tiles, the events heard or the
 * database.
 */
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { hear } from '../../../test/heard';
import { aLesson, anEntry, aStudent, aTeacher, aTest, at, aVehicle, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, showScreens } from '../../../test/screens';
import { calendarEvents } from '../../core/events/calendarEvents';
import { controllerEvents } from '../../core/events/controllerEvents';
import { eventCentral } from '../../core/events/EventCentral';
import { chooseLanguage } from '../../core/languages/languages';
import type { Database } from '../../database/Database';
import { lessonsManager } from '../../managers/LessonsManager';
import { settingsManager } from '../../managers/SettingsManager';
import { studentsManager } from '../../managers/StudentsManager';
import { Meeting } from '../../model/Meeting';
import type { StudentFile } from '../../model/StudentFile';
import { closeTopOverlay } from '../../platform/ui/Overlay';
import { press, seen } from '../../platform/ui/testing';
import { getDayTimes } from './dayTimes';
import { OneDayCarousel } from './OneDayCarousel';
import { OneDayEntry } from './OneDayEntry';

const { EntryCreationRequested, FastLessonSchedulingRequested, StopFastLessonScheduling } = calendarEvents;

let db: Database;
let file: StudentFile;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  // Only Date is faked, so that 2 March counts as today. setTimeout stays real, and the waiting in
  // hold depends on that.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-02 07:00') });
  onTestFinished(() => void vi.useRealTimers());
  db = await emptySchool();
  await chooseLanguage('Hebrew');
  await settingsManager.init();
  // Leaves the teacher and the vehicle made below as the only ones; the student's course takes
  // both as its defaults.
  await db.executeQuery('DELETE FROM teachers');
  await db.executeQuery('DELETE FROM vehicles');
  const defaults = { defaultTeacherId: (await aTeacher({ isActive: 1 })).id, defaultVehicleId: (await aVehicle()).id };
  const student = await aStudent({ student: { birthDate: at('2005-01-01') }, file: defaults });
  file = student.files.first()!;
  await studentsManager.init();
});

/**
 * Reads file when it is called, so a test that puts another course there gets its lessons for that
 * one.
 */
const lessonAt = (time: string) =>
  aLesson({ fileId: file.id, start: `2026-03-02 ${time}`, status: 1, teacherId: file.defaultTeacherId, price: 150 });

/** Opens the one-day calendar on Monday, the second of March. */
async function open() {
  const navigation = await showScreens();
  const screen = await openScreen(navigation, new controllerEvents.OldCalendarRequested());
  const carousel = await vi.waitFor(() => screen.get(OneDayCarousel));
  // The screen may hold more tiles than the day in front shows. Hidden ones and those inside an
  // inert or stale part are left out, or times() would list them too.
  const tiles = () =>
    screen.all(OneDayEntry).filter((tile) => tile.checkVisibility() && !tile.closest('[inert], .stale'));
  const times = () => tiles().map(({ entry }) => entry!.getTimeTextForCalendar?.());
  // press throws while there is no such button, so this repeats until the rows can be tapped. The
  // tap that succeeds also opens a choice, which the next line closes again.
  await vi.waitFor(() => press('קביעת רשומה ב-12:00'));
  press('סגור');
  return { navigation, screen, carousel, tiles, times };
}

const status = (tile: OneDayEntry | undefined) => tile!.querySelector<HTMLElement>('[data-role=status]')!;

async function hold(element: HTMLElement): Promise<void> {
  element.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
  // The press has to last long enough to count as a hold. The shorter wait after the release keeps
  // the next tap apart from the end of this one.
  await new Promise((resolve) => setTimeout(resolve, 650));
  element.dispatchEvent(new PointerEvent('pointerup', { bubbles: true }));
  await new Promise((resolve) => setTimeout(resolve, 60));
}

// With steps of 60 from 420, the rows begin at 420, 480 and 540; 600 would pass the end, so 570
// closes the last, shorter row. With steps of 75, 495 + 75 is exactly 570, which must appear only
// once, while the entries add 405 in front and 600 behind.
test.each([
  ['a day without entries', 60, [], [420, 480, 540, 570]],
  [
    'an early and a late entry',
    75,
    [
      { start: 405, finish: 445 },
      { start: 560, finish: 600 },
    ],
    [405, 420, 495, 570, 600],
  ],
])('the rows of %s', (_, interval, spans, times) => {
  expect(getDayTimes({ start: 420, finish: 570, interval }, spans)).toEqual(times);
});

test('a hold on the status books lesson after lesson for the student, also on the next day', async () => {
  await lessonAt('10:00');
  const { carousel, tiles, times } = await open();
  await hold(status(tiles()[0]));
  const toast = () => document.querySelector('.toasts')?.textContent;
  await vi.waitFor(() => expect(toast()).toContain('נועה לוי נבחר/ה לקביעת שיעורים רציפה'));

  press('קביעת רשומה ב-12:00');
  await acknowledge('האם לקבוע שיעור לנועה לוי?', 'כן');
  // This question comes because of the lesson at 10:00. On the next day, which is still empty, the
  // booking below goes through without it.
  await acknowledge('לתלמיד יש כבר שיעור היום', 'אשר');
  await acknowledge('פגי תוקף');
  await vi.waitFor(() => expect(times()).toEqual(['10:00-10:40', '12:00-12:40']));

  // The student stays chosen while the carousel turns. Waiting for the empty day makes sure that
  // the next tap does not hit the old one.
  carousel.turn(1);
  await vi.waitFor(() => expect(times()).toEqual([]));
  press('שיעור ב-8:40');
  await acknowledge('האם לקבוע שיעור לנועה לוי?', 'כן');
  await acknowledge('פגי תוקף');
  await vi.waitFor(() => expect(times()).toEqual(['08:40-09:20']));

  press('קביעת רשומה ב-12:00');
  await acknowledge('האם לקבוע שיעור לנועה לוי?', 'לא');
  await vi.waitFor(() => expect(toast()).toContain('קביעת השיעורים הרציפה לנועה לוי הופסקה'));
  // After the refusal the same button opens the ordinary choice again, which can be closed. The
  // three lessons counted are those of 10:00, 12:00 and 08:40.
  press('קביעת רשומה ב-12:00');
  press('סגור');
  expect(await db.number('SELECT count(*) FROM lessons')).toBe(3);
});

test('of several courses the one goes on whose lesson was held', async () => {
  const { studentId, defaultTeacherId, defaultVehicleId } = file;
  file = (await aStudent({ file: { defaultTeacherId, defaultVehicleId } })).files.first()!;
  // aStudent made a new student for this course. Moving the course to the first student gives that
  // one two courses, and file now stands for the second, to which the lesson at 10:00 belongs.
  await db.query('UPDATE studentFiles SET studentId = ? WHERE rowid = ?', [studentId, file.id]);
  await lessonAt('10:00');
  const { tiles, times } = await open();
  await hold(status(tiles()[0]));
  press('קביעת רשומה ב-12:00');
  await acknowledge('האם לקבוע שיעור לנועה לוי?', 'כן');
  await acknowledge('לתלמיד יש כבר שיעור היום', 'אשר');
  await acknowledge('פגי תוקף');
  await vi.waitFor(() => expect(times()).toEqual(['10:00-10:40', '12:00-12:40']));
  expect(tiles()[1]!.entry!.getStudentFile!()!.id).toBe(file.id);
});

describe('a hold', () => {
  test('on "שיעור" books a double one', async () => {
    const { navigation, screen, times } = await open();
    press('קביעת רשומה ב-12:00');
    // Looks for the exact text, as other buttons may contain the word as well.
    await hold([...screen.querySelectorAll('button')].find(({ textContent }) => textContent === 'שיעור')!);
    const list = await arrives(navigation, 'בחר תלמיד לשיעור*2');
    list.fire(new controllerEvents.StudentSelected({ studentId: file.studentId }));
    await acknowledge('פגי תוקף');
    // Two lessons of 40 minutes, the second starting where the first ends: 12:00 + 40 is 12:40,
    // and 40 more is 13:20.
    await vi.waitFor(() => expect(times()).toEqual(['12:00-12:40', '12:40-13:20']));
  });

  test('on the status of a test without a student does nothing, on that of a meeting it ends the scheduling', async () => {
    // A fileId of 0 leaves the test without a student. At 09:00 it is the first tile, and the
    // meeting at 12:00 the second.
    await aTest({ fileId: 0, start: '2026-03-02 09:00', status: 1 });
    const meeting = new Meeting({ teacherId: file.defaultTeacherId });
    meeting.entry = anEntry({ start: '2026-03-02 12:00' });
    await meeting.saveIncludingHasOneAssociations();
    const heard = hear(FastLessonSchedulingRequested, StopFastLessonScheduling);
    const { tiles } = await open();
    await hold(status(tiles()[0]));
    // hold has already waited after the release, so an event fired by it would have been heard by
    // now.
    expect(heard).toEqual([]);
    await hold(status(tiles()[1]));
    expect(heard.map(({ name }) => name)).toEqual(['StopFastLessonScheduling']);
  });
});

test('left open over night, it shows the new day in the morning', async () => {
  await aLesson({ fileId: file.id, start: '2026-03-03 10:00', status: 1, teacherId: file.defaultTeacherId });
  const { times } = await open();
  vi.setSystemTime(new Date('2026-03-03 07:00'));
  // Moving the clock tells the page nothing by itself; this event stands for the user coming back
  // to it. The second of March has no entries, so the lesson can only come from the new day.
  document.dispatchEvent(new Event('visibilitychange'));
  await vi.waitFor(() => expect(times()).toEqual(['10:00-10:40']));
});

test('what changes elsewhere appears, and each detail leads to what it stands for', async () => {
  const lesson = await lessonAt('10:00');
  const { navigation, tiles, times } = await open();
  lesson.setStartDate(new Date('2026-03-02 13:00'));
  lesson.setFinishDate(new Date('2026-03-02 13:40'));
  await lessonsManager.save(lesson);
  await vi.waitFor(() => expect(times()).toEqual(['13:00-13:40']));

  // Takes the first tile anew for each tap, as the tile may have been replaced since the last one.
  const tap = (text: string) =>
    [...tiles()[0]!.querySelectorAll<HTMLElement>('.icon-detail')]
      .find((one) => one.textContent?.includes(text))!
      .click();
  tap('נועה');
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('פרטי תלמיד'));
  closeTopOverlay();
  tap('13:00');
  await arrives(navigation, 'ערוך שיעור');
});

test('an exempt business takes money by receipts', async () => {
  await settingsManager.setUserSetting('exemptBusiness', 1);
  const heard = hear(EntryCreationRequested);
  const { navigation, screen } = await open();
  // Counted while the calendar is open and hear is listening. Once the student list has been left,
  // the number must be the same again, which shows that the list took its listeners with it.
  const listening = eventCentral.size;
  screen.emit('cashButtonTapped');
  await arrives(navigation, 'בחר תלמיד');
  press('חזור');
  await vi.waitFor(() => expect(eventCentral.size).toBe(listening));
  expect(heard[0]?.event).toMatchObject({ entryType: 'studentReceipt', credit: false });
});
