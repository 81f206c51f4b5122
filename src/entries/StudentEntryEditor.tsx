/*
 * Holds the common form for entries on a student's account, and keeps teacher, vehicle, length and
 * price in step with the chosen study file. Changes of student, file or time start look-ups that
 * run one after another in a single queue, and validate waits for that queue before anything is
 * stored. Values set by the code itself are mostly set silently, so that they don't start look-ups
 * of their own. On saving, read copies the form into the item, with exceptions for an entry that
 * is only being moved. Subclasses supply the tariff and the way to save.
 */
import { UserError } from '../core/UserError';
import type { AssociatedConfig } from '../data/loadConfig';
import { studentsManager } from '../managers/StudentsManager';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import type { StudentKind } from '../model/kinds/StudentKind';
import type { Student } from '../model/Student';
import type { StudentEntry } from '../model/StudentEntry';
import type { StudentFile } from '../model/StudentFile';
import type { Vehicle } from '../model/Vehicle';
import { isPhone } from '../platform/phone/device';
import { Button, type Child, create, FieldSet, Panel, SelectField } from '../platform/ui';
import { confirmAgreementChange } from '../ui/confirmAgreementChange';
import { confirmLimitsOf } from '../ui/confirmLimits';
import { PickupPlaceField } from '../ui/PickupPlaceField';
import type { Refusal } from '../ui/refuse';
import { EntryEditor } from './EntryEditor';
import { PriceField } from './PriceField';
import { loadStudent, StudentField } from './StudentField';
import { TeacherAndVehicle } from './TeacherAndVehicle';
import type { TimeChange } from './TimeFields';
import './StudentEntryEditor.css';

/**
 * Used at three levels: for the entry itself, its study file and the student's other files. Each
 * can name a teacher and a vehicle of its own, and the form shows both by name.
 */
const COURSE = {
  teacher: { optional: true, associations: { person: {} } },
  vehicle: { optional: true, associations: { license: { optional: true } } },
} as const;

/** What these editors need of a stored item. */
export const withStudent: AssociatedConfig<typeof StudentEntry> = {
  associations: {
    entry: {},
    place: { optional: true },
    ...COURSE,
    studentFile: {
      optional: true,
      associations: {
        ...COURSE,
        student: { optional: true, associations: { person: {}, studentFile: { associations: COURSE } } },
      },
    },
  },
};

/** What a student's agreement sets for the next item of a kind. */
export interface Tariff {
  /** In minutes, for kinds whose price depends on it. */
  length?: (studentFileId: number, start: Date) => Promise<number>;
  /**
   * A null price is shown as 0.
   */
  price: (studentFileId: number, start: Date, minutes: number) => Promise<number | null>;
}

const plateOf = (vehicle: Vehicle | undefined) => vehicle?.licensePlate ?? 'ללא';

/** The base of the editors of what stands on a student's account. The study file proposes all that follows from it. */
export abstract class StudentEntryEditor<R extends StudentKind & CalendarItem> extends EntryEditor<R> {
  static override readonly tag: string = 'student-entry-editor';

  /** For a new item. */
  studentId = 0;

  /** Tests wait for theirs. */
  protected readonly needsStudent: boolean = true;
  /** Prices come from here; without, the user sets them. */
  protected readonly tariff: Tariff | undefined;

  protected readonly student = create(StudentField, { name: 'chooseStudent' });
  protected readonly file = create(SelectField<StudentFile>, { name: 'studentFile', label: 'תיק לימוד' });
  protected readonly course: TeacherAndVehicle = create(TeacherAndVehicle);
  /** Undefined for kinds without one. */
  protected readonly pickupPlace: PickupPlaceField | undefined = create(PickupPlaceField);
  protected readonly price = create(PriceField, { name: 'price', label: 'מחיר', value: 0, disabled: true });

