/*
 * Models a test as a layer over a student entry, which leads on to the calendar entry with its
 * time and status. The isInternal field selects one of two tables of labels, icon and tap event,
 * and the text methods read from the chosen table. A test whose student entry has no student file
 * counts as empty, and an external empty one follows its own rules for completing and cancelling.
 * The two detail panels start from the rows of the student entry, then add the examiner, the
 * result and, without a student, the license category.
 */
import { service } from '../core/services';
import { belongsTo, hasMany, hasOne } from '../data/associations';
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import type { RecordStore } from '../platform/RecordStore';
import type { CalendarItem, IconDetailField, TapObject } from './kinds/CalendarItem';
import { DrivingAppointment } from './kinds/DrivingAppointment';
import { Professional } from './Professional';
import type { Student } from './Student';
import { StudentEntry } from './StudentEntry';
import { Tester } from './Tester';
import { TestFailureReason } from './TestFailureReason';
import { CONDITION, FAILED, PASSED, resultOf, UNKNOWN } from './testResults';

/**
 * Has the same keys as INTERNAL, so that callers of #kind can read either table without asking
 * which one they got. The const assertion keeps the values as literal types.
 */
const EXTERNAL = {
  type: 'טסט',
  cardType: 'טסט',
  shortType: 'ט.',
  colorRule: 'test',
  icon: 'Graduation-Cap',
  tapped: 'testTapped',
} as const;

const INTERNAL = {
  type: 'מבחן פנימי',
  cardType: 'מ.פ.',
  shortType: 'מ.פ.',
  colorRule: 'internalTest',
  icon: 'Road',
  tapped: 'internalTestTapped',
} as const;

/**
 * A driving test before the licensing office's examiner, or an internal one that a professional manager gives.
 * A test without a student is a slot that the school holds.
 */
