/*
 * Links an invoice to a student, a teacher and a vehicle, and presents it as a calendar item and
 * as an entry on the student's card. The labels and the balance effect go through getDocument, so
 * the invoice must be attached before they are asked for. Whether that invoice is also a receipt
 * then chooses the wording and decides whether the balance can move.
 */
import { service } from '../core/services';
import { belongsTo, hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { teacherDetails } from './activeTeachers';
import { Invoice } from './Invoice';
import type { CalendarItem, IconDetailField, TapObject } from './kinds/CalendarItem';
import { loaded } from './kinds/EntryItem';
import { StudentDocument } from './kinds/StudentDocument';
import { Student } from './Student';
import { Teacher } from './Teacher';
import { Vehicle } from './Vehicle';

export class StudentInvoice
  extends record(
    'StudentInvoice',
    'studentInvoices',
    {
      invoiceId: int(),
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
    invoice: hasOne(() => Invoice, 'invoiceId'),
    teacher: hasOne(() => Teacher, 'teacherId', { shared: true }),
  };
  declare invoice?: Invoice;

  static getManager() {
    return service('InvoicesManager');
  }

  getManager() {
    return StudentInvoice.getManager();
  }

  /**
   * The association may be undefined; loaded narrows it to an Invoice, so the methods that call
   * this need no check of their own.
   */
  getDocument(): Invoice {
    return loaded(this, this.invoice, 'invoice');
  }

  getStudentId(): number {
    return this.studentId;
  }

  getReceiptId(): number {
    return this.getDocument().receiptId;
  }

  /**
   * Reads the id from the attached invoice and not from the invoiceId field, so it has the same
   * precondition as getDocument.
   */
  getInvoiceId(): number {
    return this.getDocument().id;
  }

  /** An invoice-receipt is cancelled as a whole. */
  override setStatus(status: number): void {
    super.setStatus(status);
    // There may be no receipt, or a receipt without an entry; then only this record's own status
    // changes.
    const receiptEntry = this.getReceipt()?.entry;
    if (receiptEntry) receiptEntry.status = status;
  }

  /** An invoice alone moves no money. */
  override getImpactOnBalance(): 0 | 1 {
    // The inherited rule chooses between 0 and 1 only when there is a receipt; otherwise it is not
    // asked at all.
    return this.#hasReceipt() ? super.getImpactOnBalance() : 0;
  }

  getEntryTypeString(): string {
    return this.#hasReceipt() ? 'חשבונית/קבלה' : 'חשבונית';
  }

  getEntryTypeStringForStudentCard(): string {
    return this.getDocument().getEntryTypeShortString();
  }

  getShortEntryTypeString(): string {
    return this.#hasReceipt() ? 'ח/ק' : 'ח';
  }

  getShortTextForCalendar(): string {
    return this.student?.getLastName() ?? '';
  }

  getIconForCalendar(): string {
    return 'Shekel';
  }

  /**
   * Joins up to three parts: a sum of -50 with a receipt gives 'חש.ק.ז.', and a sum of 50 without
   * one gives 'חש.'. A sum of 0 gets no 'ז.'.
   */
  getLabelTextForNewCalendar(): string {
    return `חש.${this.#hasReceipt() ? 'ק.' : ''}${this.getSum() < 0 ? 'ז.' : ''}`;
  }

  getPaymentsTextForCalendar(): string {
    return this.getDocument().getPaymentsTextWithNumber();
  }

  getFieldsForIconDetailPanel(): IconDetailField[] {
    return this.listDetails('getObjectToFireForInvoiceTap');
  }

  getFieldsForNewIconDetailPanel(): IconDetailField[] {
    const details = this.listNewDetails([
      { icon: 'Driver', name: 'student', modelField: 'studentTextForCalendar' },
      { icon: 'Shekel', name: 'price', modelField: 'priceTextForCalendar' },
    ]);
    // The teacher rows come last, after student and price, and teacherDetails is called without
    // this invoice.
    return [...details, ...teacherDetails()];
  }

  /**
   * listDetails gets this method's name as a string, so a rename must change both places.
   */
  getObjectToFireForInvoiceTap(): TapObject {
    return { event: 'StudentInvoiceTapped', recordId: this.id };
  }

  #hasReceipt(): boolean {
    return this.getDocument().isInvoiceAndReceipt();
  }
}
