import { settingsManager } from '../managers/SettingsManager';
import { addDays, endOfDay } from '../platform/DateUtils';

/** The first day of the week that a date lies in, by the user's settings. */
export function startOfWeek(date: Date): Date {
  const firstDay = settingsManager.getUserSetting('weeklyFirstDayOfWeek');
  return addDays(date, -((date.getDay() - firstDay + 7) % 7));
}

/** The last moment that the view of a week shows. */
export function endOfWeek(firstDate: Date): Date {
  return endOfDay(addDays(firstDate, settingsManager.getUserSetting('weeklyNumberOfDaysToShow') - 1));
}

/** Whether a date falls on one of the days on which the school works. */
export function isDateInWorkWeek(date: Date): boolean {
  return date < endOfWeek(startOfWeek(date));
}
