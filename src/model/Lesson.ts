/*
 * Models a driving lesson as a calendar item on top of a student entry, which holds the vehicle,
 * the price and the way to the student. The rows of both detail panels come from that entry; the
 * lesson passes in its icon and its options. Its own work is to word its length and to count the
 * student's lessons, dividing the minutes so far by a lesson length that a user setting chooses.
 */
import { service } from '../core/services';
import { hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import type { CalendarItem, IconDetailField, TapObject } from './kinds/CalendarItem';
import { DrivingAppointment } from './kinds/DrivingAppointment';
import { StudentEntry } from './StudentEntry';
import { userSetting } from './settings';

/** How long a lesson is where nothing says otherwise. */
export const LESSON_MINUTES = 40;

export class Lesson
  extends record('Lesson', 'lessons', { studentEntryId: int() }, DrivingAppointment)
  implements CalendarItem
{
  static readonly associations = { studentEntry: hasOne(() => StudentEntry, 'studentEntryId') };

  static getManager() {
    return service('LessonsManager');
  }

  getManager() {
    return Lesson.getManager();
  }

  getEntryTypeForColorRule() {
    return 'lesson' as const;
  }

  getEntryTypeString(): string {
    return 'שיעור';
  }

  getShortEntryTypeString(): string {
    return 'ש.';
  }

  getEntryTypeStringForStudentCard(): string {
    return this.getEntryTypeString();
  }

  getIconForCalendar(): string {
    return 'Steering-Wheel';
  }

  getShortTextForCalendar(): string {
    return this.getStudent()?.getLastName() ?? '';
  }

  toStringForDaily(): string {
    const name = this.getPerson()?.getFormattedName() ?? '';
    return `${name}, שיעור על ${this.getStudentEntry().toStringForDaily()}${this.#lengthText()}`;
  }

  toStringForCard(): string {
    return `${this.getEntry().dateStringForCard()} שיעור על ${this.getStudentEntry().toStringForDaily()}`;
  }

  toStringForSponsorInvoice(): string {
    const plate = this.getStudentEntry().vehicle?.getFormattedLicensePlate() ?? '';
    return `${this.getEntry().dateStringForCard()}, ${Math.abs(this.getPrice())}₪ , שיעור על ${plate}`;
  }

  /** Only a lesson of another length than the student's agreement says tells its own. */
  #lengthText(): string {
    // The current agreement is asked for only if the file has at least one; otherwise `usual` is
    // undefined and each known length is written. With an agreement of 40 minutes, a lesson of 40
    // adds nothing and one of 60 adds its 60 minutes.
    const file = this.getStudentFile();
    const usual = file?.studentFileAgreements.getCount() ? file.getCurrentAgreement()?.lessonDuration : undefined;
    const length = this.getEntry().getDuration();
    return length === undefined || length === usual ? '' : `, משך: ${length} דקות`;
  }

  /** The student's lessons so far, counted by their minutes. */
  async loadNumberOfEntriesForCalendar(): Promise<string | undefined> {
    const studentId = this.getStudentId();
    if (!studentId) return undefined;
    const minutes = await service('StudentsManager').loadNumberOfLessonMinutesForStudent(studentId);
    const length = await this.#loadLengthToCountBy();
    // Rounds to two decimals: 130 minutes at 40 each give (3.25), and 100 minutes at 45 give
    // (2.22).
    return length === undefined ? undefined : `(${Math.round((minutes / length) * 100) / 100})`;
  }

  async #loadLengthToCountBy(): Promise<number | undefined> {
    switch (userSetting('calendarLessonCalculationMethod')) {
      case 0:
        return LESSON_MINUTES;
      case 1:
        // `||` lets a setting of 0 fall back to 40 too, which keeps the caller from dividing by
        // zero.
        return userSetting('calendarDefaultRowInterval') || LESSON_MINUTES;
      case 2: {
        // Here the length is looked up by this lesson's start and the student's file, so it can
        // differ from one lesson to the next.
        const { studentFileId } = this.getStudentEntry();
        const length = await Lesson.getManager().getNextLessonLengthForLesson(this.getStartDate(), studentFileId);
        return length || LESSON_MINUTES;
      }
      default:
        // An unknown method gives no count at all instead of one by an arbitrary length.
        return undefined;
    }
  }

  getFieldsForIconDetailPanel(detailLevel: string): IconDetailField[] {
    return this.getStudentEntry().getFieldsForIconDetailPanel(detailLevel, {
      icon: this.getIconForCalendar(),
      showVehicle: true,
      tapMember: 'getObjectToFireForLessonTap',
    });
  }

  getFieldsForNewIconDetailPanel(): IconDetailField[] {
    return this.getStudentEntry().getFieldsForNewIconDetailPanel({
      icon: this.getIconForCalendar(),
      showVehicle: true,
      countOnTap: true,
    });
  }

  getObjectToFireForLessonTap(): TapObject {
    return { event: 'lessonTapped', recordId: this.id };
  }
}
