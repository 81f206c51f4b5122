import { writePrice } from '../core/money';
import type { PrescheduleCheck } from '../database/calendar/scheduling';
import { alert } from '../platform/ui/messageBox';
import { insists } from './insists';

const FORBIDS = 2;

const because = (fact: string, reason: string) => (reason ? `${fact}: ${reason}` : fact);

/**
 * Before a booking beyond the student's credit limit, or in a vacation of the teacher or the vehicle. False when the
 * limit forbids it, or the teacher gives it up.
 */
export async function confirmLimits({ debt, teacherAvailable, vehicleAvailable }: PrescheduleCheck): Promise<boolean> {
  const excess = `התלמיד יחרוג ב-${writePrice(debt.amount)} מסכום האובליגו`;
  if (debt.mode === FORBIDS) {
    await alert('שגיאה', excess);
    return false;
  }
  const warnings = [
    debt.mode && excess,
    !teacherAvailable.ok && because('המורה בחופשה', teacherAvailable.text),
    !vehicleAvailable.ok && because('הרכב מושבת', vehicleAvailable.text),
  ].filter(Boolean);
  return !warnings.length || insists(warnings.join('\n'));
}
