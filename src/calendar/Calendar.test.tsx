/*
 * Runs the whole calendar screen in a browser against a fresh database and checks what the user
 * sees: rows, prices, titles, dialogs and printed strips. A test stores entries with the helpers,
 * calls open(), and then acts through the screen, a manager or an event. What the helpers store is
 * not announced, so an entry added after open() stays unseen until something makes the calendar
 * load again; several tests rest on that. The shared student file is made anew before each test,
 * and some tests replace it with one that has an agreement.
 */
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { hear } from '../../test/heard';
import { usePrinters } from '../../test/printer';
import {
  aLesson,
  anAgreement,
  anEntry,
  anInvoice,
  aStudent,
  aTeacher,
  aTest,
  aTheory,
  at,
  aVehicle,
  emptySchool,
} from '../../test/school';
import { acknowledge } from '../../test/screens';
import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import { managerEvents } from '../core/events/managerEvents';
import type { Database } from '../database/Database';
import { lessonsManager } from '../managers/LessonsManager';
import { placesManager } from '../managers/PlacesManager';
import { reverse } from '../managers/printing/paper';
import { settingsManager } from '../managers/SettingsManager';
import { testsManager } from '../managers/TestsManager';
import '../managers/LicensesManager';
import { vehiclesManager } from '../managers/VehiclesManager';
import { Holiday } from '../model/Holiday';
import type { Lesson } from '../model/Lesson';
import { Meeting } from '../model/Meeting';
import { Place } from '../model/Place';
import type { StudentFile } from '../model/StudentFile';
import { TestOtherStudents } from '../model/TestOtherStudents';
import { create } from '../platform/ui/Component';
import { NavigationView } from '../platform/ui/NavigationView';
import { closeTopOverlay } from '../platform/ui/Overlay';
import { press, seen } from '../platform/ui/testing';
import { confirmAgreementChange } from '../ui/confirmAgreementChange';
import { Calendar } from './Calendar';
import { CarouselItemBodyRow } from './CarouselItemBodyRow';
import { NewDailyCarousel } from './daily/NewDailyCarousel';
import { entryKinds } from './entryKinds';
import { Holidays } from './Holidays';
import { quickChanges } from './quickChanges';

/**
 * A Monday, which the daily title writes as ב', 2/3.
 */
const DAY = new Date('2026-03-02 00:00');

let db: Database;
let file: StudentFile;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  db = await emptySchool();
  await settingsManager.init();
  // Teachers and vehicles are cleared so that each test has just those it adds. The filter depends
  // on how many there are, and one left over would change which entries show.
  await db.executeQuery('DELETE FROM teachers');
  await db.executeQuery('DELETE FROM vehicles');
  file = (await aStudent()).files.first()!;
});

/**
 * The data is spread last and so wins over the defaults. A start given there replaces the whole
 * date, which is how an entry lands on another day. The file is read at the call, so a test that
 * has replaced it books for the new student.
 */
const lessonAt = (time: string, data: Partial<Parameters<typeof aLesson>[0]> = {}) =>
  aLesson({ fileId: file.id, start: `2026-03-02 ${time}`, status: 1, price: 150, ...data });

/** Opens the calendar on the day; `rows()` are the times of its entries, `free()` those of its free rows. */
async function open() {
  const screen = create(Calendar);
  // Set before the screen is attached, so that the first day drawn is already the one the tests
  // book on.
  screen.calendar.set({ day: DAY });
  document.body.append(screen);
  onTestFinished(() => screen.destroy());
  // Rows on inert or stale pages are still in the document but aren't what the user is looking at,
  // so they are left out.
  const shown = () =>
    screen.all(CarouselItemBodyRow).filter((row) => row.checkVisibility() && !row.closest('[inert], .stale'));
  const timesOf = (rows: CarouselItemBodyRow[]) => rows.map((row) => row.querySelector('.calendar-hour')!.textContent);
  // The first load is asynchronous. Waiting for a row here lets the tests use the functions below
  // straight away.
  await vi.waitFor(() => expect(shown().length).toBeGreaterThan(0));
  return {
    screen,
    calendar: screen.calendar,
    rows: () => timesOf(shown().filter(({ entry }) => entry)),
    free: () => timesOf(shown().filter(({ entry }) => !entry)),
    // Searches again at each call, because a load may replace the rows. An element kept from
    // before could be one that is no longer shown.
    row: (time: string) => shown().find((row) => timesOf([row])[0] === time)!,
  };
}

