/*
 * Lets the manager fetch holidays from a test server and reads them back from the database. A good
 * list is stored first; then come bad answers, a failing server and a lost connection, none of
 * which may change it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { at, emptySchool } from '../../test/school';
import { useOwnVendor } from '../../test/vendor';
import { holidaysManager } from './HolidaysManager';
import { networkManager } from './NetworkManager';

let vendor: ReturnType<typeof useOwnVendor>;
beforeEach(async () => {
  await emptySchool();
  vendor = useOwnVendor();
  vi.spyOn(console, 'info').mockImplementation(() => {});
});

/**
 * Reads the holidays of March 2026 of types 1 and 5, by their start.
 */
const names = async () => {
  const march = [new Date(2026, 2, 1), new Date(2026, 2, 31, 23, 59, 59)] as const;
  const holidays = await holidaysManager.loadHolidays(...march, [1, 5], { fields: { order: { start: 'asc' } } });
  return holidays.records.map(({ name }) => name);
};

test('the server’s list takes the place of the stored one, unless there is none', async () => {
  const list = [
    { name: 'חופשת פסח', start: at('2026-03-24'), finish: at('2026-04-09'), type: 5 },
    { name: 'פורים', start: at('2026-03-03'), finish: at('2026-03-04'), type: 1 },
    { name: 'פסחא', start: at('2026-03-05'), finish: at('2026-03-06'), type: 4 },
    { name: 'פסח', start: at('2026-04-01'), finish: at('2026-04-09'), type: 1 },
  ];
  await vendor.lay('holidays', list);
  expect(await holidaysManager.reloadHolidays()).toBe(true);
  // A second load must replace the list and not double it.
  expect(await holidaysManager.reloadHolidays()).toBe(true);
  // Of the four, one is left out for its type 4 and one because it starts on 1 April.
  expect(await names()).toEqual(['פורים', 'חופשת פסח']);

  // Null, an empty string and true are values that a loose conversion would turn into numbers.
  const noTimes = [null, '', true].map((time) => [{ name: 'פורים', start: time, finish: time, type: 1 }]);
  for (const answer of [[], { name: 'פורים' }, [{ name: 'פורים', start: 'מחר' }], [null], ...noTimes]) {
    await vendor.lay('holidays', answer);
    expect(await holidaysManager.reloadHolidays()).toBe(false);
  }
  await vendor.behave('*', 'fail');
  expect(await holidaysManager.reloadHolidays()).toBe(false);
  vi.spyOn(networkManager, 'isOnline').mockReturnValue(false);
  // Counted first, to show that no request goes out while offline.
  const before = (await vendor.received()).length;
  expect(await holidaysManager.reloadHolidays()).toBe(false);
  expect(await vendor.received()).toHaveLength(before);
  // The first list has outlived all the failures.
  expect(await names()).toEqual(['פורים', 'חופשת פסח']);
});
