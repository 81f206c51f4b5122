/*
 * Tests how the calendar books lessons and writes documents for a chosen student, and how the week
 * follows its entries. Each test starts from a new database with one teacher, one vehicle and one
 * student, whose course is kept in file. open puts a real Calendar into the page and returns its
 * state, which tests both set directly and read back. Students are chosen by tapping the list, so
 * the order in which a time, a document and a student are picked is what many of these tests are
 * about.
 */
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { type Heard, hear } from '../../test/heard';
import { aLesson, anInvoice, aStudent, aTeacher, aTheory, at, aVehicle, emptySchool } from '../../test/school';
import { acknowledge } from '../../test/screens';
import { calendarEvents } from '../core/events/calendarEvents';
import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import { UserError } from '../core/UserError';
import type { Database } from '../database/Database';
import { lessonsManager } from '../managers/LessonsManager';
import { settingsManager } from '../managers/SettingsManager';
import { studentsManager } from '../managers/StudentsManager';
import { StudentFile } from '../model/StudentFile';
import { create } from '../platform/ui/Component';
import { press, seen } from '../platform/ui/testing';
import { StudentList } from '../students/list/StudentList';
import { Calendar } from './Calendar';
import { CarouselItemBodyEntry } from './CarouselItemBodyEntry';
import { CarouselItemBodyRow } from './CarouselItemBodyRow';
import { SchedulingParameters } from './SchedulingParameters';
import { WeeklyItemBodyDay } from './weekly/WeeklyItemBodyDay';

const NINE_TWENTY = new Date('2026-03-02 09:20');

let db: Database;
let file: StudentFile;
let screen: Calendar;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  db = await emptySchool();
  await settingsManager.init();
  // With the others gone, the teacher and the vehicle made next are the only ones, so a default or
  // a filter can mean just these.
  await db.executeQuery('DELETE FROM teachers');
  await db.executeQuery('DELETE FROM vehicles');
  const defaults = {
    defaultTeacherId: (await aTeacher({ isActive: 1 })).id,
    defaultVehicleId: (await aVehicle()).id,
  };
  const student = await aStudent({ student: { birthDate: at('2005-01-01') }, file: defaults });
  file = student.files.first()!;
  // Comes after the student has been stored, so that the manager starts with the student in the
  // database.
  await studentsManager.init();
});

/** Opens the calendar on Monday, the second of March. */
async function open() {
  // The fixed height gives the rows room to be laid out; visible and tapDay depend on real
  // positions.
  screen = create(Calendar, { style: 'block-size: 800px' });
  screen.calendar.set({ day: new Date('2026-03-02'), week: new Date('2026-03-02') });
  document.body.append(screen);
  // Takes the calendar out after each test, so it cannot react to events that a later one fires.
  onTestFinished(() => screen.destroy());
  await vi.waitFor(() => expect(visible(CarouselItemBodyRow).length).toBeGreaterThan(0));
  return screen.calendar;
}

/**
 * Keeps only elements that are really displayed, since the screen may also hold hidden ones of the
 * same type.
 */
const visible = <T extends HTMLElement>(type: Parameters<Calendar['all']>[0] & (abstract new () => T)) =>
  screen.all(type).filter((found): found is T & typeof found => found.checkVisibility());

/** Taps the student in the list beside the calendar. */
async function chooseStudent(taps = 1) {
  const row = await vi.waitFor(() => {
    const found = screen.get(StudentList).querySelector<HTMLElement>('[data-row]');
    // While a time waits, the students are there without it.
    if (!found) press('הצג');
    // Throwing makes waitFor try again, until the first row carries the student's name and not
    // just a placeholder.
    if (!found?.textContent?.includes('נועה')) throw new Error('No student yet');
    return found;
  });
  // The taps follow each other without a pause, so a second one arrives before the work begun by
  // the first can go on.
  for (let tap = 0; tap < taps; tap++) row.click();
}

const students = () => document.querySelector<HTMLElement>('#calendarStudentsIcon button')!;