  readonly #info = create(Button, {
    icon: 'Info',
    ariaLabel: 'השדות שישתנו',
    onTap: () => this.#withFile((file) => this.#showChanges(file)),
  });
  /** Brings the fields in line with the study file. */
  protected readonly updateBar = (
    <div class="update-fields" hidden>
      <Button text="עדכן שדות" onTap={() => this.#withFile((file) => this.#update(file))} />
      {this.#info}
    </div>
  ) as HTMLElement;

  protected override get owners() {
    return { תלמיד: this.student.value, 'תיק לימוד': this.file.value };
  }

  /** What is being looked up. It is stored with the rest, so a confirmation waits for it. */
  #lookUps: Promise<unknown> = Promise.resolve();

  protected override buildFields(): Child {
    return (
      <>
        <FieldSet instructions="שינוי תיק הלימוד ידרוש שינויים בחלק מהשדות בהמשך">
          {this.student}
          {this.file}
        </FieldSet>
        {this.course}
        {this.times}
        {this.pickupPlace && <FieldSet>{this.pickupPlace}</FieldSet>}
        <FieldSet title="חשבון">{this.price}</FieldSet>
        <FieldSet>{this.comment}</FieldSet>
        {this.updateBar}
      </>
    );
  }

  protected override initialize(): void {
    super.initialize();
    // An old value of null means that the entry had no student until now, which #changeStudent
    // treats as the first choice.
    this.student.on('change', (_field, _student, old) => this.#lookUp(() => this.#changeStudent(old === null)));
    this.file.on('change', (_field, file, old) => this.#lookUp(() => this.#changeFile(file, old)));
    this.times.on('timechange', (change) => this.#lookUp(() => this.#changeTime(change)));
  }

  /**
   * A new item takes its values from the study file, a stored one keeps its own price, place,
   * teacher and vehicle. Proposing them for a stored item would overwrite what was agreed at the
   * time.
   */
  protected override async fill(item: R): Promise<void> {
    await super.fill(item);
    const studentEntry = item.getStudentEntry();
    const { studentFile } = studentEntry;
    const student = studentFile?.student ?? (this.studentId ? await loadStudent(this.studentId) : undefined);
    if (student) {
      // The files need the way back to their student: #adopt reads the pickup place and the
      // current teacher through it.
      for (const file of student.files) file.student = student;
      this.student.setValue(student, { silent: true });
      this.#offerFiles(studentFile);
      this.updateBar.hidden = !this.tariff;
    }
    if (item.phantom) {
      const file = this.file.value;
      if (file) await this.#adopt(file);
      else await this.course.assign({ teacherId: 0, vehicleId: 0 });
    } else {
      this.price.value = item.getPrice();
      if (this.pickupPlace) this.pickupPlace.place = studentEntry.place;
      await this.course.assign(studentEntry);
    }
    this.#info.disabled = item.phantom || !studentFile;
    // Once an entry is no longer a reservation, its student, file and time are locked. The price,
    // the comment and the course aren't touched by this.
    const isSettled = !item.getEntry().isReservation();
    for (const field of [this.student, this.file, this.times]) field.disabled = isSettled;
  }

  /** A driving test can also have gone to another student. */
  protected override isChanged(item: R, stored: R): boolean {
    const isGiven = stored.getStudentEntry().studentFileId !== item.getStudentEntry().studentFileId;
    return isGiven || super.isChanged(item, stored);
  }

  /** What was done keeps its study file and its time. Otherwise the user first sees what has become of it. */
  protected override async followChange(item: R, stored: R): Promise<boolean> {
    const { start, finish } = stored.getEntry();
    // Entry times are in seconds and the form counts minutes: a difference of 2400 gives 40.
    const isSameTime = !this.times.isMoved && this.times.minutes === (finish - start) / 60;
    const isSameFile = (this.file.value?.id ?? 0) === stored.getStudentEntry().studentFileId;
    if (isSameTime && isSameFile && (await super.followChange(item, stored))) return true;
    // The comment is the one input that survives, since fill replaces the form's values with the
    // stored ones.
    const comment = this.comment.value;
    // From here on the stored version is the one being edited, so a second confirmation is
    // compared with it and not with the outdated one.
    this.record = stored;
    await this.fill(stored);
    this.comment.value = comment;
    const change = stored.getEntry().isCancelledOrCancelledCharged() ? 'בוטלה' : 'עודכנה';
    throw new UserError(`הרשומה ${change} בינתיים, ומוצגת עכשיו כפי שהיא. אפשר לאשר שוב`);
  }

  /** The file that a new item goes to at first. */
  protected propose(student: Student): StudentFile | undefined {
    return student.getActualStudentFile();
  }

  /** Offers the student's files, and chooses the stored one or the current one. */
  #offerFiles(stored?: StudentFile): void {
    const student = this.student.value!;
    const files = [...student.files].map((file) => ({ text: file.getTitle(), value: file }));
    this.file.setOptions(files, { silent: true });
    // The stored file is looked up by id among the student's files, so that the chosen value is
    // the same object as the one offered. A file that isn't among them is still shown, as itself.
    const chosen = stored ? (student.files.getById(stored.id) ?? stored) : this.propose(student);
    if (chosen) this.file.choose({ text: chosen.getTitle(), value: chosen }, { silent: true });
  }

  /** Takes over all that a file proposes for an entry, and who teaches the student now. */
  async #adopt(file: StudentFile): Promise<void> {
    const { student } = file;
    if (this.pickupPlace) this.pickupPlace.place = student?.place;
    const { defaultVehicleId: vehicleId, vehicle } = file;
    // The vehicle comes from the chosen file but the teacher from the student's current one. If an
    // older file names teacher 3 and vehicle 8, and the current file teacher 5, the form shows
    // teacher 5 with vehicle 8.
    const { defaultTeacherId: teacherId, teacher } = student?.getActualStudentFile() ?? file;
    await this.course.assign({ teacherId, vehicleId, teacher, vehicle });
    await this.#applyTariff(file);
  }

  #lookUp(work: () => unknown): void {
    // Each look-up starts after the one before has ended, so a slow answer can't overwrite a later
    // one. Whether the editor still exists is asked when its turn comes, not when it is queued.
    this.#lookUps = this.#lookUps.then(() => !this.isDestroyed && this.run(work, { mask: false }));
  }

  #withFile(work: (file: StudentFile) => unknown): void {
    // The file is taken at the tap and handed on, even if the work has to wait in the queue.
    // Without a file nothing happens.
    const { value: file } = this.file;
    if (file) this.#lookUp(() => work(file));
  }

  async #changeStudent(isFirst: boolean): Promise<void> {
    this.#offerFiles();
    if (isFirst) {
      this.updateBar.hidden = !this.tariff;
      this.#info.disabled = true;
    }
    // Relies on #offerFiles having chosen a file. StudentField hands over only students with a
    // current study file, which is what propose returns unless a subclass overrides it.
    await this.#adopt(this.file.value!);
  }

  async #changeFile(file: StudentFile | null, old: StudentFile | null): Promise<void> {
    // A file whose agreement is unchanged leaves length and price as they are; the update bar is
    // there to take them over.
    if (!file?.didAgreementChange) return;
    // Declining brings the former file back, silently, or this method would be called again for
    // it.
    if (await confirmAgreementChange(file)) await this.#applyTariff(file);
    else this.file.setValue(old, { silent: true });
  }

  /**
   * A new time can mean another price, but only for kinds with a tariff. If the user declines the
   * changed agreement, the time itself is taken back.
   */
  async #changeTime({ what, undo }: TimeChange): Promise<void> {
    const { value: file } = this.file;
    if (!file || !this.tariff) return;
    // Must be read before the confirmation, which may settle the change and so clear the sign that
    // the terms need loading again.
    const wasOutdated = file.didAgreementChange;
    if (!(await confirmAgreementChange(file))) return undo();
    // Only the price is loaded for a length set by hand. If the agreement says 40 minutes and the
    // user sets 60, the price for 60 is shown; #applyTariff would put the length back to 40.
    if (what === 'duration' && this.tariff.length) {
      this.price.value = await this.#loadPrice(file, this.times.minutes ?? 0);
    } else if (wasOutdated) await this.#applyTariff(file);
  }

  async #loadPrice(file: StudentFile, minutes: number): Promise<number> {
    return (await this.tariff?.price(file.id, this.times.start, minutes)) ?? 0;
  }

  /** What the file's agreement sets at the time that the form shows. */
  async #loadTerms(file: StudentFile): Promise<{ minutes: number | null; price: number }> {
    const { tariff, times } = this;
    // No length from the tariff, or one of 0, leaves the minutes of the form. Without any tariff
    // the price of the form stays too.
    const minutes = (await tariff?.length?.(file.id, times.start)) || times.minutes;
    return { minutes, price: tariff ? await this.#loadPrice(file, minutes ?? 0) : (this.price.value ?? 0) };
  }

  async #applyTariff(file: StudentFile): Promise<void> {
    // Both values are loaded before either is set, so a failing look-up leaves the fields
    // unchanged.
    const { minutes, price } = await this.#loadTerms(file);
    this.times.minutes = minutes;
    this.price.value = price;
  }

  async #update(file: StudentFile): Promise<void> {
    if (!(await confirmAgreementChange(file))) return;
    // Unlike #adopt, this leaves the teacher and the pickup place as the user has them.
    this.course.showVehicle(file.defaultVehicleId, file.vehicle);
    await this.#applyTariff(file);
  }

  /**
   * Compares the form with the same terms that #update would apply, without changing a field. The
   * vehicle is compared only for kinds that have one.
   */
  async #showChanges(file: StudentFile): Promise<void> {
    const { course, times } = this;
    const { minutes, price } = await this.#loadTerms(file);
    const changes = [
      price !== this.price.value && `המחיר ישתנה מ${this.price.value ?? 0} ל${price}`,
      course.hasVehicle &&
        file.defaultVehicleId !== course.vehicleId &&
        `הרכב ישתנה מ${plateOf(course.vehicle)} ל${plateOf(file.vehicle)}`,
      minutes !== times.minutes && `משך ישתנה מ-${times.minutes ?? 0}ל-${minutes}`,
    ].filter(Boolean);
    create(Panel, {
      title: 'השדות שישתנו',
      class: 'field-changes',
      width: isPhone() ? '260px' : '400px',
      children: (changes.length ? changes : ['אין שדות לעדכון']).map((change) => <p>{change}</p>),
    }).show();
  }

  protected override async validate(): Promise<Refusal | undefined> {
    // Without this wait, a confirmation right after a change of file could store the former price.
    // The course is awaited second, as its vehicle follows a chosen teacher outside the queue.
    await this.#lookUps;
    await this.course.following;
    const { value: student } = this.student;
    if (this.needsStudent && !student) return this.about(this.student, 'יש לבחור תלמיד');
    const studentEntry = this.record!.getStudentEntry();
    // True only for an entry that already had a study file and now gets another student. A new
    // item has no file yet, and a change between two files of one student doesn't count.
    const isGivenAway = studentEntry.studentFileId && student && student.id !== studentEntry.getStudentId();
    const refusal = isGivenAway && (await studentsManager.testEntryForOtherStudent(studentEntry.id));
    return refusal || super.validate();
  }

  /** A place that was typed is entered even if the user then gives up. */
  protected override async prepare(item: R): Promise<boolean> {
    await this.pickupPlace?.resolve();
    const { value: file } = this.file;
    // Compares the item's own student with the chosen one, so it must run before read gives the
    // item to the chosen file. A stored item that goes to another student counts as a new booking
    // for the limits.
    const isMove = !item.phantom && item.getStudentId() === file?.studentId;
    // Nothing to check without a file, or when the same student keeps the same time.
    if (!file || (isMove && !this.times.isMoved)) return true;
    const { start: dateTime, minutes } = this.times;
    const { teacherId, vehicleId } = this.course;
    const place = { studentFileId: file.id, teacherId, vehicleId, dateTime, minutes: minutes! };
    return confirmLimitsOf(item, { ...place, isMove });
  }

  protected override read(item: R): void {
    super.read(item);
    const { course, pickupPlace } = this;
    const { value: file } = this.file;
    const studentEntry = item.getStudentEntry();
    // The record that was opened, which isn't always the item: MovableEntryEditor passes a
    // successor here, and that one takes its kept teacher and vehicle from the old record.
    const stored = this.record!.getStudentEntry();
    // Who only moves an item sees nothing of what the form proposes for one without a teacher, and a test that waits for
    // its student is everyone's until somebody is chosen.
    const isTeacherKept = this.moveTo || !(file || course.isTeacherChosen);
    studentEntry.teacherId = (isTeacherKept ? stored : course).teacherId;
    if (course.hasVehicle) studentEntry.vehicleId = (this.moveTo ? stored : course).vehicleId;
    if (pickupPlace) studentEntry.place = pickupPlace.place;
    // Without a file the entry keeps the student and the price it has.
    if (!file) return;
    studentEntry.giveTo(file);
    studentEntry.price = this.price.value ?? 0;
  }

  protected override async save(item: R): Promise<void> {
    await item.getManager().save(item);
  }

  protected override shown(item: R) {
    return [item, item.getStudentEntry()];
  }

  /** What wasn't stored for another student is still the old one's, with all that he signed. */
  protected override async store(item: R): Promise<boolean> {
    const studentEntry = item.getStudentEntry();
    // Remembered before storing, because read may hand the entry to another file through giveTo;
    // if storing comes to nothing, the entry in memory gets its former file back.
    const { studentFile } = studentEntry;
    const isStored = await super.store(item);
    if (!isStored && studentFile) studentEntry.studentFile = studentFile;
    return isStored;
  }
}
