import type { Model } from '../../data/Model';
import type { Entry, EntryTypeName } from '../Entry';
import type { Student } from '../Student';
import type { StudentEntry } from '../StudentEntry';
import type { StudentFile } from '../StudentFile';
import type { ItemManager } from '../services';

/** What a detail shows: a text, a number, or an element such as a signature's image. */
export type DetailValue = string | number | Node | undefined;

/** What a tap on a detail asks for. `recordId` is the id of the item's own record. */
export type TapObject =
  | {
      event:
        | 'lessonTapped'
        | 'theoryTapped'
        | 'chargeTapped'
        | 'meetingTapped'
        | 'lectureTapped'
        | 'incomeTapped'
        | 'expenseTapped'
        | 'StudentInvoiceTapped'
        | 'StudentReceiptTapped';
      recordId: number;
    }
  | { event: 'testTapped' | 'internalTestTapped' | 'testOtherStudentsTapped'; recordId: number; jumpToResult?: true }
  | { event: 'studentTapped' | 'studentBalanceTapped'; studentId: number }
  /** A new invoice-receipt for the student, dated by the item: whole seconds. */
  | { event: 'priceTapped'; studentId: number; entryDateAndTime?: number }
  | { event: 'moneyTapped'; studentInvoiceId: number; entry: CalendarItem }
  | { event: 'categoryTapped' | 'noStudentTapped'; entry: CalendarItem };

type MembersNamed<Prefix extends string> = Extract<keyof CalendarItem, `${Prefix}${string}`>;

/** The members that tell what a tap asks for. */
export type TapMember = MembersNamed<'getObjectToFireFor'>;

/** A field of the record, or what follows "get" in the name of a member. */
export type DetailSource =
  | 'id'
  | 'price'
  | 'sum'
  | 'subject'
  | { [K in keyof CalendarItem]-?: K extends `get${infer Name}` ? Uncapitalize<Name> : never }[keyof CalendarItem];

/** The detail's role: a screen hears it with a tap. */
export type DetailName =
  | 'status'
  | 'whatsApp'
  | 'phone'
  | 'duration'
  | 'entryTypeIcon'
  | 'vehicle'
  | 'teacher'
  | 'student'
  | 'coronaVaccine'
  | 'coronaSignature'
  | 'price'
  | 'pickupPlace'
  | 'balance'
  | 'studentInvoice'
  | 'print'
  | 'result'
  | 'licenseCategory'
  | 'noStudent'
  | 'teacherTester'
  | 'teacherOtherStudent'
  | 'otherStudent'
  | 'labelText'
  | 'clientInvoice';

/** One detail of an item. A panel draws its icon (none for "None"), its caption and its value. */
export interface IconDetailField {
  icon: string | undefined;
  name?: DetailName;
  label?: string;
  /** A value that stands fast, in place of `modelField`. */
  value?: string;
  modelField?: DetailSource;
  /** The member of the item that tells what a tap on this detail asks for. */
  modelFuncName?: TapMember;
  /** The member of the item that works out the value when the detail is tapped. */
  tapFunc?: MembersNamed<'load'>;
  /** Another tap hides the value again. */
  hideOnRetap?: true;
  style?: string;
}

/**
 * What every item of the calendars and the student's card answers, so that a screen can show, colour, check and
 * change it without knowing its kind. Members that only some kinds have are optional, and count as no value.
 */
export interface CalendarItem extends Model {
  getEntry(): Entry;
  getManager(): ItemManager;

  getEntryTypeForColorRule(): EntryTypeName;
  getEntryTypeString?(): string;
  getShortEntryTypeString?(): string;
  getEntryTypeStringForStudentCard?(): string;
  getIconForCalendar?(): string;
  getShortTextForCalendar?(): string;
  toStringForDaily?(): string;
  toStringForCard?(): string;
  toStringForSponsorInvoice?(): string;

  getStatus(): number;
  /** Sets the status in memory; the manager saves it. */
  setStatus(status: number): void;
  isCancelled?(): boolean;
  canEntryBeComplete(): boolean;
  /** Whether it may be completed together with taking its payment. */
  canEntryBeCompleteAndMoney(): boolean;
  canEntryBeCancelled(): Promise<boolean>;
  canEntryBeCancelledAndCharged(): boolean;
  canEntryBeDeleted(): Promise<boolean>;

