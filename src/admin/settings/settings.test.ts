/*
 * Runs the settings screen from end to end on a school whose one teacher is the owner. The usual
 * path is that openSettings puts the screen into a shared variable and waits for a tab, fields are
 * changed, confirm returns to the calendar, and the outcome is read from the settings manager, the
 * database or the events heard. Since shownValue looks into that shared variable, it has to be
 * reassigned whenever the settings open again. The last group goes on to the income-tax advances,
 * which are opened from the settings.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { hear } from '../../../test/heard';
import { aTeacher, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, startScreens } from '../../../test/screens';
import { useOwnVendor } from '../../../test/vendor';
import { controllerEvents } from '../../core/events/controllerEvents';
import type { UserSettingKey } from '../../core/userSettings';
import type { Database } from '../../database/Database';
import { isWithinLimit } from '../../finance/documents/confirmTotal';
import { settingsManager } from '../../managers/SettingsManager';
import { teachersManager } from '../../managers/TeachersManager';
import { StandardTestTime } from '../../model/StandardTestTime';
import type { Teacher } from '../../model/Teacher';
import { addDays, today, toSeconds } from '../../platform/DateUtils';
import { CheckboxField, findField, type NavigationView, type SpinnerField, setFieldValue } from '../../platform/ui';
import { isMasked } from '../../platform/ui/Mask';
import { fill, press, seen } from '../../platform/ui/testing';
import type { Screen } from '../../ui/Screen';

const { EditSettingsRequested, TeacherEdited, UserSettingsEdited } = controllerEvents;

let db: Database;
let owner: Teacher;
let navigation: NavigationView;
let screen: Screen;

async function openSettings(tab = 'יומן'): Promise<void> {
  screen = await openScreen(navigation, new EditSettingsRequested());
  await openTab(tab);
}

async function openTab(title: string): Promise<void> {
  press(title);
  // Waits for the mask to go and for the active tab to hold a field, so that callers can read and
  // fill fields right away.
  await vi.waitFor(() => expect([isMasked(), seen('.tab.active .field') !== undefined]).toEqual([false, true]));
}

/**
 * Waits for the calendar to be back, so a confirmation that is refused makes the calling test fail
 * here. Tests that expect a refusal press the button themselves.
 */
async function confirm(): Promise<void> {
  press('אישור');
  await arrives(navigation, 'יומן');
}

const shownValue = (name: string) => findField(screen, name)!.storedValue;

beforeEach(async () => {
  db = await emptySchool();
  await db.query('DELETE FROM teachers');
  owner = await aTeacher({ id: 0 });
  // The 0 is replaced on saving, and with the table emptied the new id is 1. Later tests load the
  // owner by that number, so a different one has to stop them here.
  expect(owner.id).toBe(1);
  owner.person!.setData({ firstName: 'רון', email: 'ron@example.com', cellPhone: '0501234567' });
  await owner.person!.save();
  navigation = await startScreens();
});

test('a confirmation changes nothing that the user has not changed', async () => {
  // The address is stored beforehand because the settings otherwise take it from the owner's
  // details and store it on confirmation, which would count as a change here.
  await settingsManager.setUserSetting('myEmail', 'ron@example.com');
  const before = settingsManager.getUserSettingsAsDictionary();
  const heard = hear(UserSettingsEdited, TeacherEdited);
  await openSettings();
  await confirm();
  // The default is evaluated only when nothing was heard, and then fails the test at once.
  const [{ event } = expect.fail()] = heard;
  // The event names keys of a tab that was opened even though their values are the same. The
  // address belongs to the tab כללי, which has not been opened yet, so its key is missing.
  expect(event.keys).toContain('calendarHolidayTypes');
  expect(event.keys).not.toContain('myEmail');
  await openSettings();
  // Together with יומן, which opens first, these let six tabs show and read back their values, so
  // a field that does not return what it was given would alter the dictionary.
  for (const tab of ['צבעי היומן', 'צבעי התלמיד', 'פגי תוקף', 'טסטים', 'כללי']) await openTab(tab);
  await confirm();
  expect(settingsManager.getUserSettingsAsDictionary()).toEqual(before);
  expect(heard.map(({ name }) => name)).toEqual(['UserSettingsEdited', 'UserSettingsEdited']);
});

