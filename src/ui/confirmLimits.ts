import { writePrice } from '../core/money';
import { type LessonRequest, lessonsManager } from '../managers/LessonsManager';
import { testsManager } from '../managers/TestsManager';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import { Lesson } from '../model/Lesson';
import { Test } from '../model/Test';
import { alert } from '../platform/ui/messageBox';
import { insists } from './insists';

interface Plan extends LessonRequest {
  /** In place of a lesson. */
  isInternalTest?: boolean;
  /** It is the student's already and only changes its time: what it costs is reckoned with. */
  isMove?: boolean;
}

const FORBIDS = 2;

const because = (fact: string, reason: string) => (reason ? `${fact}: ${reason}` : fact);

/**
 * Before a booking beyond the student's credit limit, or in a vacation of the teacher or the vehicle. False when the
 * limit forbids it, or the teacher gives it up.
 */
export async function confirmLimits({ isInternalTest, isMove, ...request }: Plan): Promise<boolean> {
  // What has taken place is owed in any case, and has to be written down.
  if (request.dateTime < new Date()) return true;
  const manager = isInternalTest ? testsManager : lessonsManager;
  const { debt, teacherAvailable, vehicleAvailable } = await manager.prescheduleCheck(request);
  const excess = !isMove && debt.mode && `התלמיד יחרוג ב-${writePrice(debt.amount)} מסכום האובליגו`;
  if (excess && debt.mode === FORBIDS) {
    await alert('שגיאה', `לא ניתן לקבוע: ${excess}.\nאת האובליגו משנים בעריכת התלמיד, תחת "שונות".`);
    return false;
  }
  const warnings = [
    excess,
    !teacherAvailable.ok && because('המורה בחופשה', teacherAvailable.text),
    !vehicleAvailable.ok && because('הרכב מושבת', vehicleAvailable.text),
  ].filter(Boolean);
  return !warnings.length || insists(warnings.join('\n'));
}

/** The same before a lesson or an internal test comes to another student or another time. Other kinds have no limits. */
export async function confirmLimitsOf(
  item: CalendarItem,
  { minutes, ...place }: Omit<Plan, 'isInternalTest' | 'lengthMultiplier'> & { minutes: number },
): Promise<boolean> {
  const isInternalTest = item instanceof Test && item.isInternal === 1;
  if (!isInternalTest && !(item instanceof Lesson)) return true;
  const lengthMultiplier = await lessonsManager.getLengthMultiplier(place.studentFileId, place.dateTime, minutes);
  return confirmLimits({ ...place, isInternalTest, lengthMultiplier });
}
