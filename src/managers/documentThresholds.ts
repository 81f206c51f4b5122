import { capitalize } from '../core/text';
import type { ExpiryThresholds } from '../database/students/studentReminders';
import { addMonths, today, toSeconds } from '../platform/DateUtils';
import { settingsManager } from './SettingsManager';

const documents = ['eye', 'theory', 'dmv', 'physical', 'honesty', 'medical', 'teoreticalCourse'] as const;

/** A document dated before its threshold has expired, or will within the days of notice. In seconds. */
export function documentThresholds(): ExpiryThresholds {
  const thresholds = documents.map((name) => {
    const threshold = addMonths(today(), -settingsManager.getUserSetting(`${name}ValidityInMonths`));
    threshold.setDate(threshold.getDate() + settingsManager.getUserSetting(`notify${capitalize(name)}ExpiredInDays`));
    return [`${name}Date`, toSeconds(threshold)];
  });
  return Object.fromEntries(thresholds) as unknown as ExpiryThresholds;
}
