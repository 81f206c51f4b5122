/*
 * Checks the calendar's titles and the bounds of a week under several user settings, which are
 * changed in the middle of a test because they are read anew on each call.
 */
import { beforeEach, expect, test } from 'vitest';
import { emptySchool } from '../../test/school';
import { settingsManager } from '../managers/SettingsManager';
import { getDailyTitle, getWeeklyTitle } from './titles';
import { endOfWeek, isDateInWorkWeek, startOfWeek } from './week';

// The first expectations of each test rest on the initial settings, hence the loading after the
// school is emptied.
beforeEach(async () => {
  await emptySchool();
  await settingsManager.init();
});

const titleOfWeek = (date: string) => {
  const first = startOfWeek(new Date(date));
  return getWeeklyTitle(first, endOfWeek(first));
};

test('titles', async () => {
  expect(getDailyTitle(new Date('2024-03-04 14:30'))).toBe("ב', 4/3");
  // One date for each form of the title: a week within March, one from 31 March to 5 April, and
  // one from 29 December to 3 January.
  expect(['2024-03-06 10:00', '2024-04-02', '2025-01-01'].map(titleOfWeek)).toEqual([
    'מרץ, 2024',
    'מרץ-אפר, 2024',
    '2024-2025',
  ]);

  await settingsManager.setUserSetting('showHebrewDate', 1);
  expect(['2024-03-04', '2026-01-04', '2026-01-05', '2026-01-18'].map((date) => getDailyTitle(new Date(date)))).toEqual(
    ["ב', 4/3 (כ״ד אדר א׳)", "א', 4/1 (ט״ו טבת)", "ב', 5/1 (ט״ז טבת)", "א', 18/1 (כ״ט טבת)"],
  );
  // The second week starts on 29 Tevet and runs into Shevat, so both months are named.
  expect(['2026-01-04', '2026-01-18'].map(titleOfWeek)).toEqual(['ינואר, 2026 (טבת)', 'ינואר, 2026 (טבת-שבט)']);
});

test('a week begins where the user wants and shows as many days', async () => {
  const wednesday = new Date('2024-03-06 14:30');
  expect(startOfWeek(wednesday)).toEqual(new Date('2024-03-03 00:00'));
  expect(endOfWeek(startOfWeek(wednesday))).toEqual(new Date('2024-03-08 23:59:59.999'));
  expect(isDateInWorkWeek(new Date('2024-03-09'))).toBe(false);

  await settingsManager.setUserSetting('weeklyFirstDayOfWeek', 5);
  await settingsManager.setUserSetting('weeklyNumberOfDaysToShow', 4);
  // From Sunday 3 March to Saturday 9 March.
  const days = [3, 4, 5, 6, 7, 8, 9].map((day) => isDateInWorkWeek(new Date(2024, 2, day)));
  // With Friday as the first day, Sunday 3 March belongs to the four days from Friday 1 to Monday
  // 4. Tuesday to Thursday fall outside, and Friday 8 starts the next week.
  expect(days).toEqual([true, true, false, false, false, true, true]);
});
