/*
 * Creates and edits lessons on top of the shared editor for movable entries. validate() can refuse
 * the input, prepare() asks about other lessons at a new time, and conclude() follows up with a
 * notice on expired dates or a message about the move. The tariff gives the base class the usual
 * length and the price, both worked out by lessonsManager.
 */
import { sendMessage } from '../core/Message';
import { expiredDatesManager } from '../managers/ExpiredDatesManager';
import { lessonsManager } from '../managers/LessonsManager';
import { reserve } from '../managers/StudentEntriesManager';
import { Lesson } from '../model/Lesson';
import type { StudentEntry } from '../model/StudentEntry';
import { toSeconds } from '../platform/DateUtils';
import { alert } from '../platform/ui';
import { insists } from '../ui/insists';
import { getChangeMessage } from './changeMessage';
import { MovableEntryEditor } from './MovableEntryEditor';
import { type Tariff, withStudent } from './StudentEntryEditor';

export class LessonEditor extends MovableEntryEditor<Lesson> {
  static override readonly tag: string = 'lesson-editor';

  protected readonly manager = lessonsManager;
  protected override readonly tariff: Tariff = {
    // The two manager methods take file and start in opposite order, so the arguments must not be
    // lined up alike.
    length: (studentFileId, start) => lessonsManager.getNextLessonLengthForLesson(start, studentFileId),
    price: (studentFileId, start, minutes) => lessonsManager.getNextPriceForEntry(studentFileId, start, minutes),
  };

  protected override build(): void {
    this.title = this.recordId ? 'ערוך שיעור' : 'צור שיעור';
    this.times.dateFormat = 'l, d/m/Y';
    super.build();
  }

  protected override reserve(): Lesson {
    const lesson = new Lesson();
    lesson.studentEntry = reserve(this.times.start, 0);
    return lesson;
  }

  protected override load() {
    if (!this.recordId) return this.reserve();
    return lessonsManager.loadEntryById(this.recordId, { associations: { studentEntry: withStudent } });
  }

  protected override async validate() {
    const refusal = await super.validate();
    const student = this.student.value;
    const license = this.file.value?.vehicle?.license;
    // Needs a student and a licence on the vehicle of the study file; without either the base
    // class's answer stands. If both object, the age is reported.
    const isTooYoung = student && license && lessonsManager.testAgeStudentForLesson(license, student, this.times.start);
    return isTooYoung || refusal;
  }

  /** Warns of what else there is at the time of a new or moved lesson. */
  protected override async prepare(lesson: Lesson): Promise<boolean> {
    if (!(await super.prepare(lesson))) return false;
    if (!lesson.phantom && !this.isMove) return true;
    const file = this.file.value!;
    const { teacherId, vehicleId } = this.course;
    const span = [toSeconds(this.times.start), toSeconds(this.times.end)] as const;
    // Tells both checks which entry is the lesson itself. A new lesson has no id yet and passes
    // null.
    const self = lesson.studentEntryId || null;
    const sameDay = await lessonsManager.testTimeOfLessonForStudentInDay(self, file.id, ...span);
    if (sameDay && !(await insists(sameDay))) return false;
    // The overlap is looked for only if the licence asks for it, and after the first question was
    // accepted. A move to 18:00 beside a lesson at 18:20 can thus ask twice.
    if (!file.vehicle?.license?.warningOverlap) return true;
    const overlap = await lessonsManager.testLessonTimeForCalendar(self, vehicleId, teacherId, ...span);
    return !overlap || insists(overlap, ['חזור', 'המשך']);
  }

  protected override async conclude(lesson: Lesson, isNew: boolean): Promise<void> {
    super.conclude(lesson, isNew);
    if (isNew) {
      const expired = await expiredDatesManager.handleExpiredDatesMessageForStudentFileId(this.file.value!.id);
      if (expired) await alert('פגי תוקף', expired);
    } else if (this.successor) await this.#tellStudent(lesson.getStudentEntry(), this.successor.getStudentEntry());
  }

  /** Only who had the old lesson knows of it. */
  async #tellStudent(old: StudentEntry, moved: StudentEntry): Promise<void> {
    const student = moved.getActualStudent();
    // No message goes out if the student does not want any, if the lesson changed hands, or if the
    // new start has passed.
    if (!student?.sendSmsOnNewLesson || student.id !== old.getStudentId() || moved.getStartDate() < new Date()) return;
    const message = getChangeMessage('ChangeLesson', old.getStartDate(), moved);
    await sendMessage(student.person?.getPhoneNumbersAsArray() ?? [], message, student.messageType);
  }
}
