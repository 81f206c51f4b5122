/*
 * Gives a student's financial documents their texts, tap events and detail rows. Subclasses supply
 * the label and the payments text, and both flow into the shared methods here. The two list
 * methods build rows that mostly name a model field instead of holding its value. The sign of the
 * amount matters: it picks the colour type, while the displayed price drops it.
 */
import { formatDate } from '../../platform/formatDate';
import { activeTeacherName } from '../activeTeachers';
import type { EntryTypeName } from '../Entry';
import type { Student } from '../Student';
import type { Teacher } from '../Teacher';
import type { Vehicle } from '../Vehicle';
import type { IconDetailField, TapMember, TapObject } from './CalendarItem';
import { DocumentLink } from './DocumentLink';

/** What a student's receipts and invoices answer in calendars and on the student's card. */
export abstract class StudentDocument extends DocumentLink {
  /**
   * "declare" only tells the compiler about the property. A real class field would be set to
   * undefined after the Model constructor has run.
   */
  declare student?: Student;
  declare vehicle?: Vehicle;
  declare teacher?: Teacher;
  declare studentId: number;
  declare vehicleId: number;
  declare teacherId: number;

  abstract getLabelTextForNewCalendar(): string;
  abstract getPaymentsTextForCalendar(): string;

  getStudent(): Student | undefined {
    return this.student;
  }

  getVehicleId(): number {
    return this.vehicleId;
  }

  /** Neither printing nor cancelling keeps the latest document, so its number may come again. */
  canEntryBeDeleted(): Promise<boolean> {
    return this.getDocument().isLatestOfSeries();
  }

  getEntryTypeForColorRule(): EntryTypeName {
    // A sum of -50 counts as a credit; 0 and above is an ordinary financial entry.
    return this.getSum() < 0 ? 'financialCredit' : 'financial';
  }

  getDocumentNumStringForStudentCard(): string {
    return ` ${this.getDocument().getDocumentNumber()}`;
  }

  toStringForDaily(): string {
    return `${this.getDocument().toStringForDaily()}, ${this.student?.getFormattedName() ?? ''}`;
  }

  getLabelTextForCalendar(): string {
    return `${formatDate(this.getEntry().start, 'H:i')} ${this.getLabelTextForNewCalendar()}`;
  }

  getStudentTextForCalendar(): string {
    return this.student?.getTextForCalendar() ?? '';
  }

  getTeacherTextForCalendar(): string {
    // Found by id among the active teachers, not through the teacher link.
    return activeTeacherName(this.teacherId);
  }

  getCommentTextForCalendar(): string {
    return this.getEntry().comment;
  }

  getPriceTextForCalendar(): number {
    // A credit of -50 is shown as 50.
    return Math.abs(this.getPrice());
  }

  getOriginalPrinted(): string {
    return this.isPrinted() ? 'כן' : 'לא';
  }

  getObjectToFireForPriceTap(): TapObject {
    return { event: 'priceTapped', studentId: this.studentId };
  }

  getObjectToFireForStudentTap(): TapObject {
    return { event: 'studentTapped', studentId: this.studentId };
  }

  protected listDetails(documentTap: TapMember): IconDetailField[] {
    // Only the tap on the first row differs between the kinds, so the subclass passes it in. The
    // taps on student and price are the methods above, referred to by name.
    return [
      { icon: 'Shekel', label: 'זמן', modelField: 'labelTextForCalendar', modelFuncName: documentTap },
      {
        icon: 'Driver',
        label: 'תלמיד',
        modelField: 'studentTextForCalendar',
        modelFuncName: 'getObjectToFireForStudentTap',
      },
      {
        icon: 'Shekel',
        label: 'מחיר',
        modelField: 'priceTextForCalendar',
        modelFuncName: 'getObjectToFireForPriceTap',
      },
      { icon: 'print', label: 'הודפס', modelField: 'originalPrinted' },
      { icon: 'Money', label: 'אמצעי תשלום', modelField: 'paymentsTextForCalendar' },
    ];
  }

  /** The calendar's details, with those that only one of the kinds names between label and print. */
  protected listNewDetails(own: IconDetailField[]): IconDetailField[] {
    const details: IconDetailField[] = [
      { icon: this.getEntry().getStatusIconCls(), name: 'status' },
      { icon: 'Shekel', name: 'labelText', modelField: 'labelTextForNewCalendar' },
      ...own,
      { icon: 'print', name: 'print', modelField: 'originalPrinted' },
      { icon: 'Money', modelField: 'paymentsTextForCalendar' },
    ];
    // The row is left out when the comment is empty, and otherwise comes last, after the payments.
    if (this.getEntry().comment) {
      details.push({ icon: 'Comments', label: 'הערה', modelField: 'commentTextForCalendar' });
    }
    return details;
  }
}
