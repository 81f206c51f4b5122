/*
 * Joins one expense to one receipt; Expense keeps these links in expenseReceipts and reaches its
 * receipts through them.
 */
import { belongsTo, hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { Expense } from './Expense';
import { Receipt } from './Receipt';

export class ExpenseReceipt extends record('ExpenseReceipt', 'expenseReceipts', {
  expenseId: int(),
  receiptId: int(),
}) {
  static readonly associations = {
    receipt: hasOne(() => Receipt, 'receiptId'),
    expense: belongsTo(() => Expense, 'expenseId'),
  };
  declare receipt?: Receipt;
  declare expense?: Expense;
}
