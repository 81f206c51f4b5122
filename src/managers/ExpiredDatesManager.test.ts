/*
 * Checks the message about a student's documents and the date from which a document still holds.
 * The dates are reckoned from today, so the expected lines are built with the same month
 * arithmetic as the input.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { aStudent, emptySchool } from '../../test/school';
import { addMonths, toSeconds } from '../platform/DateUtils';
import { formatDate } from '../platform/formatDate';
import { expiredDatesManager } from './ExpiredDatesManager';
import { settingsManager } from './SettingsManager';

beforeEach(async () => {
  // The settings are loaded after the school is set up, as they come from its database.
  await emptySchool();
  await settingsManager.init();
});

test('after a booking the teacher hears which documents expire, have expired or are missing', async () => {
  const today = new Date();
  // Dates the document 24 months before the wanted expiry: with 3 it runs out in three days, with
  // -3 it did so three days ago.
  const expiringIn = (days: number) =>
    toSeconds(addMonths(new Date(today.getFullYear(), today.getMonth(), today.getDate() + days), -24));
  await settingsManager.setUserSetting('notifyDmvExpiredInDays', 0);
  const file = { theoryDate: expiringIn(3), physicalDate: expiringIn(-3), dmvDate: 0 };
  const student = await aStudent({ file, person: { firstName: '<b>נועה</b>', lastName: 'לוי' } });
  const inDays = (days: number) => {
    const date = new Date(today.getFullYear(), today.getMonth(), today.getDate() + days);
    // Going back and forth is no idle step, since short months cut the day: 29 February 2028
    // becomes 28 February 2026 and then 28 February 2028.
    return formatDate(addMonths(addMonths(date, -24), 24), 'j/n/y');
  };
  expect(await expiredDatesManager.handleExpiredDatesMessageForStudentFileId(student.files.first()!.id)).toBe(
    [
      '<b>נועה</b> לוי',
      `תאוריה: ${inDays(3)}, נותרו 3 ימים`,
      'עיניים: לא הוזן',
      `רפואי: ${inDays(-3)}, חלפו 3 ימים`,
    ].join('\n'),
  );
  expect(await expiredDatesManager.handleExpiredDatesMessageForStudentFileId(12345)).toBeUndefined();
});

test('a document must be younger than its validity', () => {
  vi.spyOn(settingsManager, 'getUserSetting').mockReturnValue(1 as never);
  const time = toSeconds(new Date(2026, 2, 31, 12));
  const from = expiredDatesManager.getExpiredDatesValidIntDateForDate(time + 0.5, 'eyeValidityInMonths');
  // A month before 31 March is cut to 28 February, and the half second is dropped.
  expect(from).toBe(toSeconds(new Date(2026, 1, 28, 12)));
});
