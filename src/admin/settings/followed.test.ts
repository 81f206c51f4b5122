/*
 * Checks that a changed setting takes effect on the screens within the same run. Each case names a
 * setting, the value chosen for it, how to open the place that follows it and how to look there,
 * with what is seen before and after. One test body walks through all cases: look, leave for the
 * settings, choose and confirm, return and look again. The calendar stays the same object
 * throughout a test, so it has to pick up the change by itself.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { aLesson, aStudent, aTeacher, aTest, aVehicle, emptySchool } from '../../../test/school';
import { openScreen, startScreens } from '../../../test/screens';
import { Calendar } from '../../calendar/Calendar';
import type { CalendarValues } from '../../calendar/CalendarState';
import { controllerEvents } from '../../core/events/controllerEvents';
import { getHebrewDateText } from '../../core/hebrewDate';
import type { UserSettingKey } from '../../core/userSettings';
import { toSeconds } from '../../platform/DateUtils';
import { create, findField, type NavigationView, setFieldValue } from '../../platform/ui';
import { isMasked } from '../../platform/ui/Mask';
import { press } from '../../platform/ui/testing';

const soon = { timeout: 10_000 };
const { EditSettingsRequested, StudentCreationRequested } = controllerEvents;

let navigation: NavigationView;
let calendar: Calendar;

/** The calendar of a day with a lesson, one that was cancelled, and a cancelled test. */
beforeEach(async () => {
  const school = await emptySchool();
  // Clears out the teachers and vehicles there are, so that the ones made next are the only ones.
  await school.query('DELETE FROM teachers');
  await school.query('DELETE FROM vehicles');
  const { id: teacherId } = await aTeacher();
  const { id: vehicleId } = await aVehicle({ description: 'סקודה' });
  const student = await aStudent({ file: { defaultVehicleId: vehicleId, defaultTeacherId: teacherId } });
  // Gives that hour of today in seconds. setHours changes its receiver and returns milliseconds,
  // hence a fresh date inside and another one around the result.
  const at = (hour: number) => toSeconds(new Date(new Date().setHours(hour, 0, 0, 0)));
  const entry = { fileId: student.files.first()!.id, teacherId, vehicleId, price: 150 };
  await aLesson({ ...entry, start: at(10), status: 1 });
  await aLesson({ ...entry, start: at(12), status: 3 });
  await aTest({ ...entry, start: at(14), status: 3 });
  navigation = await startScreens();
  calendar = create(Calendar);
  await navigation.push(calendar);
});

/**
 * Leaves out what is in the document but not on show: invisible elements, and those within an
 * inert or stale part.
 */
const found = (selector: string) =>
  [...navigation.querySelectorAll<HTMLElement>(selector)].filter(
    (one) => one.checkVisibility() && !one.closest('[inert], .stale'),
  );
const times = () => found('.calendar-hour').map(({ textContent }) => textContent);
const entries = () => found('.calendar-entryface').flatMap(({ textContent }) => textContent || []);
const fontSize = (selector: string) => () => found(selector)[0]?.style.fontSize;
const shown = (name: string) => () => findField(navigation.activeView!, name)?.storedValue;

/**
 * A new calendar already shows a day, so these cases have nothing to open.
 */
const day = () => {};
const onCalendar = (values: Partial<CalendarValues>) => () => calendar.calendar.set(values);
const week = onCalendar({ currentView: 'weekly' });
const students = onCalendar({ isStudentListOpen: true });
/**
 * Asks for a new screen on each call, so the second look is at a form opened after the change.
 */
const newStudent = () => openScreen(navigation, new StudentCreationRequested());

type Case = [
  key: UserSettingKey,
  chosen: unknown,
  open: () => unknown,
  look: () => unknown,
  before: unknown,
  after: unknown,
];

/**
 * Times are in minutes: 570 is 9 × 60 + 30, so the first row moves from 8:00 to 9:30, and rows of
 * 60 instead of 40 minutes move the second from 8:40 to 9:00.
 */
const ofCalendar: Case[] = [
  ['startHour', 570, day, () => times()[0], '8:00', '9:30'],
  ['calendarDefaultRowInterval', 60, day, () => times()[1], '8:40', '9:00'],
  ['calendarMinutesIntervalAfterEntry', 10, day, () => times().includes('10:50'), false, true],
  ['hideCancelledEntries', 0, day, () => entries().length, 1, 2],
  ['dailyHidePrices', 1, day, () => entries()[0]?.includes('150'), true, false],
  ['calendarEntryFontSize', 200, day, () => calendar.style.getPropertyValue('--entry-font-size'), '140', '200'],
  [
    'defaultCreateEntry',
    '{"entryType": "meeting"}',
    day,
    () => found('[role=toolbar]').some(({ textContent }) => textContent?.includes('פגישה')),
    false,
    true,
  ],
  ['showHebrewDate', 1, day, () => calendar.title.includes(getHebrewDateText(new Date())), false, true],
  ['weeklyNumberOfDaysToShow', 4, week, () => found('.calendar-weekly-weeklyitemheaderday').length, 6, 4],
  ['weeklyFontSize', 150, week, fontSize('.calendar-weekly-weeklyitembodyday:has([role=img])'), '100%', '150%'],
  ['studentsListFontSize', 150, students, fontSize('.student-list'), '100%', '150%'],
];
const ofNewStudents: Case[] = [
  ['defaultCityForNewStudentView', 'חולון', newStudent, shown('city'), '', 'חולון'],
  ['defaultSendSmsOnNewTest', 1, newStudent, shown('sendSmsOnNewTest'), 0, 1],
  ['defaultMessageLanguage', 2, newStudent, shown('messageLanguage'), 1, 2],
];

test.each([
  ...ofCalendar.map((line) => ['יומן', ...line] as const),
  ...ofNewStudents.map((line) => ['כללי', ...line] as const),
])('on the tab %s, %s is followed without a restart', async (tab, key, chosen, open, look, before, after) => {
  const looks = (expected: unknown) => vi.waitFor(() => expect(look()).toEqual(expected), soon);
  await open();
  await looks(before);
  // A student form lies above the calendar and has to go first, because confirming the settings
  // must lead back to the calendar.
  if (navigation.activeView !== calendar) await navigation.pop();
  const settings = await openScreen(navigation, new EditSettingsRequested());
  press(tab);
  // The tab may still be loading; until the mask is gone and the field exists there is nothing to
  // set the value on.
  await vi.waitFor(() => expect([isMasked(), findField(settings, key) !== undefined]).toEqual([false, true]), soon);
  setFieldValue(settings, key, chosen);
  // The calendar is out of sight once the settings have slid in.
  await vi.waitFor(() => expect(calendar.hidden).toBe(true), soon);
  press('אישור');
  await vi.waitFor(() => expect(navigation.activeView === calendar).toBe(true), soon);
  await open();
  await looks(after);
});
