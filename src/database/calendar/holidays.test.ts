/*
 * Checks that a reload replaces the stored holidays and that a search finds those that touch a
 * range.
 */
import { expect, test } from 'vitest';
import { emptySchool } from '../../../test/school';
import { Holiday } from '../../model/Holiday';
import { fromSeconds } from '../../platform/DateUtils';

test('new holidays take the place of the old ones', async () => {
  const db = await emptySchool();
  const newYear = { name: "ראש השנה א'", start: 100, finish: 200, type: 1 };
  await db.reloadHolidays([newYear, { ...newYear, name: 'פורים' }]);
  await db.reloadHolidays([newYear]);
  const holidays = await db.loadRecordsByConfig(Holiday);
  // The table was emptied first, so numbering starts at 1 again.
  expect([...holidays].map((holiday) => holiday.getData())).toEqual([{ id: 1, ...newYear }]);
});

test('a holiday touches a range from its first moment until it is over', async () => {
  const db = await emptySchool();
  await db.reloadHolidays([
    { name: 'over', start: 0, finish: 100, type: 1 },
    { name: 'around', start: -1, finish: 300, type: 1 },
    { name: 'first', start: 99, finish: 101, type: 1 },
    { name: 'last', start: 200, finish: 201, type: 1 },
    { name: 'later', start: 201, finish: 300, type: 1 },
  ]);
  // For 100 to 200, a holiday that finishes at 100 is over, one that starts at 200 still counts
  // and one that starts at 201 does not.
  const found = await db.loadHolidays(fromSeconds(100), fromSeconds(200), [1]);
  expect([...found].map(({ name }) => name)).toEqual(['around', 'first', 'last']);
});
