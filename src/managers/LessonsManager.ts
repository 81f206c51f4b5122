import { developerFlags } from '../core/developerFlags';
import { calendarEvents } from '../core/events/calendarEvents';
import { roundToCents } from '../core/money';
import { provide } from '../core/services';
import type { LoadConfig } from '../data/loadConfig';
import type { WeeklySchedulingRequest } from '../database/calendar/entries';
import { NO_AGREEMENT } from '../database/calendar/scheduling';
import { learningAge } from '../model/ages';
import { Lesson } from '../model/Lesson';
import type { License } from '../model/License';
import type { Student } from '../model/Student';
import type { StudentFile } from '../model/StudentFile';
import type { LessonsForRecords, SaveOptions } from '../model/services';
import { addDays, endOfDay, fromSeconds, toSeconds } from '../platform/DateUtils';
import { formatDate } from '../platform/formatDate';
import type { RecordStore } from '../platform/RecordStore';
import { AutomaticCompletion } from './AutomaticCompletion';
import type { Creation } from './Creation';
import { forwarding } from './forwarding';
import type { Joining } from './Manager';
import { isOldEnough, licenseOf, refusalByAge } from './minimumAge';
import { settingsManager } from './SettingsManager';
import { reserve, reservedBetween, StudentEntriesManager } from './StudentEntriesManager';

export interface LessonOptions {
  /** How many lessons to create one after another; what is left below 1 makes a part of a lesson. */
  length?: number;
  /** In minutes, in place of the agreement's length; the price stays that of the agreement's. */
  duration?: number;
  teacherId?: number;
}

/** A lesson to book in a student file; teacher and vehicle are the file's own where none is given. */
export interface LessonRequest {
  studentFileId: number;
  teacherId?: number;
  vehicleId?: number;
  dateTime: Date;
  /** In usual lessons. */
  lengthMultiplier: number;
}

const { EntryStored } = calendarEvents;
const hour = (seconds: number) => formatDate(seconds, 'H:i');