test('what services announce is shown at once', async () => {
  const lesson = await lessonAt('10:00');
  const { rows } = await open();
  expect(rows()).toEqual(['10:00']);

  const load = async (id: number) => [...(await entryKinds.lessons.load({ id }))][0] as Lesson;
  // The helper has stored the 8:00 lesson without a word to the calendar. Saving it once more
  // through the manager is what announces it.
  await lessonsManager.save(await load((await lessonAt('8:00')).id));
  await vi.waitFor(() => expect(rows()).toEqual(['8:00', '10:00']));

  const moved = await load(lesson.id);
  // Start and finish are moved together, to 7:00 and 7:40. The row must then come before the one
  // at 8:00 and be gone from 10:00.
  moved.setStartDate(new Date('2026-03-02 07:00'));
  moved.setFinishDate(new Date('2026-03-02 07:40'));
  await lessonsManager.save(moved);
  await vi.waitFor(() => expect(rows()).toEqual(['7:00', '8:00']));

  await lessonsManager.deleteEntry(moved);
  await vi.waitFor(() => expect(rows()).toEqual(['8:00']));
});

test('entries show even where the filter could not be loaded', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => log.mockRestore());
  // Fails just the first call, with which the filter gets its vehicles. The entries must come all
  // the same, next to the message about the failure.
  vi.spyOn(vehiclesManager, 'loadVehiclesByConfig').mockRejectedValueOnce(new Error('busy'));
  await lessonAt('10:00');
  const { rows } = await open();
  expect(rows()).toEqual(['10:00']);
  expect(seen('.message-box-text')?.textContent).toBe('הפעולה נכשלה, הנתונים לא נשמרו');
  press('אישור');
  // The message has to be gone before the next test, which looks for dialogs in the same document.
  await vi.waitFor(() => expect(document.querySelector('dialog')).toBeNull());
});

test('what a change means for the price and balance on the student’s other tiles shows at once', async () => {
  // One lesson costs 50 and those after it 100. So the 8:00 lesson takes the cheap place and the
  // 10:00 lesson costs 100, until the first is cancelled and the second moves up to 50.
  const { id: agreementId } = await anAgreement({ agreementType: 2 }, [
    { clauseType: 1, amount: 1, price: 50, priceAfter: 100 },
  ]);
  file = (await aStudent({ agreementId })).files.first()!;
  const first = await lessonAt('8:00', { price: 50 });
  const other = await lessonAt('10:00', { price: 100 });
  const { row } = await open();
  const price = () => row('10:00').querySelector('[data-role=sum]')?.textContent;
  // The balance is shown in the dialog of the tile, so it is opened, read and closed again.
  // Waiting for it to disappear keeps the next call from reading the old one.
  const showsBalance = async (balance: string) => {
    row('10:00').entryContainer.click();
    await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain(`יתרה ${balance}`));
    closeTopOverlay();
    await vi.waitFor(() => expect(seen('dialog')).toBeUndefined());
  };
  expect(price()).toBe('100');
  // Status 2 is done: the lesson now counts as owed, and the student stands at minus 50.
  await lessonsManager.changeStatus(first, 2);
  await showsBalance('50 -');
  // Status 3 is cancelled: the debt goes back to 0, and the lesson at 10:00 becomes the first one
  // of the agreement.
  await lessonsManager.changeStatus(first, 3);
  await vi.waitFor(() => expect(price()).toBe('50'));
  await showsBalance('0');

  // Changed terms are applied just before the next booking.
  other.getStudentEntry().price = 70;
  // Written straight to the database, so the tile still shows the old price. The event about the
  // new 12:00 lesson must make the calendar read the 10:00 one again.
  await other.saveIncludingHasOneAssociations();
  const { id: lessonId } = await lessonAt('12:00');
  eventCentral.fire(undefined, new managerEvents.LessonCreated({ lessonId }));
  await vi.waitFor(() => expect(price()).toBe('70'));

  // Also where nothing is booked in the end.
  file.didAgreementChange = 1;
  // Kept as a promise rather than awaited, since it settles only after the question has been
  // answered by the press below.
  const isConfirmed = confirmAgreementChange(file);
  press('כן');
  expect(await isConfirmed).toBe(true);
  // Applying the agreement again overrides the 70 that was set by hand: as the first lesson that
  // isn't cancelled, this one costs 50.
  await vi.waitFor(() => expect(price()).toBe('50'));
});

