/*
 * Builds the headings of the daily and the weekly view, with the Hebrew date added when the user's
 * setting is 1.
 */
import { getHebrewDateText, getHebrewMonthName } from '../core/hebrewDate';
import { settingsManager } from '../managers/SettingsManager';
import { getShortWeekDayName, MONTH_NAMES } from '../platform/DateUtils';

export const showsHebrewDate = (): boolean => settingsManager.getUserSetting('showHebrewDate') === 1;

export function getDailyTitle(date: Date): string {
  const day = `${getShortWeekDayName(date)}', ${date.getDate()}/${date.getMonth() + 1}`;
  return showsHebrewDate() ? day + getHebrewDateText(date) : day;
}

export function getWeeklyTitle(first: Date, last: Date): string {
  return getMonths(first, last) + (showsHebrewDate() ? getHebrewMonths(first, last) : '');
}

function getMonths(first: Date, last: Date): string {
  const names = [first, last].map((date) => MONTH_NAMES[date.getMonth()]!);
  const years = [first.getFullYear(), last.getFullYear()];
  // Only the month names are compared, which is enough for spans much shorter than a year.
  if (names[0] === names[1]) return `${names[0]}, ${years[0]}`;
  // Two months of one year are cut to three letters each; across a new year only the years remain,
  // as in 2024-2025.
  if (years[0] === years[1]) return `${names.map((name) => name.slice(0, 3)).join('-')}, ${years[0]}`;
  return years.join('-');
}

function getHebrewMonths(first: Date, last: Date): string {
  // The set drops the second name when both dates lie in the same Hebrew month.
  return ` (${[...new Set([first, last].map(getHebrewMonthName))].join('-')})`;
}
