/*
 * Joins one income to one invoice; Income keeps these links in incomeInvoices and reaches its
 * invoices through them.
 */
import { belongsTo, hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { Income } from './Income';
import { Invoice } from './Invoice';

export class IncomeInvoice extends record('IncomeInvoice', 'incomeInvoices', {
  incomeId: int(),
  invoiceId: int(),
}) {
  static readonly associations = {
    invoice: hasOne(() => Invoice, 'invoiceId'),
    income: belongsTo(() => Income, 'incomeId'),
  };
  declare invoice?: Invoice;
  declare income?: Income;
}
