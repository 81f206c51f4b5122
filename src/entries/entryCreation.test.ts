/*
 * Fires requests for new calendar items and follows them through the screens to the rows they
 * leave. A request without a student first leads to the list of students, except for tests that
 * are not internal, which are booked at once in a licence category. The requests are awaited late,
 * because they settle only after the test has answered the screens they open.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { aStudent, at, aVehicle, emptySchool } from '../../test/school';
import { arrives, showScreens } from '../../test/screens';
import { calendarEvents } from '../core/events/calendarEvents';
import { controllerEvents } from '../core/events/controllerEvents';
import type { Database } from '../database/Database';
import { licensesManager } from '../managers/LicensesManager';
import { settingsManager } from '../managers/SettingsManager';
import { vehiclesManager } from '../managers/VehiclesManager';
import { press, seen } from '../platform/ui/testing';
import { ask } from '../ui/ask';

const entryDateAndTime = new Date('2026-03-02 09:00');
const { EntryCreationRequested } = calendarEvents;

let db: Database;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  db = await emptySchool();
  // Leaves the number of vehicles to the tests, since the licences that are offered depend on it.
  await db.executeQuery('DELETE FROM vehicles');
  await settingsManager.init();
});

/**
 * Gives the start as local time of day, so that it can be compared with the hour that was asked
 * for.
 */
const tests = async () =>
  (
    await db.query(
      `SELECT time(start, 'unixepoch', 'localtime'), licenseCategory, studentFileId FROM tests
       JOIN studentEntries ON studentEntries.rowid = studentEntryId JOIN entries ON entries.rowid = entryId`,
    )
  ).rows;

// The title tells the purpose: a `length` of 2 adds "*2", and a receipt, which has no purpose of
// its own, leaves the bare title.
test.each([
  [{ entryType: 'lesson' }, 'בחר תלמיד לשיעור'],
  [{ entryType: 'lesson', entryParams: { length: 2 } }, 'בחר תלמיד לשיעור*2'],
  [{ entryType: 'test', entryParams: { isInternal: true } }, 'בחר תלמיד למ.פ'],
  [{ entryType: 'theory' }, 'בחר תלמיד לתאוריה'],
  [{ entryType: 'studentReceipt' }, 'בחר תלמיד'],
])('%j first asks for the student', async (request, title) => {
  const navigation = await showScreens();
  const asked = ask(null, new EntryCreationRequested({ ...request, entryDateAndTime }));
  await arrives(navigation, title);
  press('חזור');
  // Going back without a choice answers the request with false, and no entry may be left behind.
  expect(await asked).toBe(false);
  expect(await db.number('SELECT count(*) FROM entries')).toBe(0);
});

test.each([
  ['a lesson of the usual length', { entryType: 'lesson' }, 'בחר תלמיד לשיעור', 40],
  ['an internal test as long as the vehicle says', { entryType: 'test', isInternal: true }, 'בחר תלמיד למ.פ', 50],
])('the student who is chosen gets %s', async (_, { entryType, ...entryParams }, title, minutes) => {
  // 50 differs from the usual 40 minutes, so the internal test shows that its length comes from
  // the student's default vehicle.
  const { id: defaultVehicleId } = await aVehicle({ internalTestDuration: 50 });
  const student = await aStudent({ student: { birthDate: at('2005-01-01') }, file: { defaultVehicleId } });
  const navigation = await showScreens();
  const asked = ask(null, new EntryCreationRequested({ entryType, entryDateAndTime, entryParams }));
  const list = await arrives(navigation, title);
  list.fire(new controllerEvents.StudentSelected({ studentId: student.id }));
  // A warning that something has expired stands in the way of the booking, and the request goes on
  // only once it is confirmed.
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('פגי תוקף'));
  press('אישור');
  await asked;
  const start = at('2026-03-02 09:00');
  // Times are stored in seconds: 40 minutes make the finish 2400 after the start, 50 minutes 3000.
  expect((await db.query('SELECT start, finish FROM entries')).rows).toEqual([[start, start + minutes * 60]]);
});

// The numbers are positions in the sorted list of licence categories; one vehicle is made for
// each.
test.each([
  ['nobody, without a vehicle', []],
  ['the licence of the one vehicle', [1]],
  ['the licence that is chosen', [1, 2]],
])('two tests without a student are for %s', async (_, vehicles) => {
  const categories = await db.values('SELECT licenseCategory FROM licenses GROUP BY licenseCategory ORDER BY 1');
  for (const number of vehicles) {
    const licenseId = await db.number('SELECT rowid FROM licenses WHERE licenseCategory = ?', [categories[number]!]);
    await aVehicle({ licenseId });
  }
  // The managers are loaded after the vehicles are stored, so that the categories on offer reflect
  // them.
  await vehiclesManager.init();
  await licensesManager.init();
  const offered = licensesManager.getLicenseCategoriesForPicker();
  await showScreens();
  const asked = ask(
    null,
    new EntryCreationRequested({ entryType: 'test', entryDateAndTime, entryParams: { count: 2 } }),
  );
  // A single category is taken without asking, so waiting for the dialog then would fail. With
  // two, the last is pressed, to tell the choice from a default of the first.
  if (offered.length > 1) {
    await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('בחר רשיונות לטסט'));
    press(offered.at(-1)!.text);
  }
  await asked;
  const category = offered.at(-1)?.value;
  // `count: 2` books two tests half an hour apart, both with 0 for the student's file.
  const both = [
    ['09:00:00', category, 0],
    ['09:30:00', category, 0],
  ];
  // Without a vehicle there is no category to book for, and the request ends without a row.
  expect(await tests()).toEqual(vehicles.length ? both : []);
});
