/*
 * Drives the theory editor through its screens against a freshly set up database with one stored
 * lesson. The setup leaves that lesson and the navigation in shared variables, `edit` opens the
 * lesson from them, and `stored` reads the rows back by SQL, so the checks rest on what was
 * written and not on the editor's own objects.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { anAgreement, aStudent, aTeacher, aTheory, at, aVehicle, emptySchool } from '../../test/school';
import { openScreen, startScreens } from '../../test/screens';
import { controllerEvents } from '../core/events/controllerEvents';
import { database } from '../database/Database';
import type { Theory } from '../model/Theory';
import { closeTopOverlay, findField, type NavigationView } from '../platform/ui';
import { fill, press, seen } from '../platform/ui/testing';

const OLD = '2031-03-02 10:00';

let navigation: NavigationView;
let theory: Theory;

beforeEach(async () => {
  await emptySchool();
  // The agreement asks 70 while the lesson is stored at 50, so a price that is taken anew can be
  // told from one that is kept.
  const { id: agreementId } = await anAgreement({ agreementType: 1 }, [{ clauseType: 4, price: 70 }]);
  const file = { defaultTeacherId: (await aTeacher()).id, defaultVehicleId: (await aVehicle()).id };
  const noa = await aStudent({ agreementId, file });
  theory = await aTheory({ fileId: noa.files.first()!.id, start: OLD, status: 1, price: 50, teacherId: 1 });
  navigation = await startScreens();
});

const edit = () =>
  openScreen(navigation, new controllerEvents.EntryEditRequested({ modelName: 'Theory', entryId: theory.id }));

const stored = async () =>
  (
    await database.query(
      `SELECT status, start, price, vehicleId, pickupPlaceId FROM theories
       JOIN studentEntries ON studentEntries.rowid = studentEntryId JOIN entries ON entries.rowid = entryId
       ORDER BY theories.rowid`,
    )
  ).rows;

test('a moved theory lesson is booked anew, without a vehicle; its file tells of the price alone', async () => {
  const editor = await edit();
  expect(findField(editor, 'vehicleId')).toBeUndefined();
  press('השדות שישתנו');
  await vi.waitFor(() => expect(seen('dialog p')?.textContent).toBe('המחיר ישתנה מ50 ל70'));
  // The file has a default vehicle too, yet the one paragraph is about the price.
  expect(seen('dialog')!.querySelectorAll('p')).toHaveLength(1);
  closeTopOverlay();
  await vi.waitFor(() => expect(seen('dialog')).toBeUndefined());
  press('עדכן שדות');
  fill('התחלה', new Date('2031-03-02 12:00'));
  press('אישור');
  await vi.waitFor(() => expect(editor.isDestroyed).toBe(true));
  // The old row keeps its start and its price of 50 and gets status 3; a second row carries the
  // new start at 70.
  expect(await stored()).toEqual([
    [3, at(OLD), 50, 0, 0],
    [1, at('2031-03-02 12:00'), 70, 0, 0],
  ]);
});

test('where the new one can’t be stored, the old one stands', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Aborts inserts into `theories` but not updates, so booking the new lesson fails while the old
  // row could still be changed. Status 1 at the end shows that no such change was left behind.
  await database.executeQuery(
    "CREATE TRIGGER full BEFORE INSERT ON theories BEGIN SELECT raise(ABORT, 'disk full'); END",
  );
  await edit();
  fill('התחלה', new Date('2031-03-02 12:00'));
  press('אישור');
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('הפעולה נכשלה, הנתונים לא נשמרו'));
  press('אישור');
  expect(await stored()).toEqual([[1, at(OLD), 50, 0, 0]]);
});
