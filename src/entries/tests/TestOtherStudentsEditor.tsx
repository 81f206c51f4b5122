/*
 * Creates or edits an internal test given to another school's student. `load` brings the stored
 * test or starts one with the price from the settings, and `fill` spreads it over the fields,
 * adding the result once the entry is complete. `read` collects the fields again and `save` writes
 * test and reasons in one transaction. `#sendForm` uses the same `read` on a draft, so that
 * mailing leaves the loaded test alone.
 */
import { userSettingDefaults } from '../../core/userSettings';
import { database } from '../../database/Database';
import { reportsManager } from '../../managers/ReportsManager';
import { settingsManager } from '../../managers/SettingsManager';
import { teachersManager } from '../../managers/TeachersManager';
import { testsManager } from '../../managers/TestsManager';
import { testsOtherStudentsManager } from '../../managers/TestsOtherStudentsManager';
import { Entry } from '../../model/Entry';
import { TestOtherStudents } from '../../model/TestOtherStudents';
import { create, FieldSet, NumberField } from '../../platform/ui';
import { PickupPlaceField } from '../../ui/PickupPlaceField';
import { EntryEditor } from '../EntryEditor';
import { loadTeacherOtherStudent, OtherStudentFields } from '../OtherStudentFields';
import { mailTestForm } from './mailTestForm';
import { openResult, turnTo } from './openResult';
import { TestResult } from './TestResult';

/**
 * The id of the teacher who is taken when the settings name none.
 */
const FIRST_TEACHER = 1;
/**
 * Used twice in `load`, for the student's own teacher and for the teacher kept with the test, who
 * can be different people.
 */
const person = { associations: { person: {} }, optional: true };

/** An internal test that the school gives to a student of another one. */
export class TestOtherStudentsEditor extends EntryEditor<TestOtherStudents> {
  static override readonly tag: string = 'test-other-students-editor';

  /** Whether it opens with the result. */
  jumpToResult = false;

  readonly #student = create(OtherStudentFields);
  readonly #price = create(NumberField, { name: 'price', label: 'מחיר', children: '₪' });
  readonly #pickupPlace = create(PickupPlaceField);
  /**
   * Stays undefined until `fill` meets a complete entry, so `read` and `save` have to do without
   * it.
   */
  #result: TestResult | undefined;

  protected override build(): void {
    this.title = this.recordId ? 'ערוך מבחן פנימי' : 'מ.פ לתלמיד לא שלי ';
    // The user may have left it empty.
    this.duration ||=
      settingsManager.getUserSetting('testOtherStudentsDuration') || userSettingDefaults.testOtherStudentsDuration;
    // Title and duration are set by now, before the base class builds. A duration already given
    // wins over the setting, and an empty or zero setting gives way to the default.
    super.build();
  }

  protected override buildFields() {
    return (
      <>
        {this.#student}
        {this.times}
        <FieldSet>{this.#pickupPlace}</FieldSet>
        <FieldSet title="חשבון">{this.#price}</FieldSet>
        <FieldSet>{this.comment}</FieldSet>
      </>
    );
  }

  override askedAgain(settings: { moveTo?: Date; jumpToResult?: boolean }): void {
    super.askedAgain(settings);
    turnTo(this, settings.jumpToResult);
  }

  protected override load() {
    if (this.recordId) {
      return testsOtherStudentsManager.loadEntryById(this.recordId, {
        associations: {
          entry: {},
          otherStudent: { associations: { person: {}, professional: person }, optional: true },
          professional: person,
          place: { optional: true },
          testFailureReason: {},
        },
      });
    }
    // A new test takes its price from the settings at this moment; a stored one keeps its own.
    const test = new TestOtherStudents({ price: settingsManager.getUserSetting('testOtherStudentsSum') });
    test.entry = new Entry({ status: Entry.STATUS_RESERVATION });
    return test;
  }

  protected override async fill(test: TestOtherStudents): Promise<void> {
    await super.fill(test);
    this.#price.value = test.price;
    this.#pickupPlace.place = test.place;
    // The test's teacher is handed over beside the student, since the student may have gone to
    // another teacher since.
    await this.#student.assign(test.otherStudent, test.teacherOtherStudentId);
    // A test still to come has no result to enter, so the fields end here.
    if (!test.getEntry().isComplete()) return;
    this.#result = create(TestResult, { test, formText: 'שלח טופס', sendForm: () => this.#sendForm(test) });
    openResult(this, this.#result, test.otherStudent?.getFormattedName(), this.jumpToResult);
  }

  protected override validate() {
    const { student, teacherId } = this.#student;
    // One of the two is enough: a teacher can be entered without naming a student.
    return student || teacherId ? undefined : this.about('teacherOtherStudentId', 'לא נבחר מורה.');
  }

  protected override async prepare(): Promise<boolean> {
    // The entered place is resolved before `read`, which picks it up without waiting.
    await this.#pickupPlace.resolve();
    return true;
  }

  protected override read(test: TestOtherStudents): void {
    super.read(test);
    test.giveTo(this.#student.student);
    // Follows `giveTo`, so the teacher shown in the fields has the last word.
    test.teacherOtherStudentId = this.#student.teacherId;
    // An empty price is stored as 0.
    test.price = this.#price.value ?? 0;
    test.place = this.#pickupPlace.place;
    this.#result?.read(test);
  }

  protected override async save(test: TestOtherStudents): Promise<void> {
    await database.transaction(async (db) => {
      // Comes before the reasons, which carry the id of the test. If they fail, the test is not
      // stored either.
      await testsOtherStudentsManager.saveTestOtherStudents(test, { db });
      const reasons = this.#result?.reasons.getRecords({ testOtherStudentsId: test.id });
      // Reasons are written whatever the result is, so a passed test can have some too.
      if (reasons) await testsManager.saveTestFailureReasons(reasons, { db });
    });
  }

  /** Sends what the form shows; none of it is stored by that. */
  async #sendForm({ id }: TestOtherStudents): Promise<void> {
    const draft = new TestOtherStudents();
    // `read` also writes what belongs to the entry, so the draft needs one of its own.
    draft.entry = new Entry();
    this.read(draft);
    // `read` sets only the teacher's id on the draft, while the address for the copy is in the
    // record.
    draft.professional = await loadTeacherOtherStudent(draft.teacherOtherStudentId);
    const failureReasons = this.#result!.reasons.getRecords({ testOtherStudentsId: id });
    // The order matters: the answers arrive in the callback below as teacher, student and school,
    // matching these three questions.
    const copies = [
      ['האם לשלוח גם למורה? ', draft.professional?.person?.email],
      ['האם לשלוח גם לתלמיד? ', draft.otherStudent?.person?.email],
      ['האם לשלוח גם לבית ספר? ', settingsManager.getUserSetting('schoolEmail')],
    ] as const;
    await mailTestForm(copies, async (sendToTeacher = false, sendToStudent = false, sendToSchool = false) => {
      const teacherId = settingsManager.getUserSetting('professionalForTestOtherStudents') || FIRST_TEACHER;
      const teacher = await teachersManager.loadTeacherByIdAndConfig(teacherId, { associations: { person: {} } });
      // Without the school's own teacher no form is sent, and false is returned.
      if (!teacher) return false;
      const to = { sendToTeacher, sendToStudent, sendToSchool };
      return reportsManager.sendTestOtherStudentsForm({ test: draft, teacher, failureReasons, ...to });
    });
  }
}