test('a setting that another screen has stored meanwhile stays as that one left it', async () => {
  await settingsManager.setUserSetting('myEmail', 'ron@example.com');
  await openSettings('כללי');
  // The open form still holds the old address at this point. Were all its fields written on
  // confirmation, the old address would overwrite the new one.
  await settingsManager.setUserSetting('myEmail', 'new@example.com');
  setFieldValue(screen, 'defaultHourForExpenses', 510);
  await confirm();
  const { myEmail, defaultHourForExpenses } = settingsManager.getUserSettingsAsDictionary();
  expect([myEmail, defaultHourForExpenses]).toEqual(['new@example.com', 510]);
});

test('an address that only the owner’s details have is stored for the reports as it is shown', async () => {
  await openSettings('כללי');
  expect(shownValue('myEmail')).toBe('ron@example.com');
  await confirm();
  expect(settingsManager.getUserSetting('myEmail')).toBe('ron@example.com');
});

// The stored value may differ from the chosen one. An end of the day at 0 is midnight and becomes
// 24 × 60 = 1440, an emptied duration becomes 0, and an entry type chosen by its entryType alone
// is stored with its icon and text.
test.each<[tab: string, key: UserSettingKey, shown: unknown, chosen: unknown, stored: unknown]>([
  ['יומן', 'startHour', 480, 435, 435],
  ['יומן', 'finishHour', 1320, 0, 1440],
  ['יומן', 'hideCancelledEntries', 1, 0, 0],
  ['יומן', 'weeklyFirstDayOfWeek', 0, 1, 1],
  ['יומן', 'testOtherStudentsDuration', 40, null, 0],
  [
    'יומן',
    'defaultCreateEntry',
    '{"entryType": "lesson1","iconCls": "Steering-Wheel","text": " "}',
    '{"entryType": "lesson1.5"}',
    '{"entryType": "lesson1.5","iconCls": "Steering-Wheel","text": "x1.5"}',
  ],
  ['פגי תוקף', 'notifyEyeExpiredInDays', 15, 30, 30],
  ['טסטים', 'oneHourForDoubleTests', 0, 1, 1],
  ['כללי', 'defaultHourForExpenses', 480, 510, 510],
  ['כללי', 'language', 'Hebrew', 'Arabic', 'Arabic'],
])('on the tab %s, %s is stored as chosen, and shown so the next time', async (tab, key, shown, chosen, stored) => {
  await openSettings(tab);
  expect(shownValue(key)).toBe(shown);
  setFieldValue(screen, key, chosen);
  await confirm();
  expect(settingsManager.getUserSetting(key)).toBe(stored);
  // Loads the settings anew, so that the second look does not rest on what the manager kept from
  // the confirmation.
  await settingsManager.init();
  await openSettings(tab);
  // An emptied field is shown empty again although 0 is stored; the other cases show exactly what
  // was stored.
  expect(shownValue(key)).toBe(chosen === null ? null : stored);
});

test('a day that ends before it begins is refused', async () => {
  await openSettings();
  // The day begins at 480 by default, so this end equals the beginning: equal times are refused
  // too, not just earlier ones.
  setFieldValue(screen, 'finishHour', 480);
  press('אישור');
  await acknowledge('שעת הסיום צריכה להיות אחרי שעת ההתחלה');
  expect(settingsManager.getUserSetting('finishHour')).toBe(1320);
});

test('a greatest sum that is left empty limits nothing', async () => {
  // The limit has to be switched on first, or any sum would pass whatever the empty field means.
  await settingsManager.setUserSetting('stopOnFinancialDocumentIsMaxValue', 1);
  await openSettings('כללי');
  fill('סכום מקסימלי למסמך כספי', null);
  await confirm();
  expect(await isWithinLimit(100_000)).toBe(true);
});

test('the holidays that are ticked are shown, and fetched anew at once', async () => {
  const vendor = useOwnVendor();
  await settingsManager.setUserSetting('calendarHolidayTypes', '[2,5]');
  await openSettings();
  const ticked = () => screen.all(CheckboxField).flatMap(({ checked, label }) => (checked ? [label] : []));
  expect(ticked()).toEqual(['חגים ישראליים', 'חופשות בבתי הספר']);
  press('טען חופשות, חגים ומועדים');
  await acknowledge('החגים, המועדים והחופשות עודכנו בהצלחה');
  // From here on the fetch fails, so the same button must now lead to the message of failure
  // instead of success.
  await vendor.behave('*', 'fail');
  press('טען חופשות, חגים ומועדים');
  await acknowledge('נכשל, נסה שוב');
  // With no box ticked the setting becomes an empty JSON list, which differs from a setting left
  // as it was.
  for (const box of screen.all(CheckboxField)) box.checked = false;
  await confirm();
  expect(settingsManager.getUserSetting('calendarHolidayTypes')).toBe('[]');
});

