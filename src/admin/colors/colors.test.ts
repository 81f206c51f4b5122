/*
 * Drives the colour pages through the settings screen as a user would, and compares what is shown
 * with what the managers and the tables hold after confirming. Each test starts from one vehicle
 * in use and one out of use, and stores its own rules before it starts the screens. The helpers
 * work on the shared navigation, so startScreens must have run before they are called.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { aTeacher, aVehicle, emptySchool } from '../../../test/school';
import { arrives, openScreen, startScreens } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import type { Database } from '../../database/Database';
import { calendarColorRulesManager } from '../../managers/CalendarColorRulesManager';
import { settingsManager } from '../../managers/SettingsManager';
import { studentListColorRulesManager } from '../../managers/StudentListColorRulesManager';
import { CalendarColorRule } from '../../model/CalendarColorRule';
import { StudentListColorRule } from '../../model/StudentListColorRule';
import type { Vehicle } from '../../model/Vehicle';
import { CheckboxField, type NavigationView, SelectField } from '../../platform/ui';
import { isMasked } from '../../platform/ui/Mask';
import { fill, press, seen } from '../../platform/ui/testing';
import { RuleLine } from './RuleLine';

let db: Database;
let car: Vehicle;
let navigation: NavigationView;

beforeEach(async () => {
  db = await emptySchool();
  await db.query('DELETE FROM vehicles');
  await aTeacher();
  car = await aVehicle({ description: 'סקודה' });
  await aVehicle({ description: 'מאזדה', active: 0 });
});

const openColors = async (tab: string) => {
  await openScreen(navigation, new controllerEvents.EditSettingsRequested());
  press(tab);
  // The page loads its rules and vehicles first, so the sample appears only some time after the
  // tab was pressed.
  await vi.waitFor(() => expect([isMasked(), seen('.color-sample') !== undefined]).toEqual([false, true]));
};
/** The bar takes the next tap once it has done with one. */
const tap = async (button: string) => {
  press(button);
  await new Promise((resolve) => setTimeout(resolve));
};
const confirm = async () => {
  press('אישור');
  await arrives(navigation, 'יומן');
};
/**
 * Lines on a tab or screen that is not showing are left out.
 */
const lines = () => navigation.all(RuleLine).filter((line) => line.checkVisibility());
/** What each rule is for. */
const shown = () => lines().map((line) => line.all(SelectField).map(({ selected }) => selected?.text));
const sample = () => {
  const { backgroundColor, color } = getComputedStyle(seen('.color-sample')!);
  return [backgroundColor, color];
};
const stored = (table: string) =>
  db.query(`SELECT vehicleId, status, background, isDeleted FROM ${table}`).then(({ rows }) => rows);

test('rules are added for what has none, recoloured and deleted, and hold once they are confirmed', async () => {
  await new CalendarColorRule({ vehicleId: car.id, status: 2, background: '00FF00', font: '' }).save();
  navigation = await startScreens();
  await openColors('צבעי היומן');
  // The last choice varies fastest, and the rule for everything else already holds the combination
  // of zeros. The three new rules therefore get statuses 1, 2 and 3 with no vehicle.
  for (const _ of [1, 2, 3]) await tap('הוסף');
  expect(shown()).toEqual([
    ['סקודה', 'הכל', 'בוצע'],
    ['ללא', 'הכל', 'הזמנה'],
    ['ללא', 'הכל', 'בוצע'],
    ['ללא', 'הכל', 'בוטל'],
  ]);
  const offered = lines()[1]!
    .get(SelectField, 'status')
    .options.map(({ text }) => text);
  // The second line has status 1. The rule for everything else takes status 0, and the two lines
  // below it take 2 and 3, so its own status and the last one remain.
  expect(offered).toEqual(['הזמנה', 'בוטל וחוייב']);
  fill('רקע', 'FF0000', lines()[1]);
  // One stored rule and one that was only just added: the first has to be marked in its table, the
  // second must leave no row.
  for (const index of [0, 2]) lines()[index]!.get(CheckboxField).checked = true;
  await tap('מחק');
  expect(shown()).toHaveLength(2);
  // Nothing has been confirmed yet, so the manager still has the rule as it was stored, even with
  // its empty font, which the page fills in for its own copy.
  expect(calendarColorRulesManager.getAllCalendarColorRules().records).toMatchObject([
    { background: '00FF00', font: '', isDeleted: 0 },
  ]);
  await confirm();
  expect(await stored('calendarColorRules')).toEqual([
    [car.id, 2, '00FF00', 1],
    [0, 0, 'FFFFFF', 0],
    [0, 1, 'FF0000', 0],
    [0, 3, 'FFFFFF', 0],
  ]);
  // Four rows are stored, but the deleted one does not count.
  expect(calendarColorRulesManager.getAllCalendarColorRules().getCount()).toBe(3);
});

