/*
 * Drives the receipt screen from request to stored rows. Before the test a new school gets an
 * active teacher, a vehicle and a student whose file names both as defaults; the creation event
 * then opens the editor, and the result is read from the database by SQL.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { aStudent, aTeacher, at, aVehicle, emptySchool } from '../../../test/school';
import { acknowledge, openScreen, startScreens } from '../../../test/screens';
import { calendarEvents } from '../../core/events/calendarEvents';
import type { Database } from '../../database/Database';
import type { Student } from '../../model/Student';
import type { NavigationView } from '../../platform/ui';
import { fill, press, seen } from '../../platform/ui/testing';

let db: Database;
let noa: Student;
let navigation: NavigationView;

beforeEach(async () => {
  db = await emptySchool();
  const teacher = await aTeacher({ isActive: 1 });
  const vehicle = await aVehicle();
  noa = await aStudent({ file: { defaultTeacherId: teacher.id, defaultVehicleId: vehicle.id, active: 1 } });
  navigation = await startScreens();
});

const create = (entryType: string, date: string | Date, more: object = {}) =>
  openScreen(
    navigation,
    new calendarEvents.EntryCreationRequested({
      entryType,
      entryDateAndTime: new Date(date),
      studentId: noa.id,
      ...more,
    }),
  );

test('a receipt', async () => {
  await create('studentReceipt', '2026-03-01 10:00:45');
  // Added as binary fractions, 33.3 and 66.6 give 99.89999999999999, so both the question and the
  // stored sum show 99.9 only if the total is rounded.
  fill('סכום', 33.3);
  press('הוסף אמצעי תשלום נוסף');
  fill('סכום', 66.6);
  press('אישור');
  await acknowledge('סה"כ: 99.9₪', 'כן');
  await acknowledge('שליחת מסמך כספי', 'ביטול');
  await vi.waitFor(() => expect(seen('h1')?.textContent).toBe('יומן'));
  expect(await db.values('SELECT readonly_sum FROM receipts')).toEqual([99.9]);
  // The 45 seconds have to survive the editor.
  expect(await db.values('SELECT start FROM entries')).toEqual([at('2026-03-01 10:00:45')]);
});