describe('the owner', () => {
  test('is edited among the settings, and whoever shows the name hears of it', async () => {
    const heard = hear(TeacherEdited);
    await openSettings('כללי');
    expect(shownValue('myEmail')).toBe('ron@example.com');
    fill('שם פרטי', '');
    press('אישור');
    await acknowledge('יש להזין שם פרטי');
    fill('שם פרטי', 'אבי');
    fill('אי-מייל שלי', 'avi@example.com');
    fill('מספר טלפון', '050-1234567');
    press('אישור');
    await acknowledge('מספר טלפון צריך להכיל רק ספרות');
    // The address was valid, but the phone number with its hyphen was refused. Nothing may be
    // stored until the whole form passes.
    expect(settingsManager.getUserSetting('myEmail')).toBe('');
    // The number may be left empty; it is checked for digits only when there is something in it.
    fill('מספר טלפון', '');
    await confirm();
    expect(settingsManager.getUserSetting('myEmail')).toBe('avi@example.com');
    expect(teachersManager.loadActiveTeacherById(1)?.person).toMatchObject({
      firstName: 'אבי',
      email: 'avi@example.com',
      cellPhone: '',
    });
    // Three presses, of which two were refused, give a single event.
    expect(heard.map(({ event }) => event.teacherId)).toEqual([1]);
  });

  test('keeps what was typed, and everything as it was, when the settings can not be stored', async () => {
    vi.spyOn(console, 'info').mockImplementation(() => {});
    await openSettings('כללי');
    fill('שם פרטי', 'אבי');
    fill('עיר', 'חולון');
    // Updating the owner's person fails while the settings themselves could be written, so the
    // test shows that both are kept or dropped together. SQLite's FAIL does not undo earlier
    // changes by itself, which leaves that to the code under test.
    const failing = `CREATE TEMP TRIGGER full BEFORE UPDATE ON people BEGIN SELECT raise(FAIL, 'disk full'); END`;
    await db.query(failing);
    press('אישור');
    await acknowledge('הנתונים לא נשמרו');
    await db.query('DROP TRIGGER full');
    expect(settingsManager.getUserSetting('defaultCityForNewStudentView')).toBe('');
    expect(teachersManager.loadActiveTeacherById(1)?.person?.firstName).toBe('רון');
    // Nothing is filled in again: the second confirmation succeeds with what was typed before the
    // failure.
    await confirm();
    expect(settingsManager.getUserSetting('defaultCityForNewStudentView')).toBe('חולון');
    expect(teachersManager.loadActiveTeacherById(1)?.person?.firstName).toBe('אבי');
  });
});

test('standard hours are added, changed and removed; there is always one', async () => {
  // The order of rowid is the order of insertion, so the result also shows in which order the rows
  // were saved.
  const stored = () =>
    db.query('SELECT day, timeInMinutes, numTests FROM standardTestTimes ORDER BY rowid').then(({ rows }) => rows);
  await openSettings('טסטים');
  // No hours are stored yet, so the page shows its default row, and confirming without a change
  // stores that one.
  await confirm();
  expect(await stored()).toEqual([[0, 420, 2]]);
  await new StandardTestTime({ day: 1, timeInMinutes: 480, numTests: 3 }).save();
  await new StandardTestTime({ day: 2, timeInMinutes: 540, numTests: 4 }).save();

  await openSettings('טסטים');
  // The first row is skipped because it has no button to remove it.
  const [, second, third] = screen.querySelectorAll<HTMLElement>('.standard-hour');
  press('הסר', second);
  // The time alone counts, 10 × 60 + 30 = 630. The second row goes, the third keeps its day and
  // number, and the added default row comes last.
  fill('שעה', new Date('2000-01-01 10:30'), third);
  press('הוסף', seen('.standard-hours'));
  await confirm();
  expect(await stored()).toEqual([
    [0, 420, 2],
    [2, 630, 4],
    [0, 420, 2],
  ]);
});

