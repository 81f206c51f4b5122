/*
 * Defines the link record between an invoice and an agreement of a student's file; it carries a
 * `sum` of its own, kept on the link and not on either end, and reaches both ends as associations.
 */
import { hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { Invoice } from './Invoice';
import { StudentFileAgreement } from './StudentFileAgreement';

export class InvoiceStudentFileAgreement extends record('InvoiceStudentFileAgreement', 'invoiceStudentFileAgreements', {
  invoiceId: int(),
  studentFileAgreementId: int(),
  sum: int(),
  isDeleted: int(),
}) {
  static readonly associations = {
    invoice: hasOne(() => Invoice, 'invoiceId', { shared: true }),
    studentFileAgreement: hasOne(() => StudentFileAgreement, 'studentFileAgreementId', { shared: true }),
  };
  declare invoice?: Invoice;
  declare studentFileAgreement?: StudentFileAgreement;
}
