/*
 * Books lessons and internal tests into a student file and tells beforehand what speaks against a
 * booking. Both paths first work out a slot, with teacher, vehicle, start, length and price. The
 * check only reads and reports on that slot, while a booking turns it into a reserved entry and
 * saves it within a transaction. The bookings do not run the check, so a caller who wants to heed
 * it has to ask first; what they refuse by themselves is a student without an agreement.
 */
import { roundToCents } from '../../core/money';
import { service } from '../../core/services';
import { UserError } from '../../core/UserError';
import { AgreementDateRange } from '../../model/AgreementDateRange';
import { dateOfAge, learningAge } from '../../model/ages';
import { Entry } from '../../model/Entry';
import { Lesson } from '../../model/Lesson';
import { License } from '../../model/License';
import { StudentEntry } from '../../model/StudentEntry';
import { Test } from '../../model/Test';
import { toSeconds } from '../../platform/DateUtils';
import type { Database } from '../Database';
import { entriesWith } from '../fragments';
import { dayOf } from '../periods';

/** What speaks against a booking; every part is as it is when nothing does. */
export interface PrescheduleCheck {
  /**
   * A deleted or inactive file is reported here, while a file that does not exist makes the check
   * throw.
   */
  file: { ok: boolean };
  /** When not old enough, from when on. */
  age: { ok: boolean; date?: Date };
  /**
   * Looks at the student's other files too, but just at entries of the same kind: lessons for a
   * lesson, internal tests for an internal test.
   */
  sameDay: { ok: boolean };
  /** 1 warns, 2 forbids; by how much the entry would pass the allowed debt. */
  debt: { mode: number; amount: number };
  /**
   * Free is about other entries at that time, available about vacations.
   */
  teacherFree: { ok: boolean };
  /** With the comments of the vacations in the way. */
  teacherAvailable: { ok: boolean; text: string };
  vehicleFree: { ok: boolean };
  vehicleAvailable: { ok: boolean; text: string };
}

/** Why a booking was refused, in words for the user. */
class BookingError extends UserError {
  override name = 'BookingError';
}

/** Without an agreement an entry would cost nothing, and a lesson would have no length. */
export const NO_AGREEMENT = 'לא ניתן לקבוע: אין לתלמיד הסכם בתוקף במועד זה';

interface Slot {
  studentFileId: number;
  teacherId: number;
  vehicleId: number;
  start: Date;
  minutes: number;
  /**
   * May be null: the check then counts 0, and the booking stores -1, which keeps it apart from a
   * real price of 0.
   */
  price: number | null;
}

const MINUTE = 60_000;
/** The minutes of an internal test where the vehicle says none. */
const STANDARD_TEST = 30;
const finishOf = ({ start, minutes }: Pick<Slot, 'start' | 'minutes'>) => new Date(start.getTime() + minutes * MINUTE);

/** Fills in the file's own teacher and vehicle where none is given. */
async function resolveTeacherAndVehicle(db: Database, studentFileId: number, teacherId?: number, vehicleId?: number) {
  if (teacherId && vehicleId) return { teacherId, vehicleId };
  const { rows } = await db.query('SELECT defaultTeacherId, defaultVehicleId FROM studentFiles WHERE rowid = ?', [
    studentFileId,
  ]);
  // NULL becomes 0 through Number, and a file that is not found gives undefined; both end as 0
  // below.
  const [defaultTeacherId, defaultVehicleId] = (rows[0] ?? []).map(Number);
  return { teacherId: teacherId || defaultTeacherId || 0, vehicleId: vehicleId || defaultVehicleId || 0 };
}

async function lessonSlot(
  db: Database,
  studentFileId: number,
  teacherId: number | undefined,
  vehicleId: number | undefined,
  start: Date,
  lengthMultiplier: number,
): Promise<Slot> {
  // The length comes first because the price is asked for it: 40 minutes times 2 gives 80. Without
  // an agreement the length is 0, which is what reserve looks for.
  const minutes = (await db.getNextLessonLengthForLesson(start, studentFileId)) * lengthMultiplier;
  return {
    studentFileId,
    ...(await resolveTeacherAndVehicle(db, studentFileId, teacherId, vehicleId)),
    start,
    minutes,
    price: await db.getNextPriceForLesson(studentFileId, start, minutes),
  };
}

