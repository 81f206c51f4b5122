/*
 * Models a theory lesson as a student appointment whose student, price, vehicle and entry are
 * reached through its student entry. The calendar panels are built by that student entry too; this
 * class passes in the icon, the tap handler and the choice to leave the vehicle out. The remaining
 * methods word the lesson for cards, invoices and the calendar.
 */
import { service } from '../core/services';
import { hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import type { CalendarItem, IconDetailField, TapObject } from './kinds/CalendarItem';
import { StudentAppointment } from './kinds/StudentAppointment';
import { StudentEntry } from './StudentEntry';

const ICON = 'Report-Card';

/** A theory lesson. It takes up no teacher and no vehicle. */
export class Theory
  extends record('Theory', 'theories', { studentEntryId: int() }, StudentAppointment)
  implements CalendarItem
{
  static readonly associations = { studentEntry: hasOne(() => StudentEntry, 'studentEntryId') };

  static getManager() {
    return service('TheorysManager');
  }

  getManager() {
    return Theory.getManager();
  }

  getEntryTypeForColorRule() {
    return 'theory' as const;
  }

  getEntryTypeString(): string {
    return 'תאוריה';
  }

  getShortEntryTypeString(): string {
    return 'ת.';
  }

  getEntryTypeStringForStudentCard(): string {
    return this.getEntryTypeString();
  }

  getStudentShortTextForCalendar(): string {
    return this.getStudent()?.getLastName() ?? '';
  }

  toStringForCard(): string {
    return `${this.getEntry().dateStringForCard()} תאוריה על ${this.getStudentEntry().toStringForDaily()}`;
  }

  toStringForSponsorInvoice(): string {
    // The plate may still be named on an invoice although the calendar hides the vehicle; without
    // a vehicle the text ends after "על ".
    const plate = this.getStudentEntry().vehicle?.getFormattedLicensePlate() ?? '';
    return `${this.getEntry().dateStringForCard()}, ${Math.abs(this.getPrice())}₪, תיאוריה על ${plate}`;
  }

  /**
   * The trailing space separates the bracketed payments from whatever text follows them.
   */
  protected override arrangePayments(payments: string): string {
    return `(${payments}) `;
  }

  /**
   * The `true` asks for reserved lessons to be counted as well. Without a student there is nothing
   * to count, and the result is undefined rather than "(0)".
   */
  async loadNumberOfEntriesForCalendar(): Promise<string | undefined> {
    const studentId = this.getStudentId();
    if (!studentId) return undefined;
    return `(${await service('StudentsManager').loadNumberOfTheoriesForStudent(studentId, true)})`;
  }

  getFieldsForIconDetailPanel(detailLevel: string): IconDetailField[] {
    return this.getStudentEntry().getFieldsForIconDetailPanel(detailLevel, {
      icon: ICON,
      showVehicle: false,
      tapMember: 'getObjectToFireForTheoryTap',
    });
  }

  getFieldsForNewIconDetailPanel(): IconDetailField[] {
    return this.getStudentEntry().getFieldsForNewIconDetailPanel({ icon: ICON, showVehicle: false, countOnTap: true });
  }

  getObjectToFireForTheoryTap(): TapObject {
    return { event: 'theoryTapped', recordId: this.id };
  }
}