test('a test that goes to another student takes its effect on the first one’s prices along', async () => {
  // A lesson costs 100, but 70 once the student has had one test. The test at 8:00 is what makes
  // the lesson at 10:00 cost 70.
  const { id: agreementId } = await anAgreement({ agreementType: 3 }, [
    { clauseType: 1, amount: 99, price: 100 },
    { clauseType: 5, afterTest: 1, afterTestLessonPrice: 70 },
  ]);
  file = (await aStudent({ agreementId })).files.first()!;
  const { id } = await aTest({ fileId: file.id, start: '2026-03-02 08:00' });
  await lessonAt('10:00', { price: 70 });
  const { row } = await open();
  const [drivingTest] = await testsManager.loadEntries({
    associations: { studentEntry: { associations: { entry: {}, studentFile: {} } } },
    fields: { conditions: { id: { equals: id } } },
  });
  // Changes the booking in memory only; the save after it stores the new student. The first
  // student is then left without a test, so the lesson must go back to 100, although the lesson
  // itself was not touched.
  drivingTest!.getStudentEntry().giveTo((await aStudent()).files.first()!);
  await testsManager.save(drivingTest!);
  await vi.waitFor(() => expect(row('10:00').querySelector('[data-role=sum]')?.textContent).toBe('100'));
});

test('the invoice of a lesson shows on the lesson, and by itself once that is cancelled', async () => {
  const invoice = await anInvoice({
    studentId: file.studentId,
    start: '2026-03-02 12:00',
    sum: 150,
    withReceipt: true,
  });
  const lesson = await lessonAt('10:00');
  // While the lesson refers to the invoice, the two share one tile at 10:00. With the lesson
  // cancelled, and cancelled entries hidden, the invoice gets a row at its own time, 12:00.
  lesson.getStudentEntry().studentInvoiceId = invoice.id;
  await lesson.saveIncludingHasOneAssociations();
  const { rows } = await open();
  expect(rows()).toEqual(['10:00']);
  await lessonsManager.changeStatus(lesson, 3);
  await vi.waitFor(() => expect(rows()).toEqual(['12:00']));
});

test('a load that was overtaken is dropped', async () => {
  await lessonAt('10:00');
  await lessonAt('11:00', { start: '2026-03-03 11:00' });
  await lessonAt('12:00', { start: '2026-03-04 12:00' });
  const { calendar, rows } = await open();
  // Taken before the spy is set, so that the slowed version calls the real load and not itself.
  const late = entryKinds.lessons.load;
  // Only the first load, the one for the second day, is held back by 300 ms. The load for the
  // third day runs at normal speed and finishes before it.
  const spy = vi.spyOn(entryKinds.lessons, 'load').mockImplementationOnce(async (filter) => {
    const found = await late(filter);
    await new Promise((resolve) => setTimeout(resolve, 300));
    return found;
  });
  onTestFinished(() => spy.mockRestore());
  calendar.set({ day: new Date('2026-03-03') });
  calendar.set({ day: new Date('2026-03-04') });
  await vi.waitFor(() => expect(rows()).toEqual(['12:00']));
  // Longer than the 300 ms, so the late result has arrived by now and would have replaced the rows
  // if it had not been dropped.
  await new Promise((resolve) => setTimeout(resolve, 400));
  expect(rows()).toEqual(['12:00']);
});

test('a turn shows the next day or the one before, and views switch to each other’s date', async () => {
  await lessonAt('11:00', { start: '2026-03-03 11:00' });
  const { screen, calendar, rows } = await open();
  // A turn by 1 leads to the following day. The right arrow key leads back, as the calendar reads
  // from right to left.
  screen.get(NewDailyCarousel).turn(1);
  await vi.waitFor(() => expect(rows()).toEqual(['11:00']));
  await vi.waitFor(() => expect(screen.title).toBe("ג', 3/3"));
  // The screen itself has the focus at first.
  screen.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowRight', bubbles: true }));
  await vi.waitFor(() => expect(screen.title).toBe("ב', 2/3"));

  screen.emit('calendarButtonTapped');
  expect([calendar.values.currentView, screen.title]).toEqual(['weekly', 'מרץ, 2026']);
  // Moving the week to another month must leave the day alone: the way back from the weekly view
  // shows the same Monday as before.
  calendar.set({ week: new Date('2026-04-12') });
  screen.emit('calendarButtonTapped');
  expect(screen.title).toBe("ב', 2/3");

  eventCentral.fire(null, new controllerEvents.DailyCalendarRequested({ dateAndTime: at('2026-03-03 11:00') }));
  await vi.waitFor(() => expect(rows()).toEqual(['11:00']));
});

