/*
 * Edits a driving test or an internal one, and its result as soon as the entry is complete. `fill`
 * records in `#before` how the test was loaded and opens the result part that suits its kind.
 * `prepare` settles the examiner, `read` moves the fields into the test and `save` writes
 * everything in one transaction. `completion` and `conclude` then compare the test with `#before`
 * to announce a new student and to send a message.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { database } from '../../database/Database';
import { licensesManager } from '../../managers/LicensesManager';
import { reportsManager } from '../../managers/ReportsManager';
import { settingsManager } from '../../managers/SettingsManager';
import { reserve } from '../../managers/StudentEntriesManager';
import { testsManager } from '../../managers/TestsManager';
import { Test } from '../../model/Test';
import { create, SelectField, Tab } from '../../platform/ui';
import { insists } from '../../ui/insists';
import { StudentEntryEditor, type Tariff, withStudent } from '../StudentEntryEditor';
import { TeacherAndVehicle } from '../TeacherAndVehicle';
import { ExaminerFields } from './ExaminerFields';
import { ManagerFields } from './ManagerFields';
import { mailTestForm } from './mailTestForm';
import { openResult, turnTo } from './openResult';
import { TestResult } from './TestResult';
import { type Before, tellStudent } from './testMessages';

/**
 * Shared by examiner and professional manager. It is optional because a test need not have either.
 */
const person = { associations: { person: {} }, optional: true };

/** A driving test or an internal one. Its result can be entered once it has taken place. */
export class TestEditor extends StudentEntryEditor<Test> {
  static override readonly tag: string = 'test-editor';

  /** Whether it opens with the result. */
  jumpToResult = false;

