/*
 * Drives the management tools as a user would, through the real screens and a fresh database, and
 * then checks what was stored or said. Every test opens the screen with open(), presses a button
 * by its text, answers the dialogs with choose() and closes messages with acknowledge(). The
 * database, the navigation and two vehicles are shared variables; beforeEach fills the first and
 * the last, and open() sets the navigation, so it has to come before anything that uses it.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { aStudent, aTest, at, aVehicle, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, startScreens } from '../../../test/screens';
import { useOwnVendor } from '../../../test/vendor';
import { controllerEvents } from '../../core/events/controllerEvents';
import { logger } from '../../core/Log';
import type { database } from '../../database/Database';
import { Person } from '../../model/Person';
import { Tester } from '../../model/Tester';
import type { Vehicle } from '../../model/Vehicle';
import { CheckboxField, type NavigationView } from '../../platform/ui';
import { press, seen } from '../../platform/ui/testing';

let db: typeof database;
let navigation: NavigationView;
let mazda: Vehicle;
let nameless: Vehicle;

beforeEach(async () => {
  db = await emptySchool();
  // The awaits in the array run from left to right, so the Mazda is stored first. The second
  // vehicle gets no description and is therefore listed by its number, 12-345-67.
  [mazda, nameless] = [await aVehicle({ description: 'מאזדה' }), await aVehicle()];
});

const open = async () => {
  navigation = await startScreens();
  return openScreen(navigation, new controllerEvents.ManagementToolsRequested());
};
/** Chooses on the list or sheet with that title. */
const choose = async (title: string, option: string) => {
  // Waits for a dialog that isn't on its way out and bears the title, so that the list of the
  // question before isn't taken for this one.
  const list = await vi.waitFor(() => {
    const found = seen('dialog:not(.leaving)');
    expect(found?.textContent).toContain(title);
    return found!;
  });
  const found = [...list.querySelectorAll<HTMLElement>('[role=option]')].find((one) => one.textContent === option);
  found!.click();
  // Some of these dialogs close on the option itself and have no such button, hence the optional
  // click.
  const confirm = [...list.querySelectorAll('button')].find(({ textContent }) => textContent === 'אישור');
  confirm?.click();
  // The next question may come up right after this one, so the old list must have left the
  // document first.
  await vi.waitFor(() => expect(list.isConnected).toBe(false));
};

test('students move from one vehicle to another: all, some groups, or those that are ticked', async () => {
  // Both students start on the Mazda and differ in being active, which is what the group boxes go
  // by.
  const [noa, dan] = [
    await aStudent({ person: { firstName: 'נועה' }, file: { defaultVehicleId: mazda.id, active: 1 } }),
    await aStudent({ person: { firstName: 'דן' }, file: { defaultVehicleId: mazda.id, active: 0 } }),
  ];
  await open();
  press('העברת תלמידים מרכב לרכב');
  await choose('רכב ישן', 'מאזדה');
  expect(seen('dialog:not(.leaving)')?.textContent ?? '').not.toContain('מאזדה');
  await choose('רכב חדש', '12-345-67');
  const screen = await arrives(navigation, 'העברת תלמידים');
  expect(screen.textContent).toContain('ממאזדה ל12-345-67');
  const boxes = () => Object.fromEntries(screen.all(CheckboxField).map((box) => [box.label, box.checked]));
  const tick = (label: string) => {
    const box = screen.all(CheckboxField).find((one) => one.label === label)!;
    box.querySelector('input')!.click();
  };
  tick('פעילים בלבד');
  expect(boxes()).toEqual({
    'סמן הכל': false,
    'פעילים בלבד': true,
    'לא פעילים בלבד': false,
    'נועה לוי': true,
    'דן לוי': false,
  });
  // Ticking one student by hand adds him to those ticked and clears the group box, since the
  // choice is no longer just the active ones.
  tick('דן לוי');
  expect(boxes()).toMatchObject({ 'פעילים בלבד': false, 'נועה לוי': true, 'דן לוי': true });
  // Noa is unticked again, so Dan is the only one left to move: her file keeps the Mazda and his
  // gets the other vehicle.
  tick('נועה לוי');
  press('אישור');
  await arrives(navigation, 'כלי ניהול');
  const vehicles = await db.values('SELECT defaultVehicleId FROM studentFiles ORDER BY rowid');
  expect([noa, dan].map((_, i) => vehicles[i])).toEqual([mazda.id, nameless.id]);
});

