/*
 * Tests the settings against a real database and a vendor's server that the test controls. Before
 * each test the school, the server and the manager are made anew, and a test calls init itself
 * before it relies on loaded settings. Several tests then read the tables directly, or start the
 * manager again, to tell what is stored from what is merely in memory.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { aTeacher, emptySchool } from '../../test/school';
import { useOwnVendor } from '../../test/vendor';
import { eventCentral } from '../core/events/EventCentral';
import { managerEvents } from '../core/events/managerEvents';
import { userSettingDefaults } from '../core/userSettings';
import type { Database } from '../database/Database';
import { newStudentLetters } from './newStudentLetters';
import { SettingsManager } from './SettingsManager';
import { vatManager } from './VatManager';

let db: Database;
let settings: SettingsManager;
let vendor: ReturnType<typeof useOwnVendor>;

beforeEach(async () => {
  db = await emptySchool();
  vendor = useOwnVendor();
  settings = new SettingsManager();
  vi.spyOn(console, 'info').mockImplementation(() => {});
});

test('a new school gets every setting with its default, and a later start finds what was set', async () => {
  const ready = vi.fn();
  const unlisten = eventCentral.listen(managerEvents.ManagerReady, ready);
  // Asked for before init, so that whenReady has to wait for the event instead of answering at
  // once.
  const waiting = settings.whenReady();
  await settings.init();
  await waiting;
  unlisten();
  expect(ready).toHaveBeenCalledOnce();
  expect(settings.getUserSettingsAsDictionary()).toMatchObject(userSettingDefaults);
  expect(settings.getSystemSetting('controlRenewalConversionWaitTimeBetweenTestsInDays')).toBe(7);
  // Sorted by key, myEmail comes before startHour, hence 'string' before 'int'.
  expect(
    await db.values('SELECT type FROM userSettings WHERE key IN (?, ?) ORDER BY key', ['myEmail', 'startHour']),
  ).toEqual(['string', 'int']);

  await settings.setUserSetting('startHour', 540);
  // Quotes of both kinds must survive the way into the database and back.
  await settings.setUserSetting('customSignatureShort', `O'Neil "בע״מ"`);
  // A second manager has nothing in memory, so what it finds must come from the tables.
  const next = new SettingsManager();
  await next.init();
  expect(next.getUserSetting('startHour')).toBe(540);
  expect(next.getUserSetting('customSignatureShort')).toBe(`O'Neil "בע״מ"`);
  // The difference is 0 when no key occurs twice; had the second start added one default again, it
  // would be 1.
  expect(await db.number('SELECT count(*) - count(DISTINCT key) FROM userSettings')).toBe(0);
});

// Text for a number, an empty number, a row interval of zero, and lists or filters of the wrong
// form.
test.each([
  ['startHour', 'שמונה'],
  ['startHour', ''],
  ['calendarDefaultRowInterval', '0'],
  ['calendarSelectedVehicles', '1,2'],
  ['calendarSelectedVehicles', '{}'],
  ['calendarHolidayTypes', '["a"]'],
  ['taxPercentages', '[1]'],
  ['dailyJournalIncludeEntriesFilter', 'null'],
] as const)('a setting %s of "%s" can not be read, and is the default', async (key, value) => {
  await settings.init();
  // Written past the manager, which notices it at the next init.
  await db.query('UPDATE userSettings SET value = ? WHERE key = ?', [value, key]);
  await settings.init();
  expect(settings.getUserSetting(key)).toBe(userSettingDefaults[key]);
  // Memory holds the default by now, but the row still has the bad text. Setting the same value
  // must write it all the same.
  await settings.setUserSetting(key, userSettingDefaults[key]);
  expect(await db.values('SELECT value FROM userSettings WHERE key = ?', [key])).toEqual([
    String(userSettingDefaults[key]),
  ]);
});

test('only a change is announced, after the caller has gone on', async () => {
  await settings.init();
  const heard: unknown[] = [];
  const unlisten = eventCentral.listen(managerEvents.UserSettingChanged, (_, { key, value }) =>
    heard.push([key, value]),
  );
  // 480 is the default already, so this is no change and must not be heard; the step to 540 is.
  await settings.setUserSetting('startHour', 480);
  await settings.setUserSetting('startHour', 540);
  expect(settings.getUserSetting('startHour')).toBe(540);
  // The value can be read at once, while the event is still to come. Listeners that ran before the
  // caller went on would fail here.
  expect(heard).toEqual([]);
  await vi.waitFor(() => expect(heard).toEqual([['startHour', 540]]));
  unlisten();
});

test('a value that could not be stored is not kept either', async () => {
  await settings.init();
  // Without its table the save must fail, and the value in memory has to go back from 540 to 480.
  await db.query('DROP TABLE userSettings');
  await expect(settings.setUserSetting('startHour', 540)).rejects.toThrow();
  expect(settings.getUserSetting('startHour')).toBe(480);
});

test('the server changes known system settings, adds others and replaces the tax rates', async () => {
  await settings.init();
  await vendor.lay('systemSettings', [
    { key: 'controlRenewalConversionWaitTimeBetweenTestsInDays', value: '14', type: 'int' },
    { key: 'notice', value: 'שלום', type: 'string' },
  ]);
  // Numbers and numeric strings are both accepted, and the second range starts one second after
  // the first ends.
  await vendor.lay('vatRanges', [
    { start: 0, finish: 1735689599, vat: 0.1 },
    { start: '1735689600', finish: '9999999999', vat: '0.2' },
  ]);
  expect(await settings.restoringSystemSettings()).toBe(true);
  // The second round must find what the first stored: there are still two settings, one known and
  // one added, and two rates instead of four.
  expect(await settings.restoringSystemSettings()).toBe(true);
  expect(settings.getSystemSetting('controlRenewalConversionWaitTimeBetweenTestsInDays')).toBe(14);
  expect(settings.getSystemSetting('notice')).toBe('שלום');
  expect(await db.number('SELECT count(*) FROM systemSettings')).toBe(2);
  expect(await db.values('SELECT vat FROM vats')).toEqual([0.1, 0.2]);
  // The present lies in the second range.
  expect(await vatManager.getVatForNow()).toBe(0.2);
});

test('settings without a value and rates that can be none change nothing', async () => {
  await settings.init();
  const rates = await db.values('SELECT vat FROM vats');
  const range = { start: 0, finish: 9999999999, vat: 0.18 };
  // One half of each pair is sound, so the refusal must come from the other: a missing value, a
  // word for a number, a negative rate, 18 where 0.18 is meant, and a range without an end.
  const lies: [settings: unknown[], ranges: unknown[]][] = [
    [[{ key: 'notice' }], [range]],
    [[{ key: 'days', value: 'many', type: 'int' }], [range]],
    [[], [{ ...range, vat: -1 }]],
    [[], [{ ...range, vat: 18 }]],
    [[], [{ ...range, finish: null }]],
  ];
  for (const [systemSettings, vatRanges] of lies) {
    await vendor.lay('systemSettings', systemSettings);
    await vendor.lay('vatRanges', vatRanges);
    expect(await settings.restoringSystemSettings()).toBe(false);
  }
  expect(await db.values('SELECT vat FROM vats')).toEqual(rates);
  // The first pair named this setting, but without a value; it must not have been added.
  expect(settings.getSystemSetting('notice')).toBeUndefined();
});

test.each(['refuse', 'garble', 'fail'] as const)('a server that %ss changes nothing', async (behaviour) => {
  await settings.init();
  const rates = await db.values('SELECT vat FROM vats');
  await vendor.behave('*', behaviour);
  expect(await settings.restoringSystemSettings()).toBe(false);
  expect(await db.values('SELECT vat FROM vats')).toEqual(rates);
  // For 'refuse' the letters are not requested, so there the last check just finds the default
  // untouched.
  if (behaviour !== 'refuse') expect(await settings.refreshNewStudentLetters()).toBe(false);
  expect(settings.getUserSetting('newStudentMessageMale')).toBe('""');
});

test('letters to new students are the own ones, or the built-in ones', async () => {
  await settings.init();
  const teacher = await aTeacher();
  for (const letter of Object.values(newStudentLetters)) {
    expect(letter).toHaveLength(46);
    expect(letter[0]).toBe('שלום לך ');
    // After the greeting, each part must be one right-to-left paragraph without leftover marks of
    // a template. Comparing with an empty list makes a failure show the offending parts.
    expect(letter.slice(1).filter((part) => !/^<p dir="RTL">[^{}|*_]+<\/p>$/.test(part))).toEqual([]);
  }
  expect(settings.getNewStudentLetter('female')).toBe(newStudentLetters.female);

  expect(await settings.refreshNewStudentLetters()).toBe(true);
  // The server has no letters yet, so the built-in one is stored as the setting.
  expect(settings.getUserSetting('newStudentMessageMale')).toBe(settings.getDefaultNewStudentMessageMale());
  // Only the male letter is laid out; the female one must fall back to the built-in text.
  await vendor.lay('letters', { male: ['היי ', '<p dir="RTL">ברוך הבא</p>'] });
  expect(await settings.refreshNewStudentLetters()).toBe(true);
  // Compared by content, since a stored letter is parsed from its text into a new array.
  expect(settings.getNewStudentLetter('male')).toEqual(['היי ', '<p dir="RTL">ברוך הבא</p>']);
  expect(settings.getNewStudentLetter('female')).toEqual(newStudentLetters.female);
  // The latest request has to carry the teacher's number, which arrives as text in a query.
  expect((await vendor.received()).at(-1)?.query).toEqual({ idNum: String(teacher.person?.idNum) });
});
