/*
 * Joins one expense to one invoice; Expense keeps these links in expenseInvoices and reaches its
 * invoices through them.
 */
import { belongsTo, hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { Expense } from './Expense';
import { Invoice } from './Invoice';

export class ExpenseInvoice extends record('ExpenseInvoice', 'expenseInvoices', {
  expenseId: int(),
  invoiceId: int(),
}) {
  static readonly associations = {
    invoice: hasOne(() => Invoice, 'invoiceId'),
    expense: belongsTo(() => Expense, 'expenseId'),
  };
  declare invoice?: Invoice;
  declare expense?: Expense;
}