async function internalTestSlot(
  db: Database,
  studentFileId: number,
  teacherId: number | undefined,
  vehicleId: number | undefined,
  start: Date,
): Promise<Slot> {
  const resolved = await resolveTeacherAndVehicle(db, studentFileId, teacherId, vehicleId);
  const minutes = await db.number('SELECT internalTestDuration FROM vehicles WHERE rowid = ?', [resolved.vehicleId]);
  return {
    studentFileId,
    ...resolved,
    start,
    minutes: minutes || STANDARD_TEST,
    price: await db.getNextPriceForEntry(AgreementDateRange.TYPE_INTERNAL_TEST, studentFileId, start),
  };
}

/**
 * Builds the entry without saving it; saveLesson or saveTest stores it together with its lesson or
 * test.
 */
async function reserve(db: Database, slot: Slot): Promise<StudentEntry> {
  const { studentFileId, teacherId, vehicleId, price } = slot;
  // Asked for internal tests as well: they have a length of their own, so a missing agreement
  // would not show in their slot.
  if (!(await db.getNextLessonLengthForLesson(slot.start, studentFileId))) throw new BookingError(NO_AGREEMENT);
  const pickupPlaceId = await db.number(
    `SELECT pickupPlaceId FROM studentFiles JOIN students ON students.rowid = studentFiles.studentId
     WHERE studentFiles.rowid = ?`,
    [studentFileId],
  );
  const studentEntry = new StudentEntry({ studentFileId, teacherId, vehicleId, pickupPlaceId, price: price ?? -1 });
  studentEntry.entry = new Entry({
    start: toSeconds(slot.start),
    finish: toSeconds(finishOf(slot)),
    status: Entry.STATUS_RESERVATION,
  });
  return studentEntry;
}

/**
 * The second bound is excluded, so an entry that starts exactly on it is left to the following
 * day.
 */
const ENTRIES_OF_DAY = `
  entries.start >= ?1 AND entries.start < ?2 AND entries.status IN (1, 2) AND entries.isDeleted IS NOT 1
  AND +studentFileId IN (SELECT rowid FROM studentFiles WHERE studentId = ?3)`;

/** How the file's student stands: archived or deleted, birth date, credit limit, age to begin with. */
const STUDENT = `
  SELECT students.rowid AS studentId, studentFiles.isDeleted = 1 OR studentFiles.active = 0 AS isClosed, birthDate,
    coalesce(obligo, 0) AS obligo, coalesce(obligoSum, 0) AS obligoSum, coalesce(minAgeLearning, 0) AS minAgeLearning
  FROM studentFiles
  JOIN students ON students.rowid = studentFiles.studentId
  LEFT JOIN vehicles ON vehicles.rowid = studentFiles.defaultVehicleId
  LEFT JOIN licenses ON licenses.rowid = vehicles.licenseId
  WHERE studentFiles.rowid = ?`;

/**
 * Gathers the objections instead of stopping at the first, and stores nothing.
 */