export class Test
  extends record(
    'Test',
    'tests',
    {
      studentEntryId: int(),
      testerId: int(),
      licenseCategory: int(),
      teacherTesterId: int(),
      testerComments: text(),
      isInternal: int(),
      passed: int(UNKNOWN),
      extraStatus: int(),
      extraTeacherId: int(),
      teacherTesterSettlingMethod: int(),
      teacherTesterSum: int(),
      isVehicleOccupied: int(1),
    },
    DrivingAppointment,
  )
  implements CalendarItem
{
  /**
   * The four results repeat the constants of testResults, so code that holds Test needs no second
   * import.
   */
  static readonly FAILED = FAILED;
  static readonly PASSED = PASSED;
  static readonly UNKNOWN = UNKNOWN;
  static readonly CONDITION = CONDITION;
  static readonly EXTRA_STATUS_NONE = 0;
  static readonly EXTRA_STATUS_TRANSFERRED_TO = 1;
  static readonly EXTRA_STATUS_TRANSFERRED_FROM = 2;
  static readonly EXTRA_STATUS_DMV = 3;

  static readonly associations = {
    tester: belongsTo(() => Tester, 'testerId'),
    professional: belongsTo(() => Professional, 'teacherTesterId'),
    studentEntry: hasOne(() => StudentEntry, 'studentEntryId'),
    testFailureReason: hasMany(() => TestFailureReason, 'testId', { property: 'failureReasons' }),
  };
  declare tester?: Tester;
  declare professional?: Professional;
  declare failureReasons: RecordStore<TestFailureReason>;

  static getManager() {
    return service('TestsManager');
  }

  getManager() {
    return Test.getManager();
  }

  /**
   * Any isInternal other than 0 selects the internal table. It is worked out on each read, so a
   * changed isInternal shows at once.
   */
  get #kind() {
    return this.isInternal ? INTERNAL : EXTERNAL;
  }

  /**
   * Judged by the file id on the student entry and not by whether a student is attached, so a
   * missing id and 0 both count as empty.
   */
  isEmptyTest(): boolean {
    return !this.getStudentEntry().studentFileId;
  }

  /**
   * Internal tests are left out on purpose of the condition: even without a student they keep the
   * inherited rules below.
   */
  #isExternalEmptyTest(): boolean {
    return !this.isInternal && this.isEmptyTest();
  }

  getActualStudent(): Student | undefined {
    return this.getStudent();
  }

  getDuration(): number | undefined {
    return this.getEntry().getDuration();
  }

  setReservation(): void {
    this.getEntry().setReservation();
  }

  /**
   * The slot check comes first, so the inherited rule is not even asked for an external test
   * without a student.
   */
  override canEntryBeComplete(): boolean {
    return !this.#isExternalEmptyTest() && super.canEntryBeComplete();
  }

  override canEntryBeCompleteAndMoney(): boolean {
    return !this.#isExternalEmptyTest() && super.canEntryBeCompleteAndMoney();
  }

  /**
   * An external slot can be cancelled only while its entry is a reservation; other tests follow
   * the inherited rule. Callers must await the answer in both cases, since a promise is truthy by
   * itself.
   */
  override async canEntryBeCancelled(): Promise<boolean> {
    return this.#isExternalEmptyTest() ? this.getEntry().isReservation() : super.canEntryBeCancelled();
  }

  /**
   * An external slot has no student to charge, so the answer is false before the inherited rule is
   * reached.
   */
  override canEntryBeCancelledAndCharged(): boolean {
    return !this.#isExternalEmptyTest() && super.canEntryBeCancelledAndCharged();
  }

  getEntryTypeForColorRule() {
    return this.#kind.colorRule;
  }

  getEntryTypeString(): string {
    return this.#kind.type;
  }

  getEntryTypeStringForStudentCard(): string {
    return this.#kind.cardType;
  }

  getShortEntryTypeString(): string {
    return this.#kind.shortType;
  }

  getIconForCalendar(): string {
    return this.#kind.icon;
  }

  getPassedAsString(): string {
    return resultOf(this.passed).text;
  }

  /**
   * Without a student the text stops at the kind, as in 'טסט ללא תלמיד', and the student entry's
   * own text is not used.
   */
  toStringForDaily(): string {
    const student = this.getStudent();
    if (!student) return `${this.getEntryTypeString()} ללא תלמיד`;
    return `${student.getFormattedName()}, ${this.getEntryTypeString()} על ${this.getStudentEntry().toStringForDaily()}`;
  }

  /**
   * The price keeps its sign here, unlike in toStringForSponsorInvoice.
   */
  toStringForCard(): string {
    return `${this.getEntry().dateStringForCard()} ${this.getEntryTypeString()}, ${this.getPrice()}₪`;
  }

  toStringForSponsorInvoice(): string {
    const plate = this.getStudentEntry().vehicle?.getFormattedLicensePlate() ?? '';
    // The sign is dropped for the sponsor: a price of -300 is printed as 300₪.
    const price = Math.abs(this.getPrice());
    return `${this.getEntry().dateStringForCard()}, ${price}₪, ${this.getEntryTypeString()} על ${plate}`;
  }

  override getStudentTextForCalendar(): string {
    // The operator is || and not ??, so that an empty inherited text is replaced too.
    return super.getStudentTextForCalendar() || 'ללא תלמיד';
  }

  getShortTextForCalendar(): string {
    return this.getStudent()?.getLastName() ?? '(ללא)';
  }

  getTesterTextForCalendar(): string {
    return this.tester?.getFormattedName() ?? '';
  }

  /**
   * Tells two gaps apart: an id of 0 gives 'ללא', while an id whose professional is not attached
   * gives an empty text.
   */
  getTeacherTesterTextForCalendar(): string {
    return this.teacherTesterId ? (this.professional?.getFormattedName() ?? '') : 'ללא';
  }

  getLicenseCategoryAsString(): string {
    return service('LicensesManager').getLicenseCategoryStringById(this.licenseCategory) ?? '';
  }

  /** The student's tests of this kind so far. */
  async loadNumberOfEntriesForCalendar(): Promise<string | undefined> {
    const studentId = this.getStudentId();
    // Without a student there is nothing to count, so the result is undefined and not '(0)'. With
    // four tests it would be '(4)'.
    if (!studentId) return undefined;
    // The field is a number, while the count is asked for with a boolean.
    const isInternal = this.isInternal === 1;
    return `(${await service('StudentsManager').loadNumberOfTestsForStudent(studentId, false, isInternal)})`;
  }

  getFieldsForNewIconDetailPanel(): IconDetailField[] {
    // Decides two things: whether the count reacts to a tap, and whether the rows for a missing
    // student are added at the end.
    const hasStudent = this.getStudent() !== undefined;
    const details = this.getStudentEntry().getFieldsForNewIconDetailPanel({
      icon: this.getIconForCalendar(),
      showVehicle: true,
      countOnTap: hasStudent,
    });
    // An internal test gets the examiner row even when none is set, and then shows 'ללא'. An
    // external one gets it only with a testerId above 0.
    if (this.isInternal) {
      details.push({ icon: 'Customs-Officer', name: 'teacherTester', modelField: 'teacherTesterTextForCalendar' });
    } else if (this.testerId > 0) {
      details.push({ icon: 'Customs-Officer', modelField: 'testerTextForCalendar' });
    }
    if (this.getEntry().isComplete()) {
      // Inserts the result as the third row and removes nothing. Since the index counts from the
      // front, rows pushed at the end do not shift it; with fewer than two rows it would land
      // last.
      details.splice(2, 0, { icon: resultOf(this.passed).icon, name: 'result', modelField: 'passedAsString' });
    }
    // Without a student, the category and a row with the 'ללא תלמיד' text are added, so the slot
    // still says what it is for.
    if (!hasStudent) {
      details.push(
        { icon: 'Identity-Theft', name: 'licenseCategory', modelField: 'licenseCategoryAsString' },
        { icon: 'Driver', name: 'noStudent', modelField: 'studentTextForCalendar' },
      );
    }
    return details;
  }

  getFieldsForIconDetailPanel(detailLevel: string): IconDetailField[] {
    const details = this.getStudentEntry().getFieldsForIconDetailPanel(detailLevel, {
      icon: this.getIconForCalendar(),
      showVehicle: true,
      tapMember: 'getObjectToFireForTestTap',
    });
    // For an external test this panel asks for the attached tester, whereas the new panel looks
    // only at testerId.
    if (this.isInternal || this.tester) {
      const modelField = this.isInternal ? 'teacherTesterTextForCalendar' : 'testerTextForCalendar';
      details.push({ icon: 'Customs-Officer', label: 'בוחן:', modelField });
    }
    if (this.getEntry().isComplete()) {
      // The result goes in third place as in the new panel, but here the row also names the method
      // that handles its tap.
      details.splice(2, 0, {
        icon: resultOf(this.passed).icon,
        label: 'תוצאה:',
        modelField: 'passedAsString',
        modelFuncName: 'getObjectToFireForResultTap',
      });
    }
    // The modelFuncName strings must match the methods below; a rename that misses them would not
    // be caught in these plain strings.
    if (!this.getStudent()) {
      details.push(
        {
          icon: 'Identity-Theft',
          label: 'קטגורית רישיון:',
          modelField: 'licenseCategoryAsString',
          modelFuncName: 'getObjectToFireForCategoryTap',
        },
        {
          icon: 'Driver',
          label: 'תלמיד',
          modelField: 'studentTextForCalendar',
          modelFuncName: 'getObjectToFireForStudentTap',
        },
      );
    }
    return details;
  }

  getObjectToFireForTestTap(): TapObject {
    return { event: this.#kind.tapped, recordId: this.id };
  }

  /**
   * Fires the same event as a tap on the test itself; only jumpToResult tells the listener that
   * the result row was tapped.
   */
  getObjectToFireForResultTap(): TapObject {
    return { event: this.#kind.tapped, recordId: this.id, jumpToResult: true };
  }

  getObjectToFireForCategoryTap(): TapObject {
    return { event: 'categoryTapped', entry: this };
  }

  /**
   * Without a student the event carries the test itself as entry, so the listener knows which slot
   * was tapped; otherwise the inherited tap applies.
   */
  override getObjectToFireForStudentTap(): TapObject | undefined {
    return this.getStudent() ? super.getObjectToFireForStudentTap() : { event: 'noStudentTapped', entry: this };
  }
}