test('the lengths of tests are stored once each, by their length, and one always stays', async () => {
  await openSettings('טסטים');
  const box = seen('.test-lengths')!;
  press('הסר', box);
  await acknowledge('אי אפשר למחוק את הערך היחיד');
  // One length and three added ones make four, and removing the last leaves three. Set to 45, 30
  // and 45, they are stored as 30 and 45.
  for (const _ of [1, 2, 3]) press('הוסף', box);
  press('הסר', box);
  const fields = [...box.querySelectorAll<SpinnerField>('.spinner-field')];
  for (const [index, length] of [45, 30, 45].entries()) fields[index]!.value = length;
  // Two sort orders are on this page; the first in the document is the one for the test
  // candidates.
  const sorting = screen.querySelector<HTMLElement>('.sort-levels')!;
  // Three boxes bear this label. The one that is pressed belongs to the third level, as the stored
  // order below shows.
  press('מיין בסדר יורד', sorting);
  await confirm();
  expect(settingsManager.getUserSetting('possibleTestDurations')).toBe('[30,45]');
  expect(settingsManager.getUserSetting('sortingTestCandidatesStudentsList')).toBe(
    '[{"value":1,"descOrder":0},{"value":2,"descOrder":0},{"value":3,"descOrder":1}]',
  );
});

test('the seventh tap offers the development mode, whose tools come once', async () => {
  await openSettings('כללי');
  for (let tap = 0; tap < 6; tap++) press('מצב פיתוח');
  expect(seen('dialog')).toBeUndefined();
  press('מצב פיתוח');
  await acknowledge('האם ברצונך להיכנס אל מצב פיתוח?', 'כן');
  await acknowledge('בוצע');
  // Going back and forth between the tabs shows them again, which must not add the tools a second
  // time.
  for (const tab of ['יומן', 'כללי', 'יומן', 'כללי']) await openTab(tab);
  const buttons = [...screen.querySelectorAll('button')].filter((one) => one.textContent === 'הצג רשימת בחירה');
  expect(buttons).toHaveLength(1);
});

describe('the income-tax advances', () => {
  const open = async () => {
    await openSettings('כללי');
    press('מקדמות מס הכנסה');
    return arrives(navigation, 'מקדמות מס הכנסה');
  };
  // On this screen each field set is one range, so an index here is the position of a range.
  const groups = () => [...navigation.activeView!.querySelectorAll<HTMLElement>('.field-set')];

  test('change from a day on, and the settings show the percentage of today', async () => {
    await open();
    press('הוסף');
    // The first press adds a range without a percentage, and the second is refused until that one
    // is filled.
    press('הוסף');
    await acknowledge('ערך אחרון נותר ריק');
    fill('אחוז מקדמה', 12.5, groups()[1]);
    press('אישור');
    screen = await arrives(navigation, 'הגדרות');
    expect(JSON.parse(settingsManager.getUserSetting('taxPercentages'))).toEqual([
      { percentage: 0.1, finish: toSeconds(today()) },
      { percentage: 0.125, finish: 0 },
    ]);
    // The first range ends today, and an end counts as in force only while it is later than today.
    // The open range therefore applies already, and its 0.125 is shown as 12.50.
    await vi.waitFor(() => expect(seen('.field input:disabled')).toHaveProperty('value', '12.50'));
  });

  test('end neither in the future nor beyond their neighbours', async () => {
    const day = (days: number) => addDays(new Date(), days);
    const ranges = [-20, -10, 0].map((days) => ({ percentage: 0.1, finish: toSeconds(day(days)) }));
    await settingsManager.setUserSetting('taxPercentages', JSON.stringify(ranges));
    await open();
    // Each case is a range, a day counted from today and the refusal. The ends are at -20 and -10,
    // so -21 lies before the previous end and -9 beyond the next one. A refused date is taken
    // back, so each case starts from the same ranges.
    for (const [index, days, refusal] of [
      [1, 1, 'תאריך לא יכול להיות עתידי'],
      [1, -21, 'תאריך לא יכול נמוך מתאריך קודם'],
      [0, -9, 'תאריך לא יכול מאוחר מתאריך הבא'],
    ] as const) {
      fill('עד תאריך', day(days), groups()[index]);
      await acknowledge(refusal);
    }
    // An hour past the neighbour's end is still accepted, because ends are compared by day. The
    // time of day is dropped on saving, and removing the last range opens the second, whose end
    // becomes 0.
    fill('עד תאריך', new Date(+day(-10) + 3600_000), groups()[0]);
    press('מחק');
    press('אישור');
    await arrives(navigation, 'הגדרות');
    expect(JSON.parse(settingsManager.getUserSetting('taxPercentages'))).toEqual([
      { percentage: 0.1, finish: toSeconds(day(-10)) },
      { percentage: 0.1, finish: 0 },
    ]);
  });

  test('are never without a range', async () => {
    // An empty list is read as a single default range of 10 %, so there is one to show and its
    // removal is refused.
    await settingsManager.setUserSetting('taxPercentages', '[]');
    await open();
    press('מחק');
    await acknowledge('אי אפשר למחוק את הטווח היחידי');
  });
});
