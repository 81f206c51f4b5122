import type { NumberSettingKey } from '../core/userSettings';
import { type ExpiredDate, StudentFile } from '../model/StudentFile';
import { addMonths, fromSeconds, toSeconds } from '../platform/DateUtils';
import { formatDate } from '../platform/formatDate';
import { forwarding } from './forwarding';
import { Manager } from './Manager';
import { settingsManager } from './SettingsManager';

const LABELS: Readonly<Record<ExpiredDate['name'], string>> = {
  dmv: 'משרד רישוי',
  eye: 'עיניים',
  physical: 'רפואי',
  theory: 'תאוריה',
  teoreticalCourse: 'קורס עיוני',
  honesty: 'תעודת יושר',
  medical: 'רפואי',
};

/** When a document expires, has expired or is missing, in a line. */
export function describeExpiry({ name, expiryDate, diff = 0 }: ExpiredDate): string {
  if (!expiryDate) return `${LABELS[name]}: לא הוזן`;
  return `${LABELS[name]}: ${formatDate(expiryDate, 'j/n/y')}, ${diff < 0 ? 'חלפו' : 'נותרו'} ${Math.abs(diff)} ימים`;
}

/** Watches over the documents that a student needs for a test. */
export class ExpiredDatesManager extends forwarding(
  Manager,
  'testExpiredDatesForStudentTestCandidate',
  'testExpiredDatesForStudentTestCandidateForTest',
) {
  /** What to tell after a lesson or test was booked: a line for each document that expires soon, has expired or is missing. */
  async handleExpiredDatesMessageForStudentFileId(studentFileId: number): Promise<string | undefined> {
    const file = await this.db.loadRecordByIdAndConfig(studentFileId, StudentFile, {
      associations: {
        student: { associations: { person: {} } },
        vehicle: { optional: true, associations: { license: { optional: true } } },
      },
    });
    const expired = file?.getExpiredDates() ?? [];
    if (!file || !expired.length) return undefined;
    return [file.student?.getFormattedName(), ...expired.map(describeExpiry)].join('\n');
  }

  /** The day, in whole seconds, from which a document must be to hold at that time. */
  getExpiredDatesValidIntDateForDate(time: number, validityInMonths: NumberSettingKey): number {
    return toSeconds(addMonths(fromSeconds(time), -settingsManager.getUserSetting(validityInMonths)));
  }
}

export const expiredDatesManager = new ExpiredDatesManager();
