/*
 * Checks that a second `reloadHolidays` leaves nothing of the first: two holidays are stored, then
 * one, which is alone in the table and has id 1 again.
 */
import { expect, test } from 'vitest';
import { emptySchool } from '../../test/school';
import { Holiday } from '../model/Holiday';

test('new holidays take the place of the old ones', async () => {
  const db = await emptySchool();
  const newYear = { name: "ראש השנה א'", start: 100, finish: 200, type: 1 };
  await db.reloadHolidays([newYear, { ...newYear, name: 'פורים' }]);
  await db.reloadHolidays([newYear]);
  const holidays = await db.loadRecordsByConfig(Holiday);
  expect([...holidays].map((holiday) => holiday.getData())).toEqual([{ id: 1, ...newYear }]);
});
