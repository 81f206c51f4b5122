/*
 * Models a calendar slot for testing another school's student, from who takes part to how the slot
 * is drawn and what a tap on it reports. The calendar asks for a list of detail descriptors, and
 * these name members of this class by string. A modelField such as `passedAsString` stands for
 * `getPassedAsString`, and a modelFuncName gives the full method name, so renaming a method means
 * changing its string too. Times, status and comment come from the slot's entry, the rest from the
 * linked records.
 */
import { service } from '../core/services';
import { belongsTo, hasMany, hasOne } from '../data/associations';
import { float, int, text } from '../data/fields';
import { record } from '../data/Model';
import type { RecordStore } from '../platform/RecordStore';
import { Entry } from './Entry';
import type { CalendarItem, DetailValue, IconDetailField, TapObject } from './kinds/CalendarItem';
import { Slot } from './kinds/Slot';
import { OtherStudent } from './OtherStudent';
import { Place } from './Place';
import { Professional } from './Professional';
import { signatureFields, signatureImage } from './signature';
import { TestFailureReason } from './TestFailureReason';
import { CONDITION, FAILED, PASSED, resultOf, UNKNOWN } from './testResults';

const ICON = 'Road-2';

/** An internal test that the school gives to a student of another school. */
export class TestOtherStudents
  extends record(
    'TestOtherStudents',
    'testsOtherStudents',
    {
      entryId: int(),
      passed: int(UNKNOWN),
      teacherOtherStudentId: int(),
      otherStudentId: int(),
      testerComments: text(),
      price: float(),
      pickupPlaceId: int(),
      isPaid: int(),
      ...signatureFields,
    },
    Slot,
  )
  implements CalendarItem
{
  static readonly FAILED = FAILED;
  static readonly PASSED = PASSED;
  static readonly UNKNOWN = UNKNOWN;
  static readonly CONDITION = CONDITION;

  /**
   * The keys point both ways: this row holds the ids of the professional, student, entry and
   * place, while failure reasons hold this row's id and are reached as `failureReasons`.
   */
  static readonly associations = {
    professional: belongsTo(() => Professional, 'teacherOtherStudentId'),
    otherStudent: belongsTo(() => OtherStudent, 'otherStudentId'),
    entry: hasOne(() => Entry, 'entryId'),
    place: hasOne(() => Place, 'pickupPlaceId', { shared: true }),
    testFailureReason: hasMany(() => TestFailureReason, 'testOtherStudentsId', { property: 'failureReasons' }),
  };
  /**
   * `declare` only informs the type checker and emits no field, so nothing here overwrites the
   * properties that the record provides for its associations.
   */
  declare professional?: Professional;
  declare otherStudent?: OtherStudent;
  declare place?: Place;
  declare failureReasons: RecordStore<TestFailureReason>;

  static getManager() {
    return service('TestsOtherStudentsManager');
  }

  getManager() {
    return TestOtherStudents.getManager();
  }

  /** Gives it to a student, or to none yet. What another one has signed stays behind. */
  giveTo(student: OtherStudent | undefined): void {
    // The ids must be compared before the assignment below, which also changes `otherStudentId`.
    // Giving the slot to the same student again keeps the signature; going from student 2 to 5, or
    // to none (0), clears it.
    if (this.otherStudentId !== (student?.id ?? 0)) this.coronaSignature = '';
    this.otherStudent = student;
  }

  getEntryTypeForColorRule() {
    return 'testOtherStudents' as const;
  }

  getEntryTypeString(): string {
    return 'מ.פ לתלמיד אחר';
  }

  getIconForCalendar(): string {
    return ICON;
  }

  /**
   * A slot without an examinee cannot be completed, whatever its time and status; with one, the
   * inherited rules decide.
   */
  override canEntryBeComplete(): boolean {
    return this.otherStudentId !== 0 && super.canEntryBeComplete();
  }

  getPassedAsString(): string {
    return resultOf(this.passed).text;
  }

  /**
   * Empty both when no student is linked and when the manager knows no name for the licence id.
   */
  getLicenseCategoryAsString(): string {
    if (!this.otherStudent) return '';
    return service('LicensesManager').getLicenseNameStringById(this.otherStudent.licenseId) ?? '';
  }

  getTestOtherStudentsTextForCalendar(): string {
    return this.getEntry().comment;
  }

  /** The examinee, with a sign when the test is paid and the health declaration's signature. */
  getOtherStudentTextForCalendar(): DetailValue {
    // Tests the id, not the record: with an id but no loaded student the name is empty rather than
    // the "no student" text.
    if (!this.otherStudentId) return 'ללא תלמיד';
    const name = `${this.otherStudent?.getFormattedName() ?? ''}${this.isPaid ? '$' : ''}`;
    const signature = this.getCoronaSignatureForCalendar();
    if (!signature) return name;
    const line = document.createElement('span');
    // Strings passed to `append` become text nodes, so markup characters in a name are shown
    // literally.
    line.append(name, signature);
    return line;
  }

  getTeacherOtherStudentTextForCalendar(): string {
    return this.professional?.getFormattedName() ?? '';
  }

  getPickupPlaceTextForCalendar(): string {
    return this.place?.name ?? '(...)';
  }

  getPhoneNumbersForDailyCalendar(): string[] {
    return this.otherStudent?.person?.getPhoneNumbersAsArray() ?? [];
  }

  getCoronaSignatureForCalendar(): HTMLImageElement | undefined {
    return signatureImage(this);
  }

  getFieldsForNewIconDetailPanel(): IconDetailField[] {
    const details: IconDetailField[] = [
      this.getStatusDetail(),
      { icon: 'Phone', name: 'phone' },
      this.getDurationDetail(),
    ];
    // The result is listed only for a completed entry, and tapping it asks to jump straight to the
    // result.
    if (this.getEntry().isComplete()) {
      details.push({
        icon: resultOf(this.passed).icon,
        name: 'result',
        modelField: 'passedAsString',
        modelFuncName: 'getObjectToFireForResultTap',
      });
    }
    details.push({ icon: ICON });
    const hasStudent = this.otherStudentId > 0;
    if (hasStudent) {
      details.push({ icon: 'Identity-Theft', label: 'קטגורית רישיון:', modelField: 'licenseCategoryAsString' });
    }
    // The teacher can be set before a student is, so either one is enough for this line, whereas
    // licence, price and place need a student.
    if (hasStudent || this.teacherOtherStudentId > 0) {
      details.push({
        icon: 'Classroom',
        name: 'teacherOtherStudent',
        modelField: 'teacherOtherStudentTextForCalendar',
      });
    }
    details.push({ icon: 'Driver', name: 'otherStudent', modelField: 'otherStudentTextForCalendar' });
    if (hasStudent) {
      details.push(
        { icon: 'Shekel', name: 'price', modelField: 'price' },
        {
          icon: 'Location',
          name: 'pickupPlace',
          modelField: 'pickupPlaceTextForCalendar',
          style: this.pickupPlaceId > 0 ? 'font-weight: bold;' : '',
        },
      );
    }
    return details;
  }

  getFieldsForIconDetailPanel(): IconDetailField[] {
    return [
      {
        icon: ICON,
        label: 'זמן',
        modelField: 'timeTextForCalendar',
        modelFuncName: 'getObjectToFireForTestOtherStudentsTap',
      },
    ];
  }

  getObjectToFireForTestOtherStudentsTap(): TapObject {
    return { event: 'testOtherStudentsTapped', recordId: this.id };
  }

  getObjectToFireForResultTap(): TapObject {
    return { event: 'testOtherStudentsTapped', recordId: this.id, jumpToResult: true };
  }
}