test('another day is seen from the hour that one was looking at', async () => {
  // This entry makes the next day begin at an earlier hour, so the same scroll offset would show
  // another time there. The hour has to be carried over, not the pixels.
  await lessonAt('6:00', { start: '2026-03-03 06:00' });
  const { screen, calendar, row } = await open();
  // A fixed height makes the rows overflow, without which there would be nothing to scroll.
  screen.style.cssText = 'display: flex; block-size: 500px';
  const body = () => screen.all(CarouselItemBodyRow).find((one) => one === row('12:00'))!.parentElement!;
  // Up to two pixels off are allowed, as scroll positions and row heights may be rounded.
  const isAtTop = (time: string) =>
    Math.abs(row(time).getBoundingClientRect().top - body().getBoundingClientRect().top) < 2;
  // Scrolls on by the distance between the row and the top of the body, which brings 12:00 to the
  // very top.
  body().scrollTop += row('12:00').getBoundingClientRect().top - body().getBoundingClientRect().top;
  screen.get(NewDailyCarousel).turn(1);
  await vi.waitFor(() => expect(screen.title).toBe("ג', 3/3"));
  await vi.waitFor(() => expect(isAtTop('12:00')).toBe(true));
  // Setting a day directly, a week on, must keep the hour just as turning the page does.
  calendar.set({ day: new Date('2026-03-10 00:00') });
  await vi.waitFor(() => expect(isAtTop('12:00')).toBe(true));
});

test('today is today again on the next morning', async () => {
  // Only the date is faked. The timers stay real, or the waiting in open() would never end.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-02 21:00') });
  onTestFinished(() => void vi.useRealTimers());
  const { screen, calendar } = await open();
  vi.setSystemTime(new Date('2026-03-03 07:00'));
  // The screen was showing today when the date changed, so it moves along to the new day as it is
  // shown again.
  screen.emit('show');
  expect(screen.title).toBe("ג', 3/3");
  vi.setSystemTime(new Date('2026-03-04 00:10'));
  screen.hide();
  screen.show();
  expect(screen.title).toBe("ד', 4/3");

  // A day that was chosen and isn't today must stay, even though the date has moved on by the next
  // show.
  calendar.set({ day: new Date('2026-03-10') });
  vi.setSystemTime(new Date('2026-03-05 07:00'));
  screen.emit('show');
  expect(screen.title).toBe("ג', 10/3");
});

describe('a free time', () => {
  test('waits for its student once the teacher agrees, and is given up by another tap', async () => {
    const { screen, calendar } = await open();
    const tap = () => press('קביעת רשומה ב-9:20');
    const marked = () => screen.querySelector('.preselected .calendar-hour')?.textContent;
    // The first tap asks before it marks anything. Only after the yes is the time kept in the
    // calendar's values and its row marked.
    tap();
    await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('האם לקבוע רשומה חדשה ב-09:20? תידרש לבחור'));
    press('כן');
    await vi.waitFor(() => expect(calendar.values.preselectedDateTime).toEqual(new Date('2026-03-02 09:20')));
    expect(marked()).toBe('9:20');
    // On a phone the student list lies over the day.
    calendar.set({ isStudentListOpen: false });
    // The second tap on the marked time asks nothing, so the mark can be checked at once, without
    // waiting.
    tap();
    expect(calendar.values.preselectedDateTime).toBeNull();
    expect(marked()).toBeUndefined();
  });

  test('tells that the day is no working day', async () => {
    const { calendar, free } = await open();
    // A Saturday. Meetings need no student, so the tap goes straight to the warning about the day.
    calendar.set({ day: new Date('2026-03-07'), entryTypeForNewEntries: 'meeting' });
    // Waits until the empty day is drawn, so that the press doesn't land on a row of the day
    // before it.
    await vi.waitFor(() => expect(free()).toHaveLength(21));
    await vi.waitFor(() => press('קביעת רשומה ב-8:00'));
    await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('שים לב! זהו אינו יום עבודה!'));
    press('לא');
  });
});