  protected override readonly needsStudent = false;
  protected override readonly tariff: Tariff = {
    // The record is looked up at each call, since none is loaded yet when this field is
    // initialised.
    price: (studentFileId, start) =>
      testsManager.getNextPriceForEntry(studentFileId, start, this.record?.isInternal === 1),
  };
  readonly #category = create(SelectField<number>, { name: 'licenseCategory', label: 'קטגורית רישיון' });
  /**
   * Has to come after `#category`, which it takes in as a child: fields are initialised in the
   * order they are written.
   */
  protected override readonly course = create(TeacherAndVehicle, { children: this.#category });

  /**
   * One set of examiner fields serves the editor for its whole life, while the manager's fields
   * are created anew with each internal result.
   */
  readonly #examiner = create(ExaminerFields);
  #result: TestResult | undefined;
  /**
   * Takes the opened result part away again; undefined while none is open.
   */
  #closeResult: (() => void) | undefined;
  /**
   * The test as last loaded, before any field was read back into it. It is renewed at each `fill`,
   * so a reload also moves the point of comparison.
   */
  #before!: Before;

  protected override build(): void {
    this.title = 'ערוך טסט';
    super.build();
  }

  override askedAgain(settings: { moveTo?: Date; jumpToResult?: boolean }): void {
    super.askedAgain(settings);
    // `jumpToResult` is read while filling, which is over for an open editor, so the result is
    // turned to directly.
    turnTo(this, settings.jumpToResult);
  }

  protected override load() {
    return testsManager.loadEntryById(this.recordId, {
      associations: { studentEntry: withStudent, tester: person, professional: person, testFailureReason: {} },
    });
  }

  protected override async fill(test: Test): Promise<void> {
    // What has become of the test meanwhile may have another result, or none. Who was at the result stays there.
    this.jumpToResult ||= this.get(Tab, 'test').isActive;
    // The old result goes before the new test is filled in. Were it kept, `read` would put it on a
    // test that has changed hands or is no longer complete.
    this.#closeResult?.();
    this.#closeResult = undefined;
    this.#result = undefined;
    await super.fill(test);
    const { studentFileId } = test.getStudentEntry();
    this.#before = { start: test.getStartDate(), studentId: test.getStudentId(), studentFileId, passed: test.passed };
    if (test.isInternal) this.title = 'ערוך מבחן פנימי';
    this.#offerCategories(test);
    if (test.getEntry().isComplete()) await this.#openResult(test);
  }

  #offerCategories({ isInternal, licenseCategory: value, studentEntry }: Test): void {
    this.#category.hidden = isInternal === 1;
    // With a student's file attached the category can be seen but not changed.
    this.#category.disabled = studentEntry!.studentFileId > 0;
    this.#category.options = licensesManager.getLicenseCategoriesForPicker();
    if (value) this.#category.choose({ text: licensesManager.getLicenseCategoryStringById(value) ?? '', value });
  }

  async #openResult(test: Test): Promise<void> {
    const common = { test, followsResult: true };
    if (test.isInternal) {
      const manager = create(ManagerFields);
      this.#result = create(TestResult, { ...common, children: manager });
      // The fields are filled before the result is opened below, so it does not appear with empty
      // ones.
      await manager.assign(test);
    } else {
      this.#examiner.tester = test.tester;
      this.#result = create(TestResult, {
        ...common,
        question: 'עבר טסט?',
        formText: 'שלח טופס טסט',
        sendForm: () => this.#sendForm(test),
        children: this.#examiner,
      });
    }
    this.#closeResult = openResult(this, this.#result, test.getStudent()?.getFormattedName(), this.jumpToResult);
  }

  protected override async validate() {
    // The base check runs in any case, but a student's age is reported ahead of whatever it finds.
    const refusal = await super.validate();
    return this.#findTooYoung() ?? refusal;
  }

  /**
   * Returns the reason for refusal, or undefined when there is none or when student or licence is
   * missing. With `checkTestDates` at 0 a driving test passes unchecked, while an internal one is
   * still examined.
   */
  #findTooYoung(): string | undefined {
    const student = this.student.value;
    const license = this.file.value?.vehicle?.license;
    if (!student || !license) return undefined;
    const { start } = this.times;
    if (this.record!.isInternal) return testsManager.testAgeStudentForInternalTest(license, student, start);
    const isChecked = settingsManager.getUserSetting('checkTestDates');
    return isChecked ? testsManager.testAgeStudentForTest(license, student, start) : undefined;
  }

  protected override async prepare(test: Test): Promise<boolean> {
    const result = this.#result;
    const isUnexplained = result?.passed === Test.FAILED && result.reasons.isEmpty;
    if (isUnexplained && !(await insists('לא הוזנה סיבת כישלון', ['חזור', 'המשך'], '!שים לב'))) return false;
    // `read` is synchronous and takes the examiner as it stands, so the entered names have to be
    // resolved to one beforehand.
    if (result && !test.isInternal) await this.#examiner.resolve();
    return super.prepare(test);
  }

  protected override read(test: Test): void {
    super.read(test);
    // An empty field leaves the stored category in place.
    if (!test.isInternal) test.licenseCategory = this.#category.value ?? test.licenseCategory;
    // Without an opened result, the stored result and examiner stay untouched.
    if (!this.#result) return;
    this.#result.read(test);
    if (!test.isInternal) test.tester = this.#examiner.tester;
  }

  /** The result, why the test was failed, and what a pass means for the file: all of it or nothing. */
  protected override async save(test: Test): Promise<void> {
    await database.transaction(async (db) => {
      // The test is written first. If a later step is rejected, the transaction undoes this one
      // too.
      await testsManager.saveTest(test, { db });
      if (!this.#result) return;
      const { passed, isInternal, studentEntryId } = test;
      if (passed === Test.FAILED) {
        // The records carry the id of the test they belong to.
        await testsManager.saveTestFailureReasons(this.#result.reasons.getRecords({ testId: test.id }), { db });
      } else if (
        passed === Test.PASSED &&
        !isInternal &&
        (await db.areStudentTasksDoneForStudentEntry(studentEntryId))
      ) {
        // Reached only by a driving test passed outright with all tasks done. A pass on condition
        // matches neither branch.
        await db.clearChapterSignatures(test.getStudentEntry().studentFileId);
      }
    });
  }

  protected override completion(test: Test) {
    const { studentFileId } = test.getStudentEntry();
    // A file that went from 0 to 7 is announced; a test that merely changed its time keeps its
    // file and is not.
    if (studentFileId === this.#before.studentFileId) return undefined;
    return new controllerEvents.TestAllocatedPerStudent({ testId: test.id });
  }

  protected override async conclude(test: Test, isNew: boolean): Promise<void> {
    super.conclude(test, isNew);
    await tellStudent(test, this.#before);
  }

  /** Sends what the form shows; none of it is stored by that. */
  async #sendForm({ id, isInternal }: Test): Promise<void> {
    // A separate object takes the values of the fields, so the loaded test stays as it is while
    // the form is sent.
    const draft = new Test({ isInternal });
    draft.studentEntry = reserve(this.times.start, 0);
    this.read(draft);
    // Must follow `read`, which has just put the entered result on the draft.
    draft.setData({ passed: Test.UNKNOWN });
    // `read` set the examiner last resolved. The names now in the fields may not have been
    // resolved yet, so a draft of them replaces it.
    draft.tester = this.#examiner.draft();
    draft.getStudentEntry().vehicle = this.course.vehicle;
    // The draft was never stored, so the reasons refer to the id of the real test.
    const failureReasons = this.#result!.reasons.getRecords({ testId: id });
    const email = draft.getStudent()?.person?.email;
    await mailTestForm([['האם לשלוח גם לתלמיד? ', email]], (sendToStudent = false) =>
      reportsManager.sendTestForm({ test: draft, failureReasons, sendToStudent }),
    );
  }
}