describe('one student', () => {
  test('chosen for a free time gets a lesson there, and the calendar is free again', async () => {
    const calendar = await open();
    press('קביעת רשומה ב-9:20');
    // The time is tapped before a student is known, so the calendar asks for one and keeps the
    // time until the list is tapped.
    await acknowledge('תידרש לבחור', 'כן');
    await chooseStudent();
    await acknowledge('פגי תוקף');
    const [tile] = visible(CarouselItemBodyEntry);
    expect(tile?.entry?.getStartDate()).toEqual(NINE_TWENTY);
    expect(tile?.entry?.getTeacherId?.()).toBe(file.defaultTeacherId);
    const { schedulingParameters, preselectedDateTime, isStudentListOpen } = calendar.values;
    // The booking used up the student and the time, and the list closed. Had one of them stayed,
    // the next tap would still belong to this booking.
    expect([schedulingParameters, preselectedDateTime, isStudentListOpen]).toEqual([null, null, false]);
    expect(students().textContent).toBe('תלמידים');
  });

  test('stays chosen with the name in the bar, until a hold or a second tap', async () => {
    const calendar = await open();
    students().click();
    await chooseStudent();
    // The bar writes first and last name on two lines, hence the line break.
    await vi.waitFor(() => expect(students().textContent).toBe('נועה\nלוי'));
    expect(calendar.values.schedulingParameters).toMatchObject({
      studentId: file.studentId,
      teacherId: file.defaultTeacherId,
      vehicleId: file.defaultVehicleId,
    });
    // The override wins over the vehicle of the course at once, and null brings that vehicle back.
    // The choice of the student is not touched by either.
    calendar.set({ overriddenVehicleIdForScheduling: 77 });
    expect(calendar.values.schedulingParameters?.vehicleId).toBe(77);
    calendar.set({ overriddenVehicleIdForScheduling: null });
    expect(calendar.values.schedulingParameters?.vehicleId).toBe(file.defaultVehicleId);

    file.defaultVehicleId = (await aVehicle()).id;
    await studentsManager.saveStudentFile(file);
    // Saving alone is not what is tested here: the event tells the calendar that the course has
    // changed, and the parameters of the student already chosen must then take the new vehicle.
    eventCentral.fire(null, new controllerEvents.StudentFileEdited({ studentFileId: file.id }));
    await vi.waitFor(() => expect(calendar.values.schedulingParameters?.vehicleId).toBe(file.defaultVehicleId));
    const bought = await aVehicle();
    await studentsManager.transferStudents([file.id], bought.id);
    eventCentral.fire(null, new controllerEvents.TransferStudentsCompleted());
    // Compared with the new vehicle itself, as the transfer goes by ids and not through the object
    // in file.
    await vi.waitFor(() => expect(calendar.values.schedulingParameters?.vehicleId).toBe(bought.id));

    students().dispatchEvent(new PointerEvent('pointerdown'));
    // Checked while the pointer is still down: the hold lets the student go without waiting for
    // the release.
    await vi.waitFor(() => expect(calendar.values.schedulingParameters).toBeNull());
    students().dispatchEvent(new PointerEvent('pointerup'));
    students().click();
    expect(calendar.values.isStudentListOpen).toBe(true);
    expect(students().textContent).toBe('תלמידים');
  });

  test('of several courses takes the one that the calendar shows, and goes on with it', async () => {
    const course = { studentId: file.studentId, active: 1, defaultVehicleId: file.defaultVehicleId };
    const second = await new StudentFile({ ...course, defaultTeacherId: (await aTeacher({ isActive: 1 })).id }).save();
    await studentsManager.init();
    const calendar = await open();
    // Both courses belong to the same student but have different teachers, so the filter on the
    // second teacher decides which one is taken.
    calendar.set({ selectedTeachersIds: [second.defaultTeacherId] });
    students().click();
    await chooseStudent();
    const chosen = { studentFileId: second.id, teacherId: second.defaultTeacherId };
    await vi.waitFor(() => expect(calendar.values.schedulingParameters).toMatchObject(chosen));

    // The filter now points to the first course. The edit makes the calendar read the chosen
    // course again, and it must stay with the second one instead of choosing anew by the filter.
    calendar.set({ selectedTeachersIds: [file.defaultTeacherId] });
    second.defaultVehicleId = (await aVehicle()).id;
    await studentsManager.saveStudentFile(second);
    eventCentral.fire(null, new controllerEvents.StudentFileEdited({ studentFileId: second.id }));
    await vi.waitFor(() => expect(calendar.values.schedulingParameters?.vehicleId).toBe(second.defaultVehicleId));
    expect(calendar.values.schedulingParameters).toMatchObject(chosen);
  });

  test('is let go by a quick second tap', async () => {
    const calendar = await open();
    students().click();
    await chooseStudent(2);
    // Gives the loading begun by the first tap time to end. Without it, the check could pass
    // merely because the student had not arrived yet.
    await studentsManager.loadStudentFilesByConfig({});
    expect(calendar.values.schedulingParameters).toBeNull();
  });

  test('is let go when deleted', async () => {
    const calendar = await open();
    students().click();
    await chooseStudent();
    await vi.waitFor(() => expect(students().textContent).toBe('נועה\nלוי'));
    eventCentral.fire(null, new controllerEvents.StudentDeleted({ studentId: file.studentId }));
    // Expected right after the event, without waiting; only the text in the bar follows later.
    expect(calendar.values.schedulingParameters).toBeNull();
    await vi.waitFor(() => expect(students().textContent).toBe('תלמידים'));
  });

  test('is found after the only car has been replaced', async () => {
    // Runs before the new vehicle is made, which would otherwise be switched off as well. The
    // student's course still names the old one and must be found all the same.
    await db.executeQuery('UPDATE vehicles SET active = 0');
    await aVehicle();
    await open();
    students().click();
    await chooseStudent();
    await vi.waitFor(() => expect(students().textContent).toBe('נועה\nלוי'));
  });

  // Each change makes the waiting time meaningless in its own way. An empty list of vehicles
  // counts as a change of filter too.
  test.each([
    ['another day comes', { day: new Date('2026-03-03') }],
    ['other entries are seen', { selectedVehiclesIds: [] }],
  ])('gives up the time that waits when %s', async (_, change) => {
    const calendar = await open();
    calendar.set({ preselectedDateTime: NINE_TWENTY });
    expect(calendar.values.isStudentListOpen).toBe(true);
    expect(seen('.calendar-waiting')?.textContent).toBe('תלמיד לרשומה ב-09:20');
    // While a time waits for its student, the till cannot be reached, and press throws when it
    // finds no button. The same press at the end succeeds because the time has been given up.
    expect(() => press('תקבול')).toThrow();
    calendar.set(change);
    expect(calendar.values.preselectedDateTime).toBeNull();
    expect(seen('.calendar-waiting')).toBeUndefined();
    press('תקבול');
  });
});