test('the status menu offers what the entry allows, and does it', async () => {
  await lessonAt('10:00');
  const { rows, row } = await open();
  const openMenu = () => row('10:00').querySelector<HTMLElement>('[data-role=status]')!.click();
  openMenu();
  await vi.waitFor(() => press('בוצע'));
  // Newest first, and the lesson is the only entry. The 2 is what the menu's choice for a lesson
  // that took place stores.
  await vi.waitFor(async () => expect(await db.values('SELECT status FROM entries ORDER BY rowid DESC')).toEqual([2]));
  openMenu();
  await vi.waitFor(() => press('בטל'));
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('הנך עומד לבטל שיעור'));
  press('כן');
  // Cancelled entries are hidden here, so after the yes the day has no bookings left.
  await vi.waitFor(() => expect(rows()).toEqual([]));
});

test('an entry gets another vehicle on the spot', async () => {
  const [old, other] = [await aVehicle({ description: 'מאזדה' }), await aVehicle({ description: 'טויוטה' })];
  await lessonAt('10:00', { vehicleId: old.id });
  // The vehicles were added directly to the database. The manager has to read them again before
  // they can be offered on the tile.
  await vehiclesManager.initActiveVehicles();
  const { row } = await open();
  row('10:00').entryContainer.click();
  await vi.waitFor(() => press('רכב'));
  await vi.waitFor(() => press('טויוטה'));
  await vi.waitFor(() => expect(row('10:00').textContent).toContain('טויוטה'));
  expect(await db.values('SELECT vehicleId FROM studentEntries')).toEqual([other.id]);
});

test('another pickup place that couldn’t be stored isn’t stored later with something else', async () => {
  const lesson = await lessonAt('10:00');
  // The place the lesson had at first, kept to compare the object with after the failure.
  const { place } = lesson.getStudentEntry();
  await new Place({ name: 'הקניון' }).save();
  await placesManager.init();
  vi.spyOn(lessonsManager, 'save').mockRejectedValueOnce(new Error('full'));
  // Not awaited yet, as it stands still until a place has been pressed.
  const changing = quickChanges.pickupPlace(lesson);
  await vi.waitFor(() => press('הקניון'));
  await expect(changing).rejects.toThrow('full');
  // The object is back to its old place. Had it kept the new one, the next save of the lesson for
  // some other reason would have stored it too.
  expect(lesson.getStudentEntry().place).toBe(place);
});

test('holidays and birthdays stand above the day', async () => {
  const holiday = { start: at('2026-03-02'), finish: at('2026-03-04'), type: Holiday.TYPE_JEWISH };
  await new Holiday({ ...holiday, name: 'פורים' }).save();
  await new Holiday({ ...holiday, name: 'חופשה', type: Holiday.TYPE_HIGH_SCHOOL }).save();
  await aStudent({ student: { birthDate: at('2008-03-02') }, person: { firstName: 'גיל' } });
  await aStudent({ student: { birthDate: at('2007-03-02') }, person: { firstName: 'דנה' } });
  // The setting lets the Jewish holidays through and keeps the school holiday out, though both
  // cover the day.
  await settingsManager.setUserSetting('calendarHolidayTypes', '[1]');
  const { screen } = await open();
  const labels = () => [...screen.get(Holidays).children].map(({ textContent }) => textContent);
  // The year of birth plays no part: born in 2008 and 2007, both students have their birthday on
  // this day and share a single label.
  await vi.waitFor(() => expect(labels()).toEqual(['פורים', 'יום הולדת לגיל לוי, דנה לוי']));
  expect(screen.querySelector('.jewishHoliday')?.textContent).toBe('פורים');
});

test('a hold on the title prints the bookings that the day shows, as they are stored', async () => {
  const { strips } = usePrinters('car');
  await settingsManager.setUserSetting('hideCancelledEntries', 0);
  await lessonAt('10:00');
  const { screen, calendar } = await open();
  // Stored after the day was drawn and without an event, so the screen doesn't know of it. It is
  // on the strip all the same, which shows that printing reads the database.
  await lessonAt('11:00', { status: 3 });
  await aTest({ fileId: file.id, start: '2026-03-02 13:00', status: 3 });
  const meeting = new Meeting({ teacherId: 1 });
  meeting.entry = anEntry({ start: '2026-03-02 09:00' });
  // The line break must come out as a space, or the entry would take up two lines on the strip.
  meeting.entry.comment = 'Bit\nבקומה 2';
  await meeting.saveIncludingHasOneAssociations();
  await anInvoice({ studentId: file.studentId, start: '2026-03-02 12:00', sum: 150 });
  screen.emit('navigationTitleTapHold', create(NavigationView));
  await acknowledge('הדפסת יום עבודה');
  await vi.waitFor(() => expect(strips).toHaveLength(1), { timeout: 5000 });
  // Only the lines with a time are compared, which skips the heading. The printer gets Hebrew
  // turned round, and reverse makes it readable again.
  const rows = strips[0]!.filter((line) => /\d\d:\d\d/.test(line)).map(reverse);
  // The invoice at 12:00 and the cancelled test at 13:00 are missing on purpose: neither is
  // expected on the strip.
  const expected = ['09:00 פגישה Bit בקומה 2', '10:00 שיעור נועה לוי', '11:00 שיעור נועה לוי'];
  expect(rows).toEqual(expected.map((row) => row.padEnd(32)));

  calendar.set({ currentView: 'weekly' });
  screen.emit('navigationTitleTapHold', create(NavigationView));
  // In the weekly view the same hold must not offer to print a day.
  expect(seen('dialog')?.textContent ?? '').not.toContain('הדפסת יום עבודה');
});

