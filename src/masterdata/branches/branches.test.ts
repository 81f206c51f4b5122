/*
 * Tests the list of branches and the assignment of vehicles to one of them, through the screens
 * and against the database. `beforeEach` sets up two branches, two vehicles and a single link, and
 * opens the list, from which each test starts. Failures are staged by letting a database method
 * reject once, after which it works again.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { aVehicle, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, rowsOf, startScreens, tapRow } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import { database } from '../../database/Database';
import { vehiclesManager } from '../../managers/VehiclesManager';
import { Branch } from '../../model/Branch';
import { VehicleBranch } from '../../model/VehicleBranch';
import { CheckboxField, type NavigationView } from '../../platform/ui';
import { fill, press } from '../../platform/ui/testing';

let navigation: NavigationView;
let haifa: Branch;

beforeEach(async () => {
  const school = await emptySchool();
  // The tests compare whole lists and whole tables, so no other rows may be left in these three.
  for (const table of ['branches', 'vehicles', 'vehiclesBranches']) await school.query(`DELETE FROM ${table}`);
  await new Branch({ name: 'אילת', isActive: 0 }).save();
  haifa = await new Branch({ name: 'חיפה' }).save();
  const mazda = await aVehicle({ description: 'מאזדה' });
  // Not active, yet it can be assigned like the other, as the tests below do.
  await aVehicle({ description: 'טנדר', active: 0 });
  await new VehicleBranch({ vehicleId: mazda.id, branchId: haifa.id }).save();
  navigation = await startScreens();
  await openScreen(navigation, new controllerEvents.BranchesListRequested());
});

/**
 * Each expected row is the name and the state run together, such as חיפה and פעיל.
 */
const lists = async (...expected: string[]) => {
  const list = await arrives(navigation, 'סניפים');
  await vi.waitFor(() => expect(rowsOf(list)).toEqual(expected));
};
const openVehicles = async () => {
  await tapRow(navigation, 'חיפה');
  press('שייך רכבים');
  return arrives(navigation, 'רכבים לסניף חיפה');
};
/**
 * Includes the box that stands for all vehicles, when that is ticked.
 */
const ticked = () =>
  navigation
    .activeView!.all(CheckboxField)
    .filter(({ checked }) => checked)
    .map(({ label }) => label);
/** Every link there ever was: its vehicle, and whether it has ended. */
const links = async () =>
  (
    await database.query(
      `SELECT description, vehiclesBranches.isDeleted FROM vehiclesBranches
       JOIN vehicles ON vehicles.rowid = vehicleId ORDER BY vehiclesBranches.rowid`,
    )
  ).rows.map((row) => row.join(' '));

test('a branch goes out of use and comes back, unless that can’t be stored', async () => {
  await lists('חיפהפעיל');
  // Fails once only, so the later change of the other branch is stored.
  vi.spyOn(database, 'saveBranch').mockRejectedValueOnce(new Error('disk full'));
  await tapRow(navigation, 'חיפה');
  press('קבע כלא פעיל');
  await acknowledge('שגיאה');
  // The row still says active: a change that wasn't stored must not show.
  await lists('חיפהפעיל');
  // Until now the list showed active branches only.
  press('הכל');
  await lists('חיפהפעיל', 'אילתלא פעיל');
  await tapRow(navigation, 'אילת');
  press('קבע כפעיל');
  await lists('חיפהפעיל', 'אילתפעיל');
  expect(await database.values('SELECT isActive FROM branches')).toEqual([1, 1]);
});

test('what is no longer assigned keeps its row; assigning it again adds one', async () => {
  await openVehicles();
  expect(ticked()).toEqual(['מאזדה']);
  fill('מאזדה', false);
  fill('טנדר', true);
  press('אישור');
  await acknowledge('שיוך הרכבים התבצע בהצלחה');
  expect(await links()).toEqual(['מאזדה 1', 'טנדר 0']);
  await openVehicles();
  fill('מאזדה', true);
  // With both vehicles ticked the box for all is ticked too. It is no vehicle, and saving leaves
  // it out: no link for it appears below.
  expect(ticked()).toEqual(['כל הרכבים', 'מאזדה', 'טנדר']);
  press('אישור');
  await acknowledge('שיוך הרכבים התבצע בהצלחה');
  // The ended link stays as it was, and the vehicle has a second row that is in force.
  expect(await links()).toEqual(['מאזדה 1', 'טנדר 0', 'מאזדה 0']);
  // The vehicle held in memory must know the new link too, and count only the one in force.
  expect(vehiclesManager.getActiveVehicles().first()?.vehicleBranches.getCount()).toBe(1);
});

test('what was assigned elsewhere while the choice stood open stays assigned', async () => {
  await openVehicles();
  const bus = await aVehicle({ description: 'אוטובוס' });
  // Stored after the choice was shown, so the bus isn't ticked there. Saving ends only links that
  // were shown and then unticked, so this one stays.
  await new VehicleBranch({ vehicleId: bus.id, branchId: haifa.id }).save();
  fill('טנדר', true);
  press('אישור');
  await acknowledge('שיוך הרכבים התבצע בהצלחה');
  expect(await links()).toEqual(['מאזדה 0', 'אוטובוס 0', 'טנדר 0']);
});

test('a failed save is told and leaves the choice; with nothing to store there is nothing to tell', async () => {
  const editor = await openVehicles();
  const save = vi.spyOn(database, 'saveStore').mockRejectedValueOnce(new Error('disk full'));
  fill('מאזדה', false);
  press('אישור');
  await acknowledge('שגיאה');
  // The screen is still open with the vehicle unticked, so pressing again is enough to retry.
  expect([editor.isDestroyed, ticked()]).toEqual([false, []]);
  press('אישור');
  await acknowledge('שיוך הרכבים התבצע בהצלחה');
  expect(await links()).toEqual(['מאזדה 1']);
  await openVehicles();
  // The only link has ended and nothing is ticked, so the editor closes without saving. The two
  // calls counted below are the failed one and its retry.
  press('אישור');
  await lists('חיפהפעיל');
  expect(save).toHaveBeenCalledTimes(2);
  expect(document.body.textContent).not.toContain('הצלחה');
});
