/*
 * Holds what the items of a student share: file, vehicle, teacher, pickup place, price, signature
 * and invoice link, on top of an entry with the time and status. It answers questions of money,
 * such as the price and the effect on the balance, and builds the rows of two detail panels, for
 * which items pass in their icon and options. Rows mostly name a member or a tap function instead
 * of holding a value, so renaming a member means changing the rows too. The student is reached
 * through `studentFile`; without a loaded file the rows about the student drop out.
 */
import { developerFlags } from '../core/developerFlags';
import { service } from '../core/services';
import { belongsTo, hasOne } from '../data/associations';
import { float, int } from '../data/fields';
import { type Model, record } from '../data/Model';
import { fromSeconds } from '../platform/DateUtils';
import { activeTeacherName, teacherDetails } from './activeTeachers';
import { Entry } from './Entry';
import type { IconDetailField, TapMember, TapObject } from './kinds/CalendarItem';
import { EntryOwner } from './kinds/EntryItem';
import { StudentAppointment } from './kinds/StudentAppointment';
import { Place } from './Place';
import type { Student } from './Student';
import { StudentFile } from './StudentFile';
import { StudentInvoice } from './StudentInvoice';
import { userSetting } from './settings';
import { isSigned, signatureFields } from './signature';
import { Teacher } from './Teacher';
import { Vehicle } from './Vehicle';

const BOLD = 'font-weight: bold;';
/**
 * Marks a price that was never set, so that it can be told from a price of 0; `getPrice` gives 0
 * for both.
 */
const NOT_SET = -1;