describe('a tap on a tile', () => {
  test('offers all that can be done, wherever it lands', async () => {
    await vehiclesManager.initActiveVehicles();
    await db.executeQuery("UPDATE people SET cellPhone = '0501234567'");
    const { id } = await lessonAt('10:00');
    // A test without a student. A tap on it offers to find a candidate instead of the choices that
    // concern a student.
    const free = await aTest({ fileId: 0, start: '2026-03-02 12:00' });
    const heard = hear(controllerEvents.EntryEditRequested, controllerEvents.SwitchEntryStudentRequested);
    const { row } = await open();
    // Taps the title inside the tile, while the tap on the test further down goes to the
    // container. Both must lead to the choices.
    row('10:00').querySelector<HTMLElement>('[data-role=title]')!.click();
    const choices = () => [...seen('dialog')!.querySelectorAll('button')].map(({ textContent }) => textContent);
    await vi.waitFor(() =>
      expect(choices()).toEqual([
        'מטלות לימוד',
        'כרטסת',
        'התקשר',
        'מסרון',
        'ערוך',
        'שנה שעה',
        'תלמיד אחר',
        'תקבול',
        'מקום איסוף',
        'פרטי תלמיד',
      ]),
    );
    press('ערוך');
    await vi.waitFor(() => expect(heard[0]?.event).toMatchObject({ entryId: id, modelName: 'Lesson' }));
    row('12:00').entryContainer.click();
    await vi.waitFor(() => press('מועמד לטסט'));
    // The second event heard is the request for another student, and it carries the entry itself,
    // not just an id.
    await vi.waitFor(() => expect(heard[1]?.event.entry).toMatchObject({ id: free.id }));
  });

  test('moves an entry to where its student, teacher and vehicle are free', async () => {
    // The hours are minutes from midnight: 540 to 720, with a row for every 30.
    await settingsManager.setUserSettings({ startHour: 9 * 60, finishHour: 12 * 60, calendarDefaultRowInterval: 30 });
    const { id } = await lessonAt('9:00', { minutes: 45, teacherId: 1, vehicleId: 1 });
    await lessonAt('9:30', { status: 3, teacherId: 1 });
    const other = (await aStudent()).files.first()!;
    await lessonAt('10:00', { fileId: other.id, teacherId: 2, vehicleId: 2 });
    await lessonAt('11:00', { fileId: other.id, teacherId: 2, vehicleId: 1 });
    await aTheory({ fileId: other.id, start: '2026-03-02 10:10', status: 1, teacherId: 2 });
    const heard = hear(controllerEvents.EntryEditRequested);
    const { row } = await open();
    row('9:00').entryContainer.click();
    await vi.waitFor(() => press('שנה שעה'));
    const choices = () => [...seen('dialog:not(.leaving)')!.querySelectorAll('button')].map((one) => one.textContent);
    // The lesson takes 45 minutes. At 10:30 it would run to 11:15, into the lesson that uses its
    // vehicle from 11:00 to 11:40, so the next start is 11:40. The cancelled lesson at 9:30
    // doesn't count, nor do the bookings of the other student with another teacher and vehicle.
    // Its own old time doesn't block 9:30 either.
    await vi.waitFor(() => expect(choices()).toEqual(['9:30', '10:00', '11:40', 'שעה אחרת']));
    press('10:00');
    const moveTo = new Date('2026-03-02 10:00');
    // The new time travels with the event to the editor.
    await vi.waitFor(() => expect(heard[0]?.event).toMatchObject({ entryId: id, modelName: 'Lesson', moveTo }));
  });

  test('moves what has no teacher of its own to where nobody has anything else', async () => {
    await settingsManager.setUserSettings({ startHour: 9 * 60, finishHour: 11 * 60, calendarDefaultRowInterval: 30 });
    const examined = new TestOtherStudents();
    examined.entry = anEntry({ start: '2026-03-02 9:00', status: 1 });
    // Entry times are in seconds, so this makes it half an hour longer.
    examined.entry.finish += 30 * 60;
    await examined.saveIncludingHasOneAssociations();
    await lessonAt('9:30', { minutes: 30, teacherId: 1 });
    const { row } = await open();
    row('9:00').entryContainer.click();
    await vi.waitFor(() => press('שנה שעה'));
    const choices = () => [...seen('dialog:not(.leaving)')!.querySelectorAll('button')].map((one) => one.textContent);
    // With no teacher to compare, anybody's booking stands in the way: the lesson from 9:30 to
    // 10:00 rules out 9:30, and the choices begin at 10:00.
    await vi.waitFor(() => expect(choices()).toEqual(['10:00', '10:30', 'שעה אחרת']));
    closeTopOverlay();
  });

  test('opens the editor where there is nothing else', async () => {
    const meeting = new Meeting({ teacherId: 1 });
    meeting.entry = anEntry({ start: '2026-03-02 10:00' });
    const { id } = await meeting.saveIncludingHasOneAssociations();
    const heard = hear(controllerEvents.EntryEditRequested);
    const { row } = await open();
    row('10:00').entryContainer.click();
    // No dialog in between: the tap itself asks for the editor.
    await vi.waitFor(() => expect(heard[0]?.event).toMatchObject({ entryId: id, modelName: 'Meeting' }));
  });

  test('keeps a long word within it, and the price in sight', async () => {
    // Eighty letters without a space, and below a comment of more than two hundred characters,
    // give the browser no ordinary place to break the line.
    const [{ id }, { id: vehicleId }] = [await aVehicle(), await aVehicle({ description: 'ט'.repeat(80) })];
    await vehiclesManager.initActiveVehicles();
    await settingsManager.setUserSetting('calendarSelectedVehicles', JSON.stringify([id, vehicleId]));
    const lesson = await lessonAt('10:00', { vehicleId });
    lesson.getEntry().comment = `https://example.com/${'a'.repeat(200)}`;
    await lesson.saveIncludingHasOneAssociations();
    const { screen, row } = await open();
    // About the width of a phone, where such words are most likely to push the rest out of the
    // tile.
    screen.style.inlineSize = '360px';
    const tile = row('10:00').entryContainer.getBoundingClientRect();
    for (const detail of row('10:00').querySelectorAll('.icon-detail')) {
      const { left, right, bottom } = detail.getBoundingClientRect();
      expect([left >= tile.left, right <= tile.right, bottom <= tile.bottom]).toEqual([true, true, true]);
    }
    // The price must keep a visible width and not be squeezed away by the long details beside it.
    expect(row('10:00').querySelector('[data-role=sum]')!.getBoundingClientRect().width).toBeGreaterThan(20);
  });
});

