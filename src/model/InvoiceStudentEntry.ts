/*
 * Defines the link record that joins one invoice to one student entry by their ids, so that code
 * holding the link can reach both ends as associations.
 */
import { hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { Invoice } from './Invoice';
import { StudentEntry } from './StudentEntry';

export class InvoiceStudentEntry extends record('InvoiceStudentEntry', 'invoiceStudentEntries', {
  invoiceId: int(),
  studentEntryId: int(),
  isDeleted: int(),
}) {
  static readonly associations = {
    invoice: hasOne(() => Invoice, 'invoiceId', { shared: true }),
    studentEntry: hasOne(() => StudentEntry, 'studentEntryId', { shared: true }),
  };
  declare invoice?: Invoice;
  declare studentEntry?: StudentEntry;
}