/** What a lesson, a test, a theory lesson and a charge have in common. */
export class StudentEntry extends record(
  'StudentEntry',
  'studentEntries',
  {
    entryId: int(),
    studentFileId: int(),
    vehicleId: int(),
    price: float(NOT_SET),
    pickupPlaceId: int(),
    teacherId: int(),
    studentInvoiceId: int(),
    ...signatureFields,
  },
  EntryOwner,
) {
  static readonly associations = {
    studentFile: belongsTo(() => StudentFile, 'studentFileId'),
    vehicle: hasOne(() => Vehicle, 'vehicleId', { shared: true }),
    place: hasOne(() => Place, 'pickupPlaceId', { shared: true }),
    entry: hasOne(() => Entry, 'entryId'),
    teacher: hasOne(() => Teacher, 'teacherId', { shared: true }),
    studentInvoice: hasOne(() => StudentInvoice, 'studentInvoiceId', { shared: true }),
  };
  declare studentFile?: StudentFile;
  declare vehicle?: Vehicle;
  declare place?: Place;
  declare teacher?: Teacher;
  declare studentInvoice?: StudentInvoice;

  /** Whether the item may carry an invoice-receipt: a lesson, a test or a theory lesson. */
  static isStudentEntry(item: Model): item is StudentAppointment {
    return item instanceof StudentAppointment;
  }

  getStudentEntry(): this {
    return this;
  }

  /** Gives it to the student of a file. What another one has signed or paid with stays behind. */
  giveTo(file: StudentFile): void {
    // Has to run before `studentFile` is replaced, because `getStudentId` reads the old file. A
    // move between two files of one student keeps signature and invoice; with no file loaded yet
    // the ids differ and both are cleared.
    if (this.getStudentId() !== file.studentId) {
      this.setData({ coronaSignature: '', studentInvoiceId: 0 });
      this.markChanged();
    }
    this.studentFile = file;
  }

  getActualStudent(): Student | undefined {
    return this.studentFile?.student;
  }

  getStudentId(): number | undefined {
    return this.studentFile?.studentId;
  }

  getVehicleId(): number {
    return this.vehicleId;
  }

  getTeacherId(): number {
    return this.teacherId;
  }

  getPhoneNumbersForDailyCalendar(): string[] | undefined {
    return this.getActualStudent()?.person?.getPhoneNumbersAsArray();
  }

  isStudentBirthday(): boolean {
    const birthDate = this.getActualStudent()?.birthDate;
    if (!birthDate) return false;
    const born = fromSeconds(birthDate);
    const start = this.getStartDate();
    // Day and month are compared with those of the entry's start, not of today, and the year is
    // ignored; a birth date of 29 February matches in leap years only.
    return born.getDate() === start.getDate() && born.getMonth() === start.getMonth();
  }

  getImpactOnBalance(): -1 | 0 {
    // Works as a sign and not as an amount: a complete or a charged cancelled entry weighs on the
    // balance, any other counts 0.
    return this.getEntry().isCompleteOrCancelledCharged() ? -1 : 0;
  }

  async loadStudentBalance(): Promise<number | undefined> {
    const studentId = this.getStudentId();
    return studentId ? service('StudentsManager').loadBalance(studentId) : undefined;
  }

  /** Only whether an invoice includes this: the items themselves turn that into their answer. */
  canEntryBeCancelled(): Promise<boolean> {
    return service('StudentsManager').doesStudentEntryBelongToInvoice(this.id);
  }

  async canEntryBeDeleted(): Promise<boolean> {
    // `await` has to come before the negation, since a promise itself is truthy and would turn the
    // answer into false each time.
    return !(await service('StudentsManager').doesStudentEntryBelongToInvoice(this.id));
  }

  /** What an item costs; nothing where that was never set. A charge knows its own price, which may be any amount. */
  getPrice(): number {
    // Only -1 stands for "not set"; another negative price, such as -50, passes through. `|| 0`
    // catches a missing or NaN price.
    return this.price === NOT_SET ? 0 : this.price || 0;
  }

  /**
   * An item that knows its own price can pass it in; the default is worked out anew on each call
   * that gives none.
   */
  toStringForDaily(hideVehicle = false, price = this.getPrice()): string {
    const { comment } = this.getEntry();
    // Each part after the vehicle brings its own comma, hence the empty join. A price of 120 and
    // the comment "late" give the vehicle text followed by ", 120₪, late"; parts that do not apply
    // are false or empty and are filtered out.
    return [
      !hideVehicle && this.vehicle?.getFormattedLicensePlateAndDescription(),
      this.#isSponsored() && ', (גוף מימון)',
      !userSetting('dailyHidePrices') && `, ${Math.abs(price)}₪`,
      this.pickupPlaceId > 1 && this.place && `, ${this.place.name}`,
      comment && `, ${comment}`,
    ]
      .filter(Boolean)
      .join('');
  }

  getPickupPlaceTextForCalendar(): string {
    // A missing place still gets a mark, since the new panel can have a pickup row without one.
    return this.place?.name ?? '(...)';
  }

  getGlassesTextForCalendar(): string {
    return this.#doesWearGlasses() ? 'כן' : 'לא';
  }

  getTeacherTextForCalendar(): string {
    return activeTeacherName(this.teacherId);
  }

  getVehicleTextForCalendar(): string {
    return this.vehicle?.toStringDescriptionOrLicensePlate() ?? '';
  }

  getObjectToFireForStudentTap(): TapObject | undefined {
    const studentId = this.getStudentId();
    // Without a student there is nothing to open, so no tap object is given; the two taps below
    // follow the same rule.
    return studentId ? { event: 'studentTapped', studentId } : undefined;
  }

  getObjectToFireForStudentBalanceTap(): TapObject | undefined {
    const studentId = this.getStudentId();
    return studentId ? { event: 'studentBalanceTapped', studentId } : undefined;
  }

  getObjectToFireForPriceTap(): TapObject | undefined {
    const studentId = this.getStudentId();
    return studentId ? { event: 'priceTapped', studentId, entryDateAndTime: this.getEntry().start } : undefined;
  }

  getFieldsForIconDetailPanel(
    detailLevel: string,
    options: { icon: string; showVehicle: boolean; tapMember: TapMember },
  ): IconDetailField[] {
    const isHigh = detailLevel === 'high';
    const details: IconDetailField[] = [
      {
        icon: options.icon,
        label: 'זמן',
        modelField: isHigh ? 'timeTextForCalendar' : 'studentShortTextForCalendar',
        modelFuncName: options.tapMember,
      },
    ];
    // Any level but 'high' ends here with one row, which shows the short student text instead of
    // the time.
    if (!isHigh) return details;

    const student = this.getActualStudent();
    // A reservation shows in bold on both the student and the pickup place, so the style is worked
    // out once for the two rows.
    const reservedStyle = this.getEntry().isReservation() ? BOLD : '';
    if (student) {
      if (options.showVehicle) details.push(...this.#vehicleDetails({ label: 'רכב' }));
      details.push({
        icon: 'Driver',
        label: 'תלמיד',
        modelField: 'studentTextForCalendar',
        modelFuncName: 'getObjectToFireForStudentTap',
        style: reservedStyle,
      });
      details.push(...this.#vaccineDetails());
      if (!userSetting('dailyHidePrices')) {
        details.push({
          icon: 'Shekel',
          label: 'מחיר',
          modelField: 'price',
          modelFuncName: 'getObjectToFireForPriceTap',
        });
      }
      if (this.#doesWearGlasses()) details.push({ icon: 'Glasses', label: 'משקפיים', value: 'כן' });
      if (this.pickupPlaceId > 0) {
        details.push({
          icon: 'Location',
          label: 'מקום איסוף',
          modelField: 'pickupPlaceTextForCalendar',
          style: reservedStyle,
        });
      }
    }
    // Stands outside the student block, so a comment shows even when no student is loaded.
    details.push(...this.#commentDetails({ label: 'הערה' }));
    if (student) details.push(...this.#invoiceDetails({ modelFuncName: 'getObjectToFireForMoneyTap' }, {}));
    return details;
  }

  getFieldsForNewIconDetailPanel(options: {
    icon: string;
    showVehicle: boolean;
    countOnTap?: boolean;
    timeInsteadOfLength?: boolean;
    noLength?: boolean;
    noPickupPlace?: boolean;
  }): IconDetailField[] {
    const details: IconDetailField[] = [];
    if (developerFlags.displayEntryIdsInCalendar) details.push({ icon: 'About', modelField: 'id' });
    details.push(
      { icon: this.getEntry().getStatusIconCls(), name: 'status' },
      { icon: 'WhatsApp-2', name: 'whatsApp' },
    );
    if (!options.noLength) {
      const modelField = options.timeInsteadOfLength ? 'timeTextForCalendar' : 'durationTextForCalendar';
      details.push({ icon: 'Clock', name: 'duration', modelField });
    }
    // With `countOnTap` the row names `loadNumberOfEntriesForCalendar`, a method that is not
    // defined in this class but on the item, as `Lesson` does; set the option just for items that
    // have it.
    details.push({
      icon: options.icon,
      name: 'entryTypeIcon',
      tapFunc: options.countOnTap ? 'loadNumberOfEntriesForCalendar' : undefined,
      hideOnRetap: true,
    });

    const student = this.getActualStudent();
    // Without a student the panel ends with the general rows and the comment; price, balance and
    // invoice rows are left out as well.
    if (!student) return [...details, ...this.#commentDetails({ label: 'הערה' })];

    if (options.showVehicle) details.push(...this.#vehicleDetails({ name: 'vehicle' }));
    details.push(...teacherDetails());
    // The first match picks the icon: a birthday hides the mark for a `dmvDate`, and a student
    // with neither gets the group icon.
    details.push({
      icon: this.isStudentBirthday() ? 'Moderator' : this.studentFile?.dmvDate ? 'Driver' : 'User-Group',
      name: 'student',
      modelField: 'studentTextForCalendar',
      style: this.#studentStyle(),
    });
    details.push(...this.#vaccineDetails());
    if (isSigned(this)) {
      details.push({ icon: 'None', name: 'coronaSignature', modelField: 'coronaSignatureForCalendar' });
    }
    if (!userSetting('dailyHidePrices')) details.push({ icon: 'Shekel', name: 'price', modelField: 'price' });
    if (this.#doesWearGlasses()) details.push({ icon: 'Glasses', modelField: 'glassesTextForCalendar' });
    // The row stays when no place is chosen; bold type tells a chosen place from the placeholder
    // text.
    if (!options.noPickupPlace) {
      details.push({
        icon: 'Location',
        modelField: 'pickupPlaceTextForCalendar',
        name: 'pickupPlace',
        style: this.pickupPlaceId > 0 ? BOLD : '',
      });
    }
    details.push(...this.#commentDetails({}));
    if (!userSetting('dailyHideBalances')) {
      details.push({ icon: 'scales', name: 'balance', tapFunc: 'loadStudentBalance' });
    }
    details.push(...this.#invoiceDetails({ name: 'studentInvoice' }, { name: 'print' }));
    return details;
  }

  #isSponsored(): boolean {
    return (this.studentFile?.sponsorId ?? 0) > 0;
  }

  #doesWearGlasses(): boolean {
    return this.getActualStudent()?.glasses === 1;
  }

  #vehicleDetails(role: Partial<IconDetailField>): IconDetailField[] {
    // With one active vehicle or none the row would tell nothing apart, so it is left out.
    if (service('VehiclesManager').countActiveVehicles() <= 1) return [];
    const style = this.vehicle && !this.vehicle.active ? 'text-decoration: line-through;' : '';
    // `role` is spread last, so what a panel passes in adds to these defaults or replaces them;
    // the comment and invoice rows work the same way.
    return [{ icon: 'Car', modelField: 'vehicleTextForCalendar', style, ...role }];
  }

  #vaccineDetails(): IconDetailField[] {
    if (!this.getActualStudent()?.coronaVaccine) return [];
    return [{ icon: 'Stethoscope', name: 'coronaVaccine', style: 'display: flex;' }];
  }

  #commentDetails(role: Partial<IconDetailField>): IconDetailField[] {
    if (!this.getEntry().comment) return [];
    return [{ icon: 'Comments', modelField: 'commentTextForCalendar', ...role }];
  }

  #invoiceDetails(invoice: Partial<IconDetailField>, print: Partial<IconDetailField>): IconDetailField[] {
    // `giveTo` sets this id to 0 for another student, which makes both rows disappear.
    if (this.studentInvoiceId <= 0) return [];
    return [
      { icon: 'Money', label: 'חשבונית קבלה', modelField: 'studentInvoiceForCalendar', ...invoice },
      { icon: 'print', label: 'הודפס', modelField: 'isPrinted', ...print },
    ];
  }

  /** Borders tell at a glance: a conversion, control or renewal course, a sponsor, a passed internal test. */
  #studentStyle(): string {
    const file = this.studentFile;
    // Each style ends with a semicolon, so joining without a separator gives valid CSS. A
    // sponsored student who has passed the internal test gets bold type with a top and a bottom
    // border.
    return [
      BOLD,
      file?.isControlConversionOrRenewal === 1 && 'border-right: 1px solid;border-left: 1px solid;',
      this.#isSponsored() && 'border-top: 1px solid;',
      file?.hasPassedInternalTest() && 'border-bottom: 1px solid;',
    ]
      .filter(Boolean)
      .join('');
  }
}
