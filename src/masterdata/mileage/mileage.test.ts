/*
 * Tests the mileage entry in two parts: the comparison of readings on bare records, and the whole
 * screen with a database behind it. The screen tests share a setup with two vehicles and one ride
 * of 400 to 480 on 1 March, and begin on the empty 2 March. They type, press and answer questions
 * as a user would, then look at the fields and at the stored rows.
 */
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { aLesson, aStudent, aTest, at, aVehicle, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, startScreens } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import { eventCentral } from '../../core/events/EventCentral';
import { database } from '../../database/Database';
import { settingsManager } from '../../managers/SettingsManager';
import { vehiclesManager } from '../../managers/VehiclesManager';
import { Vehicle } from '../../model/Vehicle';
import { VehicleMileageEntry } from '../../model/VehicleMileageEntry';
import { today, toSeconds } from '../../platform/DateUtils';
import { DateTimePickerField, findField, type NavigationView, SelectField } from '../../platform/ui';
import { fill, press, seen } from '../../platform/ui/testing';
import { checkReadings } from './checkReadings';
import { MileageRow } from './MileageRow';

describe('readings are compared with the one before', () => {
  const LOW = 'התחלה נמוכה מיום קודם';
  const WRONG = 'סוף לא יכול להיות נמוך מהתחלה';
  // Each case gives a name, the reading before the day, the pairs of start and end, the expected
  // message, and the index of the ride it belongs to. In the second case 500 is below the end of
  // 520 but above the start of 480, and so passes.
  test.for([
    ['the larger reading of the day before counts', 480, [[450, 0]], LOW, 0],
    [
      'later rides with where the one before began',
      480,
      [
        [480, 520],
        [500, 550],
      ],
      undefined,
    ],
    [
      'and are still told of',
      480,
      [
        [480, 520],
        [450, 0],
      ],
      LOW,
      1,
    ],
    ['an end may be missing', 0, [[520, 0]], undefined],
    [
      'an end before its start is wrong, whatever else is odd',
      600,
      [
        [480, 500],
        [520, 510],
      ],
      WRONG,
      1,
    ],
    ['a start that was left out is no reading', 480, [[0, 520]], undefined],
    ['its end is one', 480, [[0, 470]], LOW, 0],
    ['an untouched ride has none', 480, [[0, 0]], undefined],
  ] as const)('%s', ([, lastKm, readings, message, index]) => {
    const rides = readings.map(([startKm, endKm]) => new VehicleMileageEntry({ startKm, endKm }));
    const { error, warning } = checkReadings(rides, lastKm);
    // checkReadings returns an error without the warning, so at most one of the two is there.
    const finding = error ?? warning;
    expect(finding?.message).toBe(message);
    // Cases without an index expect no finding at all.
    if (index !== undefined) expect(finding?.ride).toBe(rides[index]);
  });
});

