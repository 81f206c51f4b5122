/*
 * Models a lecture as a calendar item: it supplies the texts, the icon and the detail rows that a
 * calendar shows for it. The rows do not hold the texts but name members of the record:
 * `clientTextForCalendar` in a row goes with `getClientTextForCalendar`, so both names have to
 * change together. What concerns billing runs through one chain, from the income to its first
 * linked invoice, and both the invoice number and the printed mark read it.
 */
import { service } from '../core/services';
import { hasOne } from '../data/associations';
import { float, int, text } from '../data/fields';
import { record } from '../data/Model';
import { teacherDetails } from './activeTeachers';
import { Client } from './Client';
import { ClientInvoice } from './ClientInvoice';
import { Entry } from './Entry';
import { Income } from './Income';
import type { Invoice } from './Invoice';
import type { CalendarItem, IconDetailField, TapObject } from './kinds/CalendarItem';
import { TeacherSlot } from './kinds/TeacherSlot';

const ICON = 'Overtime';

/** A paid talk for a client. Once billed, `incomeId` names the income of the client's invoice. */
export class Lecture
  extends record(
    'Lecture',
    'lectures',
    {
      entryId: int(),
      teacherId: int(),
      clientId: int(),
      incomeId: int(),
      sum: float(),
      subject: text(),
      clientInvoiceId: int(),
    },
    TeacherSlot,
  )
  implements CalendarItem
{
  /**
   * Each class sits behind an arrow function, so it is read when the association is used and not
   * while modules that import each other are still loading.
   */
  static readonly associations = {
    entry: hasOne(() => Entry, 'entryId'),
    client: hasOne(() => Client, 'clientId', { shared: true }),
    clientInvoice: hasOne(() => ClientInvoice, 'clientInvoiceId', { shared: true }),
    income: hasOne(() => Income, 'incomeId', { shared: true }),
  };
  declare client?: Client;
  declare clientInvoice?: ClientInvoice;
  declare income?: Income;

  static getManager() {
    return service('LecturesManager');
  }

  getManager() {
    return Lecture.getManager();
  }

  getEntryTypeForColorRule() {
    return 'lecture' as const;
  }

  getEntryTypeString(): string {
    return 'הרצאה';
  }

  getIconForCalendar(): string {
    return ICON;
  }

  getLectureTextForCalendar(): string {
    return this.getEntry().comment;
  }

  getClientTextForCalendar(): string {
    return this.client?.getFormattedName() ?? '';
  }

  loadClientBalance(): Promise<number> {
    return service('ClientsManager').loadBalanceByDate(this.clientId);
  }

  /** With which it was billed, once that is done. */
  getInvoice(): Invoice | undefined {
    // A missing income, link or invoice ends the chain with undefined, which the texts below turn
    // into an empty string.
    return this.income?.incomeInvoices.first()?.invoice;
  }

  getPaymentsTextForCalendar(): string {
    const invoice = this.getInvoice();
    // A legacy number wins over the current one: with "A7" and 12 the text shows A7, with an empty
    // legacy number it shows 12.
    return invoice ? `חשבונית (${invoice.legacy_invoiceNumber || invoice.invoiceNumber})` : '';
  }

  getOriginalPrinted(): string {
    const invoice = this.getInvoice();
    if (!invoice) return '';
    return invoice.originalPrinted ? 'כן' : 'לא';
  }

  getFieldsForNewIconDetailPanel(): IconDetailField[] {
    const details: IconDetailField[] = [
      this.getStatusDetail(),
      this.getDurationDetail(),
      { icon: ICON, modelField: 'subject' },
      { icon: 'Administrator', modelField: 'clientTextForCalendar' },
      { icon: 'Shekel', modelField: 'sum' },
      { icon: 'scales', name: 'balance', tapFunc: 'loadClientBalance' },
    ];
    if (this.getEntry().comment) details.push({ icon: 'Comments', modelField: 'lectureTextForCalendar' });
    details.push(...teacherDetails());
    // Rests on the id alone and not on the loaded income, so the two rows can be there while their
    // texts are still empty.
    if (this.incomeId) {
      details.push(
        { icon: 'print', name: 'print', modelField: 'originalPrinted' },
        { icon: 'Money', name: 'clientInvoice', modelField: 'paymentsTextForCalendar' },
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
        modelFuncName: 'getObjectToFireForLectureTap',
      },
      { icon: 'Administrator', label: 'שם', modelField: 'lectureTextForCalendar' },
    ];
  }

  getObjectToFireForLectureTap(): TapObject {
    return { event: 'lectureTapped', recordId: this.id };
  }
}