async function check(db: Database, slot: Slot, table: 'lessons' | 'tests'): Promise<PrescheduleCheck> {
  const { studentFileId, teacherId, vehicleId, start, price } = slot;
  const finish = finishOf(slot);
  const { rows } = await db.executeQuery(STUDENT, [studentFileId]);
  const student = rows[0] as Record<string, number> | undefined;
  if (!student) throw new BookingError('תיק הלימוד לא נמצא');
  const { studentId = 0, obligo = 0, obligoSum = 0, minAgeLearning = 0, birthDate = 0 } = student;

  // The License is made only to hand the age to learningAge; that age belongs to the file's
  // default vehicle, not to the slot's.
  const oldEnoughFrom = dateOfAge(birthDate, learningAge(new License({ minAgeLearning })));
  const sameDay = await db.number(
    `SELECT count(*) FROM ${entriesWith(table)} WHERE ${ENTRIES_OF_DAY} ${table === 'tests' ? 'AND isInternal = 1' : ''}`,
    [...dayOf(start), studentId],
  );
  const balance = (await db.getStudentBalanceNoCache(studentId, start)) ?? 0;
  // What remains once the entries already reserved and this one are paid, as in -700 - 200 - 200 =
  // -1100. Rounding to cents keeps tiny floating-point remainders from tipping the comparison with
  // the limit.
  const left = roundToCents(balance + (await db.loadReservationBalance(studentId)) - (price ?? 0));
  // Exactly at the limit still passes: with 1000 allowed, -1000 is fine and -1100 is not. Values
  // of obligo other than 1 and 2 set no limit.
  const isOverdrawn = (obligo === 1 || obligo === 2) && left < -obligoSum;
  const teacherVacations = await db.isTeacherOnVacation(teacherId, start, finish);
  const vehicleVacations = await db.isVehicleOnVacation(vehicleId, start, finish);
  return {
    file: { ok: !student.isClosed },
    age: start >= oldEnoughFrom ? { ok: true } : { ok: false, date: oldEnoughFrom },
    sameDay: { ok: sameDay === 0 },
    debt: isOverdrawn ? { mode: obligo, amount: Math.round(-(left + obligoSum)) } : { mode: 0, amount: 0 },
    teacherFree: { ok: !(await db.isTeacherOccupied(teacherId, start, finish)) },
    teacherAvailable: { ok: !teacherVacations.length, text: teacherVacations.join(', ') },
    vehicleFree: { ok: !(await db.isVehicleOccupied(vehicleId, start, finish)) },
    vehicleAvailable: { ok: !vehicleVacations.length, text: vehicleVacations.join(', ') },
  };
}

/** Bookings straight into a student file, and what speaks against them. Where no teacher or vehicle is given, it is the file's own. */
export const scheduling = {
  async lessonPrescheduleCheck(
    this: Database,
    studentFileId: number,
    teacherId: number | undefined,
    vehicleId: number | undefined,
    dateTime: Date,
    lengthMultiplier: number,
  ): Promise<PrescheduleCheck> {
    // A double lesson is checked as one slot of twice the length, whether or not it will be booked
    // in two parts.
    const slot = await lessonSlot(this, studentFileId, teacherId, vehicleId, dateTime, lengthMultiplier);
    return check(this, slot, 'lessons');
  },

  async internalTestPrescheduleCheck(
    this: Database,
    studentFileId: number,
    teacherId: number | undefined,
    vehicleId: number | undefined,
    dateTime: Date,
  ): Promise<PrescheduleCheck> {
    return check(this, await internalTestSlot(this, studentFileId, teacherId, vehicleId, dateTime), 'tests');
  },

  /** Books a lesson, or for a double one two in a row unless it is formed by time; answers their ids. */
  scheduleLessonInStudentFile(
    this: Database,
    studentFileId: number,
    teacherId: number | undefined,
    vehicleId: number | undefined,
    dateTime: Date,
    lengthMultiplier: number,
  ): Promise<number[]> {
    // Only a multiplier of 2 can be split; any other books one lesson of that many lengths.
    const isSplit = lengthMultiplier === 2 && !service('SettingsManager').getUserSetting('doubleLessonByTime');
    // Both halves are booked or neither: if the second fails, the transaction undoes the first.
    return this.transaction(async (db) => {
      const ids: number[] = [];
      let start = dateTime;
      for (let booked = 0; booked < (isSplit ? 2 : 1); booked++) {
        const length = isSplit ? 1 : lengthMultiplier;
        // Worked out anew for each half, so length and price fit the time at which that half
        // starts.
        const slot = await lessonSlot(db, studentFileId, teacherId, vehicleId, start, length);
        const lesson = new Lesson();
        lesson.studentEntry = await reserve(db, slot);
        ids.push((await db.saveLesson(lesson)).id);
        // The next half begins where this one ends, at 10:40 after 10:00 with 40 minutes.
        start = finishOf(slot);
      }
      return ids;
    });
  },

  scheduleInternalTestInStudentFile(
    this: Database,
    studentFileId: number,
    teacherId: number | undefined,
    vehicleId: number | undefined,
    dateTime: Date,
  ): Promise<number> {
    return this.transaction(async (db) => {
      const test = new Test({ isInternal: 1, passed: Test.UNKNOWN });
      // A refusal by reserve comes before saveTest, so no test has been stored by then.
      test.studentEntry = await reserve(db, await internalTestSlot(db, studentFileId, teacherId, vehicleId, dateTime));
      return (await db.saveTest(test)).id;
    });
  },
};
