/*
 * Follows vehicles through the list and the editor: adding, taking out of use and deleting. Each
 * test starts with two stored vehicles, one active and one not, and with the list open on the
 * active one. Results are checked on screen, in the stored records and in the manager's own list
 * of active vehicles.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { aStudent, at, aVehicle, emptySchool } from '../../../test/school';
import { arrives, openScreen, rowsOf, showScreens, tapRow } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import { licensesManager } from '../../managers/LicensesManager';
import { settingsManager } from '../../managers/SettingsManager';
import { vehiclesManager } from '../../managers/VehiclesManager';
import type { Vehicle } from '../../model/Vehicle';
import { today, toSeconds } from '../../platform/DateUtils';
import { getFieldValue, type NavigationView } from '../../platform/ui';
import { fill, press, seen } from '../../platform/ui/testing';

let navigation: NavigationView;
let mazda: Vehicle;

beforeEach(async () => {
  await emptySchool();
  mazda = await aVehicle({ description: 'מאזדה', licenseExpiry: at('2027-05-01'), warningLicenseExpired: 7 });
  await aVehicle({ licensePlate: 12345678, description: 'טנדר', active: 0 });
  // The managers start after both vehicles are stored and before any screen opens, one after
  // another.
  for (const service of [settingsManager, vehiclesManager, licensesManager]) await service.init();
  navigation = await showScreens();
  await openScreen(navigation, new controllerEvents.VehiclesListRequested());
  await lists('12-345-67מאזדה');
});

/**
 * Compares the title along with the rows, so it also waits for an editor to close and the list to
 * return. Called without arguments, it expects an empty list.
 */
const lists = (...expected: string[]) =>
  vi.waitFor(() => {
    const screen = navigation.activeView!;
    expect([screen.title, ...rowsOf(screen)]).toEqual(['רכבים', ...expected]);
  });
/**
 * Gives descriptions, not ids, in the manager's order.
 */
const idsInUse = () => [...vehiclesManager.getActiveVehicles()].map(({ description }) => description);

test('a new vehicle begins with the usual reminders, needs a plate, and is listed once it is stored', async () => {
  press('הוסף');
  const editor = await arrives(navigation, 'צור רכב');
  press('אישור');
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('מספר לוחית רישוי אינו תקין'));
  press('אישור');
  await vi.waitFor(() => expect(document.querySelector('dialog')).toBeNull());
  // The licence was never chosen, so the field itself must have started on the first one.
  expect(getFieldValue(editor, 'licenseId')).toBe(1);
  fill('מספר רכב', 7654321);
  fill('תיאור', 'יונדאי');
  // Clearing one date shows the difference below: this one is stored as 0, the untouched licence
  // date as today.
  fill('ביטוח מקיף עד', null);
  press('אישור');
  await lists('12-345-67מאזדה', '76-543-21יונדאי');
  // The new vehicle was stored last and is expected at the end of the records.
  const stored = (await vehiclesManager.loadVehiclesByConfig()).records.at(-1)!;
  expect(stored).toMatchObject({
    licenseId: 1,
    licenseExpiry: toSeconds(today()),
    comprehensiveInsuranceExpiry: 0,
    warningLicenseExpired: 30,
    internalTestDuration: 0,
    mustEnterMileage: 1,
    active: 1,
  });
  expect(idsInUse()).toEqual(['מאזדה', 'יונדאי']);
});

test('a vehicle taken out of use moves to the others; what was not touched stays', async () => {
  await tapRow(navigation, 'מאזדה');
  press('ערוך');
  await arrives(navigation, 'ערוך רכב');
  fill('פעיל', false);
  press('אישור');
  await lists();
  press('לא פעיל');
  // The filter for vehicles out of use now shows both, the eight-digit plate grouped as
  // 12-345-678.
  await lists('12-345-67מאזדה', '12-345-678טנדר');
  const stored = await vehiclesManager.loadVehicleByIdAndConfig(mazda.id);
  // Opening and saving the form must not put defaults over stored values: the reminder of 7 days
  // and the expiry in 2027 have to survive.
  expect(stored?.getData()).toEqual({ ...mazda.getData(), active: 0 });
  expect(idsInUse()).toEqual([]);
});

test('only a vehicle that nothing refers to can be deleted', async () => {
  // A student whose file names this vehicle as the default is enough to block its deletion.
  await aStudent({ file: { defaultVehicleId: mazda.id } });
  // The second vehicle is inactive, so it can be tapped only when all are listed.
  press('הכל');
  await tapRow(navigation, 'מאזדה');
  press('מחק');
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('לא ניתן למחוק רכב זה'));
  press('אישור');
  await tapRow(navigation, 'טנדר');
  press('מחק');
  await lists('12-345-67מאזדה');
  expect((await vehiclesManager.loadVehiclesByConfig()).getCount()).toBe(1);
});