describe('the till', () => {
  // Waits for exactly one request, so a document asked for twice fails here.
  const request = async (heard: Heard[]) => {
    await vi.waitFor(() => expect(heard).toHaveLength(1));
    return heard[0]!.event;
  };

  test('writes an invoice-receipt after the latest one, for the student who is chosen next', async () => {
    // Seconds, five minutes ahead of now. The new document may not be dated before this one, so it
    // is expected a minute later: if now were 1000, the stored invoice would be at 1300 and the
    // new one at 1360.
    const later = Math.floor(Date.now() / 1000) + 300;
    await anInvoice({ studentId: file.studentId, start: later, sum: 1, withReceipt: true });
    const heard = hear(calendarEvents.EntryCreationRequested);
    const calendar = await open();
    press('תקבול');
    await vi.waitFor(() => expect(calendar.values.isStudentListOpen).toBe(true));
    await chooseStudent();
    expect(await request(heard)).toMatchObject({
      entryType: 'studentInvoiceAndReceipt',
      entryDateAndTime: new Date((later + 60) * 1000),
      studentId: file.studentId,
      credit: false,
    });
    // The student was chosen for the document alone and does not stay chosen for lessons.
    expect([calendar.values.schedulingParameters, calendar.values.isStudentListOpen]).toEqual([null, false]);
  });

  test('gives way to a time that is tapped before the student is chosen', async () => {
    const calendar = await open();
    press('תקבול');
    await vi.waitFor(() => expect(calendar.values.pendingDocument).not.toBeNull());
    // Set while the document still waits for a student. The later wish wins, so the tap on the
    // student books a lesson at 9:20 instead of writing the document.
    calendar.set({ preselectedDateTime: NINE_TWENTY });
    await chooseStudent();
    await acknowledge('פגי תוקף');
    expect(visible(CarouselItemBodyEntry)[0]?.entry?.getStartDate()).toEqual(NINE_TWENTY);
  });

  test('offers an exempt business receipts alone', async () => {
    await settingsManager.setUserSetting('exemptBusiness', 1);
    const heard = hear(calendarEvents.EntryCreationRequested);
    const calendar = await open();
    const button = [...screen.querySelectorAll('button')].find(({ ariaLabel }) => ariaLabel === 'תקבול')!;
    // A hold on the till offers the choice of documents that a plain tap skips. The dialog's text
    // is that of its two buttons run together, so a third kind would show up here.
    button.dispatchEvent(new PointerEvent('pointerdown'));
    await vi.waitFor(() => expect(seen('dialog')?.textContent).toBe('קבלהקב. זיכוי'));
    button.dispatchEvent(new PointerEvent('pointerup', { bubbles: true }));
    // The click that may end a hold is none.
    await new Promise((resolve) => setTimeout(resolve, 60));
    press('קב. זיכוי');
    await vi.waitFor(() => expect(calendar.values.pendingDocument).not.toBeNull());
    await chooseStudent();
    expect(await request(heard)).toMatchObject({ entryType: 'studentReceipt', credit: true });
  });
});

