/*
 * Adds to the student items what those with a duration need: time, completion, cancelling, pickup
 * and the invoice behind them. Times and completion are asked of the entry, and what concerns the
 * student or the invoice of the student entry, both reached through StudentKind.
 */
import type { Person } from '../Person';
import type { StudentFile } from '../StudentFile';
import type { CalendarItem, TapObject } from './CalendarItem';
import { StudentKind } from './StudentKind';

/** What lessons, tests and theory lessons answer: they take time, and may carry an invoice-receipt. */
export abstract class StudentAppointment extends StudentKind {
  doesHaveDuration(): boolean {
    return true;
  }

  getTimeTextForCalendar(): string {
    return this.getEntry().getTimeTextForCalendar();
  }

  getDurationTextForCalendar(): number {
    return this.getEntry().getDurationTextForCalendar();
  }

  canEntryBeComplete(): boolean {
    return this.getEntry().canEntryBeComplete();
  }

  canEntryBeCompleteAndMoney(): boolean {
    return this.getEntry().canEntryBeCompleteAndMoney();
  }

  async canEntryBeCancelled(): Promise<boolean> {
    const isInvoiced = await this.getStudentEntry().canEntryBeCancelled();
    return !isInvoiced && !this.isCancelled();
  }

  canEntryBeCancelledAndCharged(): boolean {
    return !this.getEntry().isCancelledCharged();
  }

  setStudentFile(file: StudentFile | undefined): void {
    this.getStudentEntry().studentFile = file;
  }

  getPerson(): Person | undefined {
    return this.getStudent()?.person;
  }

  getPhoneNumbersForDailyCalendar(): string[] | undefined {
    return this.getStudentEntry().getPhoneNumbersForDailyCalendar();
  }

  getPickupPlaceTextForCalendar(): string {
    return this.getStudentEntry().getPickupPlaceTextForCalendar();
  }

  getStudentInvoiceForCalendar(): string {
    const studentInvoice = this.getStudentEntry().studentInvoice;
    // A missing student invoice and one without its invoice both give an empty text.
    if (!studentInvoice?.invoice) return '';
    return `${studentInvoice.invoice.sum} ש"ח ${this.arrangePayments(studentInvoice.getPaymentsTextForCalendar())}`;
  }

  /** The kinds of payment go into brackets; the document's number behind them has its own. */
  protected arrangePayments(payments: string): string {
    // Wraps all that stands before the first bracket: "cash(12)" becomes "(cash) (12)". A text
    // without a bracket is wrapped whole.
    return payments.replace(/^[^(]*/, '($&) ');
  }

  getIsPrinted(): string {
    return this.getStudentEntry().studentInvoice?.invoice?.originalPrinted === 0 ? 'לא' : 'כן';
  }

  /**
   * The type of "this" limits the call to subclasses that are full calendar items, since the event
   * hands over the item itself as its entry.
   */
  getObjectToFireForMoneyTap(this: StudentAppointment & CalendarItem): TapObject {
    return { event: 'moneyTapped', studentInvoiceId: this.getStudentEntry().studentInvoiceId, entry: this };
  }
}