describe('the filter', () => {
  test('shows the entries of the chosen teachers, and those of nobody', async () => {
    const [dana, eli, gil] = [await aTeacher(), await aTeacher(), await aTeacher({ isActive: 0 })];
    // The 77 belongs to none of these teachers, as if the stored choice were out of date.
    await settingsManager.setUserSetting('calendarSelectedTeachers', JSON.stringify([eli.id, 77]));
    await lessonAt('8:00', { teacherId: dana.id });
    await lessonAt('9:00', { teacherId: eli.id });
    await lessonAt('10:00', { teacherId: gil.id });
    // Has no teacher at all, so it must show whichever teachers are chosen.
    await testsManager.createEntry(new Date('2026-03-02 11:00'), { licenseCategory: 2 });
    const { calendar, rows } = await open();
    await vi.waitFor(() => expect(rows()).toEqual(['9:00', '11:00']));

    // The filter's button bears the names of those chosen, so Eli's name opens the list.
    press(eli.getFormattedName());
    await vi.waitFor(() => press('כל המורים'));
    press('אישור');
    // With all chosen, the lesson at 10:00 shows too, though its teacher is inactive and isn't
    // among the chosen ids below.
    await vi.waitFor(() => expect(rows()).toEqual(['8:00', '9:00', '10:00', '11:00']));
    expect(calendar.values.selectedTeachersIds).toEqual([dana.id, eli.id]);
    const stored = "SELECT value FROM userSettings WHERE key = 'calendarSelectedTeachers'";
    await vi.waitFor(async () => expect(await db.values(stored)).toEqual([JSON.stringify([dana.id, eli.id])]));
    expect(seen('.calendar-filter')?.textContent).toBe('(כל המורים)');
  });

  test('opens for what is booked, and says so', async () => {
    const [mazda, toyota] = [await aVehicle({ description: 'מאזדה' }), await aVehicle({ description: 'טויוטה' })];
    // Only the Mazda is chosen, so the Toyota's lesson at 8:00 is hidden at first.
    await settingsManager.setUserSetting('calendarSelectedVehicles', JSON.stringify([mazda.id]));
    await lessonAt('8:00', { vehicleId: toyota.id });
    await lessonAt('9:00', { vehicleId: mazda.id });
    const { screen, calendar, rows } = await open();
    await vi.waitFor(() => expect(rows()).toEqual(['9:00']));
    press('קביעת רשומות לרכב שנבחר');
    expect(calendar.values.overriddenVehicleIdForScheduling).toBe(mazda.id);
    const { id } = await lessonAt('10:00', { vehicleId: toyota.id });
    eventCentral.fire(null, new managerEvents.LessonCreated({ lessonId: id }));
    // The new Toyota lesson adds its vehicle to the choice. That brings in the 8:00 lesson as
    // well, since it has the same vehicle.
    await vi.waitFor(() => expect(rows()).toEqual(['8:00', '9:00', '10:00']));
    await vi.waitFor(() => expect(seen('.toast')?.textContent).toContain('טויוטה'));
    // A toggle that stands for one vehicle can't stay pressed beside two.
    expect(calendar.values.overriddenVehicleIdForScheduling).toBeNull();
    // One page forward and one back: the wider choice must survive the loads of both days and be
    // stored as well.
    for (const turn of [1, -1] as const) {
      screen.get(NewDailyCarousel).turn(turn);
      await vi.waitFor(() => expect(screen.title).toBe(turn === 1 ? "ג', 3/3" : "ב', 2/3"));
    }
    await vi.waitFor(() => expect(rows()).toEqual(['8:00', '9:00', '10:00']));
    expect(JSON.parse(settingsManager.getUserSetting('calendarSelectedVehicles'))).toEqual([mazda.id, toyota.id]);
  });

  test('takes in what comes while all are shown', async () => {
    const first = await aVehicle();
    const { calendar } = await open();
    // With a single vehicle, the choice of that one is the choice of all.
    await vi.waitFor(() => expect(calendar.values.selectedVehiclesIds).toEqual([first.id]));
    const second = await aVehicle({ description: 'מאזדה' });
    eventCentral.fire(null, new controllerEvents.VehicleCreated({ vehicleId: second.id }));
    // Because all were shown, the new vehicle joins the choice, and a lesson booked on it won't be
    // missing from the day.
    await vi.waitFor(() => expect(calendar.values.selectedVehiclesIds).toEqual([first.id, second.id]));
    const stored = () => JSON.parse(settingsManager.getUserSetting('calendarSelectedVehicles'));
    await vi.waitFor(() => expect(stored()).toEqual([first.id, second.id]));
  });

  test('comes with the second vehicle', async () => {
    await aTeacher();
    const { screen, calendar } = await open();
    expect(seen('.calendar-filtertoolbar')).toBeUndefined();
    const first = await aVehicle();
    await aVehicle({ description: 'מאזדה' });
    // No event tells of the two vehicles, so the screen is hidden and shown again to make it look
    // anew.
    screen.hide();
    screen.show();
    await vi.waitFor(() => expect(seen('.calendar-filtertoolbar')).toBeDefined());
    // The filter appears now that there are two to tell apart, and it begins with the first one
    // alone.
    expect(calendar.values.selectedVehiclesIds).toEqual([first.id]);
  });
});

test('another hour to begin with draws the day anew, and nobody keeps listening', async () => {
  // The listeners are counted before the screen exists, while it is open and after it is gone. The
  // same number after the redraw shows that replaced rows have stopped listening.
  const before = eventCentral.size;
  const { screen, free } = await open();
  const listening = eventCentral.size;
  // In minutes from midnight: 600 is 10:00.
  await settingsManager.setUserSetting('startHour', 600);
  await vi.waitFor(() => expect(free()[0]).toBe('10:00'));
  expect(eventCentral.size).toBe(listening);
  screen.destroy();
  expect(eventCentral.size).toBe(before);
});
