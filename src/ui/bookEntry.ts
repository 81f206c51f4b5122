import type { Creation } from '../managers/Creation';
import { expiredDatesManager } from '../managers/ExpiredDatesManager';
import { type LessonOptions, lessonsManager } from '../managers/LessonsManager';
import { licenseOf } from '../managers/minimumAge';
import { type TestOptions, testsManager } from '../managers/TestsManager';
import { theorysManager } from '../managers/TheorysManager';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import type { StudentEntry } from '../model/StudentEntry';
import type { StudentFile } from '../model/StudentFile';
import { alert } from '../platform/ui/messageBox';
import { confirmAgreementChange } from './confirmAgreementChange';
import { confirmLimits } from './confirmLimits';
import { insists } from './insists';
import { loadStudentFile } from './loadStudentFile';

export type BookingOptions = LessonOptions & TestOptions;

export interface Booking {
  type: 'lesson' | 'test' | 'theory';
  start: Date;
  studentId: number;
  /** The student's current file where none is given. */
  studentFileId?: number | undefined;
  /** In place of the file's own. */
  teacherId?: number | undefined;
  vehicleId?: number | undefined;
  options?: BookingOptions;
}

type Bookable = CalendarItem & { studentEntryId: number; studentEntry?: StudentEntry };

interface BookingManager {
  createNextApplicableEntryForStudent(
    file: StudentFile,
    start: Date,
    options?: BookingOptions,
  ): Promise<Creation<Bookable>>;
}

const managers: Readonly<Record<Booking['type'], BookingManager>> = {
  lesson: lessonsManager,
  test: testsManager,
  theory: theorysManager,
};

/**
 * Books a student's next lesson, test or theory lesson. The teacher confirms what speaks against it, and hears which
 * of the student's documents expire. Resolves when all is stored, or given up.
 */
export async function bookEntry(booking: Booking): Promise<void> {
  const { type, start } = booking;
  const file = await loadStudentFile(booking.studentId, booking.studentFileId);
  if (!(await confirmAgreementChange(file))) return;

  // So the services check, and book, the vehicle that the lesson will have.
  if (booking.vehicleId) file.defaultVehicleId = booking.vehicleId;
  const teacherId = booking.teacherId || file.defaultTeacherId;
  if (teacherId) file.defaultTeacherId = teacherId;

  const { isInternal = false, length: lengthMultiplier = 1 } = booking.options ?? {};
  if (type === 'lesson' || isInternal) {
    const place = { studentFileId: file.id, teacherId, vehicleId: file.defaultVehicleId, dateTime: start };
    if (!(await confirmLimits({ ...place, isInternalTest: isInternal, lengthMultiplier }))) return;
  }

  // A driving test is for the licence that the student learns for, an internal one takes as long as the vehicle says.
  const { licenseCategory = 0 } = (await licenseOf(file)) ?? {};
  const duration = isInternal ? (file.vehicle?.internalTestDuration ?? 0) : 0;
  const options = { licenseCategory, duration, ...(teacherId && { teacherId }), ...booking.options };
  let creation = await managers[type].createNextApplicableEntryForStudent(file, start, options);
  while (creation.status === 'warned') {
    if (!(await insists(creation.message))) {
      // Who gives up has booked nothing, not half of a double lesson either.
      for (const stored of creation.entries) await stored.getManager().deleteEntry(stored as never);
      return;
    }
    creation = await creation.proceed();
  }
  if (creation.status === 'refused') return alert('שגיאה', creation.message);
  const expired = await expiredDatesManager.handleExpiredDatesMessageForStudentFileId(file.id);
  if (expired) await alert('פגי תוקף', expired);
}
