/*
 * Links a receipt to a student, a teacher and a vehicle, and presents it as a calendar item and as
 * an entry on the student's card. The payments text reads the receipt through getDocument, so the
 * receipt must be attached first. The sign of the sum chooses between the plain label and the one
 * marked with 'ז'.
 */
import { service } from '../core/services';
import { belongsTo, hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import type { CalendarItem, IconDetailField, TapObject } from './kinds/CalendarItem';
import { loaded } from './kinds/EntryItem';
import { StudentDocument } from './kinds/StudentDocument';
import { Receipt } from './Receipt';
import { Student } from './Student';
import { Teacher } from './Teacher';
import { Vehicle } from './Vehicle';

export class StudentReceipt
  extends record(
    'StudentReceipt',
    'studentReceipts',
    {
      receiptId: int(),
      studentId: int(),
      vehicleId: int(),
      teacherId: int(),
    },
    StudentDocument,
  )
  implements CalendarItem
{
  static readonly associations = {
    student: belongsTo(() => Student, 'studentId'),
    vehicle: hasOne(() => Vehicle, 'vehicleId', { shared: true }),
    receipt: hasOne(() => Receipt, 'receiptId'),
    teacher: hasOne(() => Teacher, 'teacherId', { shared: true }),
  };
  declare receipt?: Receipt;

  static getManager() {
    return service('ReceiptsManager');
  }

  getManager() {
    return StudentReceipt.getManager();
  }

  /**
   * Narrows the optional association to a Receipt, which lets getPaymentsTextForCalendar read it
   * without a check.
   */
  getDocument(): Receipt {
    return loaded(this, this.receipt, 'receipt');
  }

  getEntryTypeString(): string {
    return this.getSum() > 0 ? 'קבלה' : 'קבלה-ז';
  }

  getEntryTypeStringForStudentCard(): string {
    return this.getEntryTypeString();
  }

  getShortEntryTypeString(): string {
    return 'קב';
  }

  /**
   * A sum of -120 gives 'ק.ז.'; 120 and 0 both give 'ק.'.
   */
  getLabelTextForNewCalendar(): string {
    return this.getSum() < 0 ? 'ק.ז.' : 'ק.';
  }

  getPaymentsTextForCalendar(): string {
    const receipt = this.getDocument();
    // The brackets stay even without a number: number 71 ends the text with '(71)', a missing one
    // with '()'.
    return `${receipt.getPaymentsTextForCalendar()} (${receipt.receiptNumber ?? ''})`;
  }

  getFieldsForIconDetailPanel(): IconDetailField[] {
    return this.listDetails('getObjectToFireForReceiptTap');
  }

  /**
   * The teacher row is listed first here, from this record's own field, whereas StudentInvoice
   * adds its teacher rows last through teacherDetails.
   */
  getFieldsForNewIconDetailPanel(): IconDetailField[] {
    return this.listNewDetails([
      { icon: 'Classroom', name: 'teacher', modelField: 'teacherTextForCalendar' },
      { icon: 'Driver', modelField: 'studentTextForCalendar' },
      { icon: 'Shekel', modelField: 'priceTextForCalendar' },
    ]);
  }

  /**
   * listDetails receives this name as a string, so the two must be renamed together.
   */
  getObjectToFireForReceiptTap(): TapObject {
    return { event: 'StudentReceiptTapped', recordId: this.id };
  }
}