export class LessonsManager
  extends forwarding(
    StudentEntriesManager<typeof Lesson>,
    'countingAllStatusMonthlyLessonsByYearFilterVehicle',
    'countingDailyLessonsByMonthFilterVehicle',
    'countingLessonsByTimeSpanAndVehicles',
    'countingMonthlyLessonsByYear',
    'getNextLessonLengthForLesson',
    'isLessonType',
    'lessonsPerStudentByWeeks',
    'sumLessonsByTimeSpanAndVehicles',
  )
  implements LessonsForRecords
{
  protected readonly model = Lesson;

  readonly autoDoneTimer = new AutomaticCompletion(
    [{ minutes: 'numOfMinutesForAutoDoneLessons', complete: (from, to) => this.#completeBetween(from, to) }],
    () => !developerFlags.disableAutoDone,
  );

  protected override async prepare(): Promise<void> {
    await settingsManager.whenReady();
    await this.autoDoneTimer.startWithPass();
  }

  #completeBetween(from: Date, to: Date): Promise<void> {
    return this.completeAll({ associations: { studentEntry: reservedBetween(from, to) } });
  }

  protected store(lesson: Lesson, db = this.db): Promise<Lesson> {
    return db.saveLesson(lesson);
  }

  protected announce(lesson: Lesson, isNew: boolean): void {
    this.postManagerEvent(isNew ? 'LessonCreated' : 'LessonEdited', { lessonId: lesson.id, lesson });
  }

  protected override announceSettled(lesson: Lesson): void {
    this.postManagerEvent('LessonEdited', { lesson });
  }

  saveLesson(lesson: Lesson, options?: SaveOptions): Promise<Lesson> {
    return this.save(lesson, options);
  }

  loadEntriesByStudentId(studentId: number, config?: LoadConfig<typeof Lesson>): Promise<RecordStore<Lesson>> {
    return this.db.loadLessonsByStudentId(studentId, config);
  }

  loadEntriesForWeeklySchedulingView(request: WeeklySchedulingRequest<typeof Lesson>): Promise<RecordStore<Lesson>> {
    return this.db.loadLessonsForWeeklySchedulingView(request);
  }

  getEntryTypeTextForUser(): string {
    return 'שיעור';
  }

  /** The price of the file's next lesson of a length under its agreement; null where that sets none. */
  getNextPriceForEntry(studentFileId: number, date: Date | number, minutes: number): Promise<number | null> {
    return this.db.getNextPriceForLesson(studentFileId, date, minutes);
  }

  /** Everything that speaks against a lesson. */
  prescheduleCheck({ studentFileId, teacherId, vehicleId, dateTime, lengthMultiplier }: LessonRequest) {
    return this.db.lessonPrescheduleCheck(studentFileId, teacherId, vehicleId, dateTime, lengthMultiplier);
  }

  /** How many usual lessons one of so many minutes is. */
  async getLengthMultiplier(studentFileId: number, start: Date, minutes: number): Promise<number> {
    const usual = await this.getNextLessonLengthForLesson(start, studentFileId);
    return usual ? minutes / usual : 1;
  }

  /** Books a lesson, or two in a row, and tells no one; answers their ids. */
  scheduleEntryInStudentFile(request: LessonRequest): Promise<number[]> {
    const { studentFileId, teacherId, vehicleId, dateTime, lengthMultiplier } = request;
    return this.db.scheduleLessonInStudentFile(studentFileId, teacherId, vehicleId, dateTime, lengthMultiplier);
  }

  isStudentOldEnough(license: License, student: Student, date: Date): boolean {
    return isOldEnough(student, learningAge(license), date);
  }

  /** Why the student may not have a lesson yet, if so. */
  testAgeStudentForLesson(license: License, student: Student, time: Date | number): string | undefined {
    return refusalByAge(student, learningAge(license), time, 'אינך רשאי לשבץ שיעורים.');
  }

  /** Warns of another lesson of the file on that day; times are in seconds. */
  async testTimeOfLessonForStudentInDay(
    excludedStudentEntryId: number | null,
    studentFileId: number,
    start: number,
    finish: number,
    { db = this.db }: Joining = {},
  ): Promise<string | undefined> {
    const other = await db.loadTimeOfLessonForStudentInDay(
      excludedStudentEntryId,
      studentFileId,
      toSeconds(addDays(fromSeconds(start), 0)),
      toSeconds(endOfDay(fromSeconds(finish))),
    );
    return other ? `שים לב לתלמיד יש כבר שיעור היום בשעה ${hour(other)}` : undefined;
  }

  /** Warns when the vehicle has another lesson in that time; times are in seconds. */
  async testLessonTimeForCalendar(
    excludedStudentEntryId: number | null,
    vehicleId: number,
    teacherId: number,
    start: number,
    finish: number,
    { db = this.db }: Joining = {},
  ): Promise<string | undefined> {
    const ofVehicle = await db.testLessonTimeForCalendarWithSameVehicle(
      excludedStudentEntryId,
      vehicleId,
      start,
      finish,
    );
    if (!ofVehicle) return undefined;
    const ofTeacher = await db.testLessonTimeForCalendar(excludedStudentEntryId, vehicleId, teacherId, start, finish);
    const clash = ofTeacher
      ? 'כבר קיים שיעור לאותו מורה ואותו רכב בין השעות   '
      : 'יש חפיפה בזמני שיעור עם אותו רכב ב  ';
    return `${clash}${hour(start)} - ${hour(finish)}`;
  }

  /**
   * Creates the file's next lesson, or a chain of them, of which only the last one is announced as created. A double lesson
   * is one of twice the length where the user wants it so.
   */
  async createNextApplicableEntryForStudent(
    studentFile: StudentFile,
    start: Date,
    { length = 1, duration = 0, teacherId = 1 }: LessonOptions = {},
  ): Promise<Creation<Lesson>> {
    const isOneLong = length === 2 && settingsManager.getUserSetting('doubleLessonByTime') === 1;
    const size = isOneLong ? { length: 1, size: 2 } : { length, size: 1 };
    const license = await licenseOf(studentFile);
    const student = await studentFile.fetch('student');
    return this.#create({ studentFile, license, student, start, duration, teacherId, entries: [], ...size });
  }

  /**
   * Stores what is left of a chain, all of it or nothing, up to a lesson that something speaks against. The next lesson can
   * bring two warnings, one after the other: `confirmed` counts those that the user has accepted.
   */
  #create(chain: Chain, confirmed = 0): Promise<Creation<Lesson>> {
    const { studentFile, license, student, duration, teacherId, size } = chain;
    const { id, defaultVehicleId: vehicleId, defaultTeacherId } = studentFile;
    return this.db.transaction(async (db) => {
      let { start, length, entries } = chain;
      for (; length > 0; length--) {
        const refusal = license && student && this.testAgeStudentForLesson(license, student, start);
        if (refusal) return { status: 'refused', message: refusal, entries };
        const usual = await db.getNextLessonLengthForLesson(start, id);
        if (!usual) return { status: 'refused', message: NO_AGREEMENT, entries };

        const price = await db.getNextPriceForLesson(id, start, usual * size);
        const part = Math.min(length, 1);
        const lesson = new Lesson();
        lesson.studentEntry = reserve(start, (duration || usual) * size * part, {
          vehicleId,
          teacherId,
          price: roundToCents((price ?? 0) * part),
          pickupPlaceId: student?.pickupPlaceId ?? 0,
        });
        lesson.studentEntry.studentFile = studentFile;
        const { start: from, finish: to } = lesson.getEntry();

        // The later lessons of a chain are on the day of the first by intent.
        const isDayAsked = !confirmed && !entries.length;
        const isVehicleAsked = confirmed < 2 && license?.warningOverlap;
        const sameDay = isDayAsked && (await this.testTimeOfLessonForStudentInDay(null, id, from, to, { db }));
        const message =
          sameDay ||
          (isVehicleAsked &&
            (await this.testLessonTimeForCalendar(null, vehicleId, defaultTeacherId, from, to, { db })));
        if (message) {
          const rest = { ...chain, start, length, entries };
          return { status: 'warned', message, proceed: () => this.#create(rest, sameDay ? 1 : 2), entries };
        }

        const isLast = length <= 1;
        await this.saveLesson(lesson, { db, silent: !isLast });
        if (!isLast) db.onCommit(() => this.eventCentral.fire(this, new EntryStored({ item: lesson })));
        entries = [...entries, lesson];
        start = fromSeconds(to);
        confirmed = 0;
      }
      return { status: 'created', entries };
    });
  }
}

interface Chain {
  studentFile: StudentFile;
  license: License | undefined;
  student: Student | undefined;
  start: Date;
  /** Of what is still to be created. */
  length: number;
  /** How many usual lessons make one of the chain. */
  size: number;
  duration: number;
  teacherId: number;
  /** What the chain has so far. */
  entries: Lesson[];
}

export const lessonsManager = provide('LessonsManager', new LessonsManager());