describe('a day’s mileage', () => {
  let navigation: NavigationView;
  let mazda: Vehicle;
  let truck: Vehicle;

  const open = () => openScreen(navigation, new controllerEvents.MileageEditRequested());
  const rows = () => navigation.activeView!.all(MileageRow);
  const readings = () => rows().map((row) => ['startKm', 'endKm'].map((name) => findField(row, name)!.value));
  const shown = () => navigation.activeView!.textContent!;
  // Reads the table directly, so that the result doesn't depend on the screen's own state. Deleted
  // rides are left out, and rowid gives the order of insertion.
  const inDatabase = async () =>
    (
      await database.query(
        'SELECT startKm, endKm, type, comment FROM vehicleMileageEntries WHERE isDeleted = 0 AND date = ? ORDER BY rowid',
        [at('2026-03-02')],
      )
    ).rows;
  // Setting the value sets off the picker's change and with it a load that isn't awaited here;
  // callers wait for what they expect to see.
  const chooseDay = (date: string) => {
    navigation.activeView!.get(DateTimePickerField).value = new Date(`${date} 00:00`);
  };
  // Looks up the focused input anew for each key, so the entries land wherever Enter has led.
  const type = (...keys: (number | 'Enter')[]) => {
    for (const key of keys) {
      const input = document.activeElement as HTMLInputElement;
      if (key === 'Enter') input.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }));
      else {
        // A value set by script fires no input event, so the field has to be told by hand.
        input.value = String(key);
        input.dispatchEvent(new InputEvent('input', { bubbles: true }));
      }
    }
  };
  // A save is over when the warning about unsaved changes has gone, which happens after the
  // reload.
  const saves = async () => {
    press('אישור');
    await vi.waitFor(() => expect(isUnsaved()).toBe(false));
    await arrives(navigation, 'מד-אוץ');
  };
  const isUnsaved = () => shown().includes('שים לב, יש שינויים שלא נשמרו');

  beforeEach(async () => {
    const school = await emptySchool();
    // Leaves just the two vehicles below, so that the list of offered ones can be compared in
    // full.
    await school.query('DELETE FROM vehicles');
    mazda = await aVehicle({ description: 'מאזדה' });
    truck = await aVehicle({ description: 'משאית' });
    const ride = { vehicleId: mazda.id, date: at('2026-03-01') };
    // Makes 480 the previous reading for 2 March, on which the limits in the tests below rest.
    await new VehicleMileageEntry({ ...ride, startKm: 400, endKm: 480 }).save();
    await settingsManager.setUserSetting('defaultVehicleIdForSpeedometerView', mazda.id);
    navigation = await startScreens();
    await open();
    chooseDay('2026-03-02');
    // Waits for the chosen day's load; entries made earlier would be replaced by it.
    await vi.waitFor(() => expect(shown()).toContain('ק"מ קודם שהוזן : 400 בתאריך: ראשון, 01-03-2026'));
    await arrives(navigation, 'מד-אוץ');
  });

  test('is typed without lifting the hands, summed up, and stored without the row that was left empty', async () => {
    const { files } = await aStudent();
    const item = { fileId: files.first()!.id, vehicleId: mazda.id };
    await aLesson({ ...item, start: '2026-03-02 09:00', minutes: 100 });
    await aTest({ ...item, start: '2026-03-02 12:00', isInternal: 1, passed: 1 });
    findField(rows()[0]!, 'startKm')!.focus();
    // No pause between the keys: Enter behind the last reading has to add a row and focus its
    // start before the next number is typed. The last Enter leaves a third, blank row.
    type(480, 'Enter', 550, 'Enter', 550, 'Enter', 560, 'Enter');
    expect(readings()).toEqual([
      [480, 550],
      [550, 560],
      [null, null],
    ]);
    press('פרטי', rows()[1]);
    fill('הערה', 'קניות', rows()[1]);
    type('Enter');
    expect(isUnsaved()).toBe(true);
    await saves();
    // Two rows, not three: the blank ride isn't among the changes. 0 is work, 1 is private.
    expect(await inDatabase()).toEqual([
      [480, 550, 0, ''],
      [550, 560, 1, 'קניות'],
    ]);
    const summary = [...navigation.activeView!.querySelectorAll('dd')].map(({ textContent }) => textContent);
    // 100 minutes make 2.5 lessons; 10 km are private and 70 for work, 80 together. With one
    // internal test, 70 / 3.5 gives 20.00.
    expect(summary).toEqual(['2.5', '10', '1', '70', '0', '80', '20.00']);
  });

  test('an empty day has one ride to fill in; untouched, it is neither stored nor missed', async () => {
    // The blank ride offered on an empty day already counts, so a second one is refused.
    press('הוסף');
    await acknowledge('כבר קיימת רשומה ריקה');
    await saves();
    expect(readings()).toEqual([[null, null]]);
    expect(await inDatabase()).toEqual([]);
    // Changes the day without a question, which shows that the blank ride doesn't pass for unsaved
    // work.
    chooseDay('2026-03-01');
    await vi.waitFor(() => expect(readings()).toEqual([[400, 480]]));
  });

  test('readings go only when the user says so; otherwise the pickers go back', async () => {
    fill('סיום', 500);
    fill('רכב', truck.id);
    await acknowledge('האם לבטל את השינויים?', 'לא');
    expect(findField(navigation.activeView!, 'dailyMileageDatePicker')?.storedValue).toBe(at('2026-03-02'));
    // After "no", the entered 500 is still there and the vehicle picker is back on the first
    // vehicle.
    expect([readings(), seen('.select-field')?.textContent]).toEqual([[[null, 500]], 'רכבמאזדה']);
    fill('רכב', truck.id);
    await acknowledge('האם לבטל את השינויים?', 'כן');
    // The second vehicle has no entries, so this text shows that its load has finished.
    await vi.waitFor(() => expect(shown()).toContain('לא הוזנו רשומות מד-אוץ לרכב'));
    expect([readings(), isUnsaved()]).toEqual([[[null, null]], false]);
  });

  test('asked for again, it begins with today and offers the vehicles that have come meanwhile', async () => {
    await vehiclesManager.saveVehicle(new Vehicle({ description: 'אוטובוס' }));
    const ask = () => eventCentral.fire(null, new controllerEvents.MileageEditRequested());
    const day = () => findField(navigation.activeView!, 'dailyMileageDatePicker')?.storedValue;
    fill('סיום', 500);
    ask();
    const offered = () => navigation.activeView!.get(SelectField).options.map(({ text }) => text);
    await vi.waitFor(() => expect(offered()).toEqual(['אוטובוס', 'מאזדה', 'משאית']));
    // With unsaved work the request renews the choice of vehicles but keeps the day and the
    // entered 500.
    expect([day(), readings()]).toEqual([at('2026-03-02'), [[null, 500]]]);
    // An end of 500 without a start passes unasked: it isn't below 480, and the gap is measured
    // from starts only.
    await saves();
    ask();
    await vi.waitFor(() => expect(day()).toBe(toSeconds(today())));
  });

  test('left open over night, it asks for the new day’s readings', async () => {
    // Only Date is faked; real timers keep running, on which the waiting helpers depend.
    vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-02 21:00') });
    onTestFinished(() => void vi.useRealTimers());
    const day = () => findField(navigation.activeView!, 'dailyMileageDatePicker')?.storedValue;
    // The screen from the setup was opened under the real date. It is opened anew so that it takes
    // 2 March for today.
    press('חזור');
    await openScreen(navigation, new controllerEvents.MileageEditRequested());
    vi.setSystemTime(new Date('2026-03-03 07:00'));
    // Stands for the user's return to the page, on which the screen compares the dates.
    document.dispatchEvent(new Event('visibilitychange'));
    expect(day()).toBe(at('2026-03-03'));
    await arrives(navigation, 'מד-אוץ');
  });

  test('a refused reading is marked in its row, and stands in nobody’s way once its ride is removed', async () => {
    fill('התחלה', 480);
    fill('סיום', 490);
    await saves();
    press('הוסף');
    await new Promise((resolve) => setTimeout(resolve));
    fill('התחלה', 520);
    fill('סיום', 510);
    press('אישור');
    await acknowledge('סוף לא יכול להיות נמוך מהתחלה');
    const marked = rows().map((row) => findField(row, 'endKm')!.invalid);
    expect(marked).toEqual([false, true]);
    // 300 is below that ride's start of 480 and would be refused, had the ride not been removed
    // before the save.
    fill('סיום', 300, rows()[0]);
    press('מחק נסיעה', rows()[0]);
    await acknowledge('האם אתה בטוח?', 'כן');
    fill('סיום', 530);
    await saves();
    // The first ride was stored, so its removal reaches the database through the mark; the query
    // leaves it out.
    expect(await inDatabase()).toEqual([[520, 530, 0, '']]);
  });

  test('odd readings are stored only if the user means them', async () => {
    fill('התחלה', 450);
    press('אישור');
    await acknowledge('התחלה נמוכה מיום קודם', 'חזור');
    // 981 is 501 above the previous 480, the smallest start that brings the question about the
    // gap.
    fill('התחלה', 981);
    press('אישור');
    await acknowledge('קיים פער של מעל 500 ק"מ', 'לא');
    expect([isUnsaved(), await inDatabase()]).toEqual([true, []]);
    press('אישור');
    await acknowledge('קיים פער של מעל 500 ק"מ', 'כן');
    await vi.waitFor(() => expect(isUnsaved()).toBe(false));
    // The missing end is stored as 0.
    expect(await inDatabase()).toEqual([[981, 0, 0, '']]);
  });
});