  getStartDate(): Date;
  getFinishDate(): Date;
  setStartDate?(date: Date): void;
  setFinishDate?(date: Date): void;
  /** Whether it takes up its span of time, rather than marking a moment. */
  doesHaveDuration(): boolean;
  getTimeTextForCalendar?(): string;
  getDurationTextForCalendar?(): number;

  /** Two items clash when their spans overlap and they share one of these ids. */
  getStudentId?(): number | undefined;
  getTeacherId?(): number | undefined;
  getVehicleId?(): number | undefined;
  /** Only the items of a student have one. */
  getStudentEntry?(): StudentEntry;
  getStudent?(): Student | undefined;
  getStudentFile?(): StudentFile | undefined;
  setStudentFile?(file: StudentFile | undefined): void;
  getPhoneNumbersForDailyCalendar?(): string[] | undefined;
  getStudentAddress?(): string | undefined;
  doesHavePickupPlace?(): boolean;

  /** What it costs the student, or the document's sum. */
  getPrice?(): number;
  /** The sign with which the price moves the student's balance. */
  getImpactOnBalance?(): -1 | 0 | 1;
  loadStudentBalance?(): Promise<number | undefined>;
  getSum?(): number;
  isPrinted?(): boolean;
  setPrinted?(): void;
  getInvoiceId?(): number;
  getReceiptId?(): number;

  /** For the one-day calendar's panel; only the level "high" gives all. */
  getFieldsForIconDetailPanel(detailLevel: string): IconDetailField[];
  /** For the calendar's panel. */
  getFieldsForNewIconDetailPanel(): IconDetailField[];
  loadNumberOfEntriesForCalendar?(): Promise<string | undefined>;
  loadClientBalance?(): Promise<number>;

  getStudentTextForCalendar?(): string;
  getStudentShortTextForCalendar?(): string;
  getTeacherTextForCalendar?(): string;
  getVehicleTextForCalendar?(): string;
  getGlassesTextForCalendar?(): string;
  getCommentTextForCalendar?(): string;
  getPickupPlaceTextForCalendar?(): string;
  getPriceTextForCalendar?(): string | number;
  getStudentInvoiceForCalendar?(): string;
  getIsPrinted?(): string;
  getCoronaSignatureForCalendar?(): DetailValue;
  getPaymentsTextForCalendar?(): string;
  getLabelTextForCalendar?(): string;
  getLabelTextForNewCalendar?(): string;
  getOriginalPrinted?(): string;
  getPassedAsString?(): string;
  getLicenseCategoryAsString?(): string;
  getTesterTextForCalendar?(): string;
  getTeacherTesterTextForCalendar?(): string;
  getMeetingTextForCalendar?(): string;
  getLectureTextForCalendar?(): string;
  getClientTextForCalendar?(): string;
  getSupplierTextForCalendar?(): string;
  getTestOtherStudentsTextForCalendar?(): string;
  getOtherStudentTextForCalendar?(): DetailValue;
  getTeacherOtherStudentTextForCalendar?(): string;

  getObjectToFireForLessonTap?(): TapObject;
  getObjectToFireForTestTap?(): TapObject;
  getObjectToFireForTheoryTap?(): TapObject;
  getObjectToFireForChargeTap?(): TapObject;
  getObjectToFireForMeetingTap?(): TapObject;
  getObjectToFireForLectureTap?(): TapObject;
  getObjectToFireForTestOtherStudentsTap?(): TapObject;
  getObjectToFireForIncomeTap?(): TapObject;
  getObjectToFireForExpenseTap?(): TapObject;
  getObjectToFireForReceiptTap?(): TapObject;
  getObjectToFireForInvoiceTap?(): TapObject;
  getObjectToFireForStudentTap?(): TapObject | undefined;
  getObjectToFireForStudentBalanceTap?(): TapObject | undefined;
  getObjectToFireForPriceTap?(): TapObject | undefined;
  getObjectToFireForMoneyTap?(): TapObject | undefined;
  getObjectToFireForResultTap?(): TapObject;
  getObjectToFireForCategoryTap?(): TapObject;
}
