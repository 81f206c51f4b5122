/*
 * Drives the charge editor through its screens and compares the rows that end up in the database.
 * Before each test the school is emptied and filled again with one student, two teachers and two
 * vehicles, which the tests share through module variables. They cover creating a charge and a
 * discount, a cancellation that happens while the editor is open, and changing a discount that is
 * already cancelled.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { aCharge, aStudent, aTeacher, at, aVehicle, emptySchool } from '../../test/school';
import { acknowledge, openScreen, startScreens } from '../../test/screens';
import { calendarEvents } from '../core/events/calendarEvents';
import { controllerEvents } from '../core/events/controllerEvents';
import { database } from '../database/Database';
import { chargesManager } from '../managers/ChargesManager';
import { Entry } from '../model/Entry';
import type { Student } from '../model/Student';
import { StudentFile } from '../model/StudentFile';
import type { Teacher } from '../model/Teacher';
import type { Vehicle } from '../model/Vehicle';
import { VehicleTeacher } from '../model/VehicleTeacher';
import { findField, type NavigationView } from '../platform/ui';
import { fill, press } from '../platform/ui/testing';
import type { Screen } from '../ui/Screen';

const { STATUS_COMPLETE, STATUS_CANCELLED } = Entry;
const NOON = '2026-03-01 12:00';

let navigation: NavigationView;
let noa: Student;
let teacher: Teacher;
/**
 * Both are undefined until `beforeEach` has run, which is why the tests write `mazda!` and `bus!`.
 */
let [mazda, bus]: Vehicle[] = [];

beforeEach(async () => {
  await emptySchool();
  // This teacher comes first in the table and isn't kept. An editor that simply took the first
  // teacher would store the wrong id.
  await aTeacher();
  teacher = await aTeacher();
  mazda = await aVehicle({ description: 'מאזדה' });
  bus = await aVehicle({ description: 'אוטובוס', active: 0 });
  // The student gets two files that differ: this one is inactive and has a default vehicle, the
  // next is active and has a default teacher but no vehicle.
  noa = await aStudent({ file: { defaultVehicleId: mazda.id, active: 0 } });
  await new StudentFile({ studentId: noa.id, defaultTeacherId: teacher.id, active: 1 }).save();
  await new VehicleTeacher({ teacherId: teacher.id, vehicleId: mazda.id }).save();
  navigation = await startScreens();
});

/**
 * The tests compare these columns by position, so their order matters; `slice(0, 2)` below takes
 * price and status. There is no ORDER BY, which is enough while each test stores a single charge.
 */
const stored = async () =>
  (
    await database.query(
      `SELECT price, status, start, finish, comment, studentFileId, teacherId, vehicleId FROM charges
       JOIN studentEntries ON studentEntries.rowid = studentEntryId JOIN entries ON entries.rowid = entryId`,
    )
  ).rows;
/**
 * The active view is looked up anew at each call, so after a second editor opens this finds the
 * fields of that one.
 */
const shown = (name: string) => findField(navigation.activeView!, name)!;
const closes = (editor: Screen) => vi.waitFor(() => expect(editor.isDestroyed).toBe(true));

// The last value is the price as stored. The user types 120 in both cases, and the discount is
// stored as -120.
test.each([
  [true, 'חיוב', 120],
  [false, 'הנחה', -120],
])('a new one is complete at once, on the first file of the student; charge: %s', async (isCharge, kind, price) => {
  const editor = await openScreen(
    navigation,
    new calendarEvents.EntryCreationRequested({
      entryType: 'charge',
      entryDateAndTime: new Date(NOON),
      studentId: noa.id,
      entryParams: { isCharge },
    }),
  );
  expect(editor.title).toBe(`הוסף ${kind}`);
  expect(shown('chooseStudent').disabled).toBe(true);
  // Zero, a negative amount and an empty field get the same refusal. The editor stays open after
  // each, so the next amount can be typed into it.
  for (const amount of [0, -5, null]) {
    fill('סכום', amount);
    press('אישור');
    await acknowledge('סכום לא יכול להיות ריק, שלילי או 0');
  }
  fill('סכום', 120);
  fill('הערה', 'ספר תאוריה');
  press('אישור');
  await closes(editor);
  const [file] = noa.files;
  // Start and finish are equal because a charge has no duration.
  expect(await stored()).toEqual([
    [price, STATUS_COMPLETE, at(NOON), at(NOON), 'ספר תאוריה', file!.id, teacher.id, mazda!.id],
  ]);

  // The school was emptied before, so the charge just stored has id 1. Its kind is now told from
  // the sign of the price, while the amount is shown as 120 either way.
  const again = await openScreen(
    navigation,
    new controllerEvents.EntryEditRequested({ modelName: 'Charge', entryId: 1 }),
  );
  expect([again.title, shown('price').value]).toEqual([`ערוך ${kind}`, 120]);
});

test('what was cancelled while its editor was open is shown so before it is changed', async () => {
  const fileId = noa.files.first()!.id;
  const charge = await aCharge({ fileId, start: NOON, price: 55, teacherId: teacher.id, vehicleId: bus!.id });
  const request = new controllerEvents.EntryEditRequested({ modelName: 'Charge', entryId: charge.id });
  await openScreen(navigation, request);
  fill('סכום', 65);
  // This changes the stored charge behind the open editor, which still holds the former status and
  // the typed 65.
  await chargesManager.changeStatus(charge, STATUS_CANCELLED);
  press('אישור');
  await acknowledge('הרשומה בוטלה בינתיים');
  // The typed 65 is given up: the field shows 55 again, and the row keeps its price with the new
  // status.
  expect([shown('price').value, (await stored())[0]!.slice(0, 2)]).toEqual([55, [55, STATUS_CANCELLED]]);
});

test('a cancelled discount keeps its status and a vehicle that is out of use; date and amount can change', async () => {
  // The negative price is what makes this a discount, so the 30 typed below is stored as -30.
  const discount = await aCharge({
    fileId: noa.files.first()!.id,
    start: NOON,
    price: -1,
    status: STATUS_CANCELLED,
    teacherId: teacher.id,
    vehicleId: bus!.id,
  });
  const editor = await openScreen(
    navigation,
    new controllerEvents.EntryEditRequested({ modelName: 'Charge', entryId: discount.id }),
  );
  expect(['studentFile', 'entryDate', 'price'].map((name) => shown(name).disabled)).toEqual([true, false, false]);
  fill('סכום', 30);
  fill('תאריך', new Date('2026-03-02'));
  press('אישור');
  await closes(editor);
  // The date field moves the day alone; noon is kept, for the start and the finish.
  const start = at('2026-03-02 12:00');
  expect(await stored()).toEqual([
    [-30, STATUS_CANCELLED, start, start, '', noa.files.first()!.id, teacher.id, bus!.id],
  ]);
});