describe('the week', () => {
  /** What each day shows, as times. */
  const days = () =>
    screen.all(WeeklyItemBodyDay).map(({ entries }) => entries.map((item) => item.getTimeTextForCalendar?.()).join());

  /** Taps the day at one of the times that the rows name. */
  function tapDay(day: number, time: string) {
    const column = screen.all(WeeklyItemBodyDay)[day]!;
    const row = visible(CarouselItemBodyRow).find((found) => found.textContent?.startsWith(time))!;
    // The column has no element for each time, so the height of the tap has to tell it. Five
    // pixels below the upper edge of the row is inside it.
    column.dispatchEvent(new MouseEvent('click', { clientY: row.getBoundingClientRect().top + 5 }));
  }

  const lessonAt = (start: string, data: Partial<Parameters<typeof aLesson>[0]> = {}) =>
    aLesson({ fileId: file.id, start: `2026-03-${start}`, status: 1, teacherId: file.defaultTeacherId, ...data });

  async function openWeek() {
    const calendar = await open();
    calendar.set({ currentView: 'weekly' });
    // Needs an entry in the week that is stored beforehand, as an empty week would never end this
    // wait.
    await vi.waitFor(() => expect(days().join('')).not.toBe(''));
    return calendar;
  }

  test('follows every change of its entries', async () => {
    const early = await lessonAt('02 06:10');
    const lesson = await lessonAt('03 10:00');
    await openWeek();
    expect(days()).toEqual(['', '06:10-06:50', '10:00-10:40', '', '', '']);
    // Counted in minutes: the entry at 06:10 pulls the first row up to 360, which is 06:00. Once
    // the week is empty, it begins at 480 again, which is 08:00.
    expect(visible(CarouselItemBodyRow)[0]!.hour).toBe(360);

    lesson.setStartDate(new Date('2026-03-04 11:00'));
    lesson.setFinishDate(new Date('2026-03-04 11:40'));
    await lessonsManager.save(lesson);
    await vi.waitFor(() => expect(days()).toEqual(['', '06:10-06:50', '', '11:00-11:40', '', '']));
    await lessonsManager.deleteEntry(lesson);
    // Status 3 takes the entry off the week just as deleting does, although it is still stored.
    await lessonsManager.changeStatus(early, 3);
    await vi.waitFor(() => expect(days().join('')).toBe(''));
    expect(visible(CarouselItemBodyRow)[0]!.hour).toBe(480);
  });

  test('shows what takes the vehicle, whatever the filter says, and leaves that alone', async () => {
    const { id: teacherId } = await aTeacher({ isActive: 1 });
    const { defaultTeacherId, defaultVehicleId: vehicleId } = file;
    const lesson = await lessonAt('03 10:00', { teacherId, vehicleId });
    const calendar = await open();
    calendar.set({ currentView: 'weekly', selectedTeachersIds: [defaultTeacherId] });
    // The lesson has another teacher, so the filter alone would hide it. It appears because it
    // occupies the vehicle that is being scheduled, and it must also follow a change of status
    // while shown that way.
    calendar.set({ schedulingParameters: new SchedulingParameters({ vehicleId, willBeNullSoon: false }) });
    const statuses = () => screen.all(WeeklyItemBodyDay)[2]!.entries.map((item) => item.getStatus());
    await vi.waitFor(() => expect(statuses()).toEqual([1]));
    await lessonsManager.changeStatus(lesson, 2);
    await vi.waitFor(() => expect(statuses()).toEqual([2]));
    // The wider view is not reached by changing the filter, which still holds what was chosen.
    expect(calendar.values.selectedTeachersIds).toEqual([defaultTeacherId]);
  });

  test('shows what is around a time, and books there for the student being scheduled', async () => {
    await aTheory({ fileId: file.id, start: '2026-03-03 10:00', status: 1 });
    // Has another teacher and vehicle than the course, so that later it can only be shown for
    // belonging to the student.
    await lessonAt('03 11:30', { vehicleId: 99, teacherId: 98 });
    const stranger = (await aStudent()).files.first()!;
    await lessonAt('04 12:00', { fileId: stranger.id, teacherId: 98 });
    const calendar = await openWeek();

    tapDay(2, '10:00');
    await vi.waitFor(() =>
      expect(seen('dialog')?.textContent).toContain('רשומות המתחילות בין 10:00 ל- 10:40:10:00-10:40'),
    );
    expect(seen('dialog')?.textContent).not.toContain('רשומה הבאה');
    // Nobody is being scheduled yet, so the dialog offers the way to the daily view and no
    // booking.
    expect([...seen('dialog')!.querySelectorAll('button')].map((button) => button.textContent)).toEqual([
      'עבור ליומן יומי',
    ]);
    seen('dialog')!.querySelector('button')!.click();
    await vi.waitFor(() => expect(calendar.values.currentView).toBe('daily'));
    // The day keeps the tapped time as well, not just the date.
    expect(calendar.values.day).toEqual(new Date('2026-03-03 10:00'));

    students().click();
    await chooseStudent();
    await vi.waitFor(() => expect(calendar.values.schedulingParameters).not.toBeNull());
    calendar.set({ currentView: 'weekly', isStudentListOpen: false });
    // With the student chosen, both entries of the third are seen, even the lesson with another
    // teacher and vehicle, while the stranger's lesson on the fourth is not.
    await vi.waitFor(() => expect(days()).toEqual(['', '', '10:00-10:40,11:30-12:10', '', '', '']));
    // Fails the first tap only. The same tap right after it must work, which shows that the error
    // leaves nothing behind that blocks the booking.
    vi.spyOn(studentsManager, 'loadStudentByIdAndConfig').mockRejectedValueOnce(new UserError('אין תשובה'));
    tapDay(2, '10:40');
    await acknowledge('אין תשובה');
    tapDay(2, '10:40');
    await acknowledge('האם לקבוע רשומה ב-3/3 10:40?', 'כן');
    await acknowledge('שים לב לתלמיד יש כבר שיעור היום בשעה 11:30', 'אשר');
    await acknowledge('פגי תוקף');
    // The new lesson starts where the theory ends and lasts until 11:20, ten minutes before the
    // next one. The warning above was about the day, not about an overlap.
    await vi.waitFor(() => expect(days()[2]).toBe('10:00-10:40,10:40-11:20,11:30-12:10'));
  });
});