test('tests move from one examiner to another, and a failure is told as one', async () => {
  // Stored in this order in an empty school, the two get ids 1 and 2, which the booking below and
  // the last expectation rely on.
  for (const firstName of ['דוד', 'רות']) {
    const tester = new Tester();
    tester.person = new Person({ firstName, lastName: 'כהן' });
    await tester.saveIncludingHasOneAssociations();
  }
  const student = await aStudent();
  await aTest({ fileId: student.files.first()!.id, start: '2026-03-01 09:00', testerId: 1 });
  await open();
  const transfer = async () => {
    press('העברת טסטים מטסטר לטסטר');
    await choose('מקור', 'דוד כהן');
    await choose('יעד', 'רות כהן');
  };
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Makes SQLite abort every update of a test, so the first transfer fails in the database itself.
  // Once the trigger is dropped, the same steps succeed.
  await db.executeQuery("CREATE TRIGGER full BEFORE UPDATE ON tests BEGIN SELECT raise(ABORT, 'no'); END");
  await transfer();
  await acknowledge('הפעולה נכשלה');
  await db.executeQuery('DROP TRIGGER full');
  await transfer();
  await acknowledge('בוצע בהצלחה');
  expect(await db.values('SELECT testerId FROM tests')).toEqual([2]);
});

test('expenses move from one type to another', async () => {
  // Looks the ids up by name among the expense types that a new school already has, so the test
  // doesn't depend on their numbers.
  const typeOf = (name: string) => db.number('SELECT rowid FROM expenseTypes WHERE name = ?', [name]);
  await db.query('INSERT INTO expenses (expenseTypeId) VALUES (?)', [await typeOf('דלק')]);
  await open();
  press('העברת הוצאות מסוג הוצאה לסוג הוצאה');
  await choose('מקור', 'דלק');
  await choose('יעד', 'סולר');
  await acknowledge('בוצע בהצלחה');
  expect(await db.values('SELECT expenseTypeId FROM expenses')).toEqual([await typeOf('סולר')]);
});

test('rides go back to the midnight of their day', async () => {
  const store = (time: string) => db.query('INSERT INTO vehicleMileageEntries (date) VALUES (?)', [at(time)]);
  // The rides at 13:45 and 12:00 must go back to midnight, while the one at 00:30 is expected to
  // stay where it is.
  for (const time of ['2026-03-01 13:45', '2026-03-01 00:30', '2026-03-27 12:00']) await store(time);
  await open();
  press('הפעלת מד אוץ');
  await vi.waitFor(async () =>
    expect(await db.values('SELECT date FROM vehicleMileageEntries ORDER BY rowid')).toEqual([
      at('2026-03-01'),
      at('2026-03-01 00:30'),
      at('2026-03-27'),
    ]),
  );
});

test('the server’s refusal is told, whatever was asked of it', async () => {
  const vendor = useOwnVendor();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  await open();
  // Set only after the screen is open, so that opening it isn't affected by the failing server.
  await vendor.behave('*', 'fail');
  for (const [tool, message] of [
    ['גיבוי נתונים', 'הגיבוי נכשל'],
    ['שחזור פרמטרים', 'העדכון נכשל, נסה שוב'],
    ['דווח שגיאות', 'הדיווח נכשל, בדוק את החיבור לאינטרנט'],
  ] as const) {
    press(tool);
    // Far above the default of one second, as a tool may take a while before it gives up on the
    // server.
    await vi.waitFor(() => expect(seen('dialog:not(.leaving)')?.textContent).toContain(message), { timeout: 15_000 });
    await acknowledge(message);
  }
  // With the server answering again, the same button must report success.
  await vendor.behave('*', 'answer');
  press('דווח שגיאות');
  await acknowledge('דו"ח נשלח');
});

test('a copy for the device waits four to six minutes, and is saved under its name', async () => {
  // Resolves at once, so the test doesn't wait for minutes; the length asked for is read from the
  // recorded call at the end.
  const sleep = vi.spyOn(logger, 'sleep').mockResolvedValue();
  const saved: string[] = [];
  // A download is a click on a link with a download name. Catching the click keeps the browser
  // from saving a file and gives the name to check.
  const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    saved.push(this.download);
  });
  onTestFinished(() => {
    sleep.mockRestore();
    click.mockRestore();
  });
  await open();
  press('גיבוי נתונים מקומי');
  await acknowledge('TamrixBackup.db');
  expect(saved).toEqual(['TamrixBackup.db']);
  expect([4, 5, 6]).toContain(sleep.mock.calls[0]![0] / 60_000);
});