test('the calendar has its own colours until a rule is confirmed, and again once the last one has gone', async () => {
  const known = () => calendarColorRulesManager.getAllCalendarColorRules().getCount();
  navigation = await startScreens();
  await openColors('צבעי היומן');
  // Going to red and back leaves the rule for everything else black on white. With the added rule
  // removed too, it stands alone and has never been stored, so saving drops it.
  fill('רקע', 'FF0000');
  fill('רקע', 'FFFFFF');
  await tap('הוסף');
  lines()[0]!.get(CheckboxField).checked = true;
  await tap('מחק');
  await confirm();
  expect(known()).toBe(0);
  await openColors('צבעי היומן');
  await tap('הוסף');
  await confirm();
  // The added rule and the one for everything else, which is stored along with it.
  expect(known()).toBe(2);
  await openColors('צבעי היומן');
  lines()[0]!.get(CheckboxField).checked = true;
  await tap('מחק');
  await confirm();
  // Now the rule for everything else is a stored one. It goes because the rule deleted beside it
  // was the last other one.
  expect(known()).toBe(0);
});

test('the sample has the colours that the calendar will give', async () => {
  for (const [vehicleId, status, background] of [
    [0, 0, '0000FF'],
    [0, 1, '00FF00'],
    [car.id, 1, 'FF0000'],
  ] as const) {
    await new CalendarColorRule({ vehicleId, status, background, font: 'FFFFFF' }).save();
  }
  navigation = await startScreens();
  await openColors('צבעי היומן');
  // The lines of the rules have fields with the same labels, so the search is kept to the field
  // set of the sample.
  const test = [...navigation.querySelectorAll<HTMLElement>('.field-set')].find((one) => one.title === 'בדיקה')!;
  // The sample begins with no vehicle and status 1, as the option for all statuses is not offered
  // there. The rule for status 1 is green.
  expect(sample()).toEqual(['rgb(0, 255, 0)', 'rgb(255, 255, 255)']);
  fill('רכב', car.id, test);
  expect(sample()[0]).toBe('rgb(255, 0, 0)');
  fill('סטטוס', 2, test);
  // No rule is for status 2, so the blue one for everything else applies.
  expect(sample()[0]).toBe('rgb(0, 0, 255)');
});

test('the two sets of the list of students are never mixed, however quickly they are exchanged', async () => {
  // This is the vehicle out of use, which was stored right after the car, so the rule shows only
  // in the set for all vehicles.
  await new StudentListColorRule({ vehicleId: car.id + 1, status: 1, background: 'FF0000', font: '000000' }).save();
  navigation = await startScreens();
  await openColors('צבעי התלמיד');
  expect(shown()).toEqual([]);
  await tap('הוסף');
  expect(shown()).toEqual([['סקודה', 'הכל']]);
  // Three switches from on end at off. The rule added above was never confirmed and is gone with
  // its set.
  for (const _ of [1, 2, 3]) press('להציג רק רכבים פעילים?');
  await vi.waitFor(() => expect([isMasked(), shown()]).toEqual([false, [['מאזדה', 'פעיל']]]));
  await tap('הוסף');
  expect(shown()).toEqual([
    ['מאזדה', 'פעיל'],
    ['סקודה', 'הכל'],
  ]);
  await confirm();
  expect(settingsManager.getUserSetting('displayActiveVehicle')).toBe(0);
  // The two lines and the rule for everything else.
  expect(studentListColorRulesManager.getStudentListColorRules(0).getCount()).toBe(3);

  await openColors('צבעי התלמיד');
  press('להציג רק רכבים פעילים?');
  await vi.waitFor(() => expect([isMasked(), shown()]).toEqual([false, [['סקודה', 'הכל']]]));
  await confirm();
  const general = (await stored('studentListColorRule')).filter(([vehicleId]) => vehicleId === 0);
  // Both sets share the rule for everything else. Had the second set not found it, confirming
  // would have stored another row for vehicle 0.
  expect(general).toEqual([[0, 0, 'FFFFFF', 0]]);
});
