/*
 * Joins one income to one receipt; Income keeps these links in incomeReceipts and reaches its
 * receipts through them.
 */
import { belongsTo, hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { Income } from './Income';
import { Receipt } from './Receipt';

export class IncomeReceipt extends record('IncomeReceipt', 'incomeReceipts', {
  incomeId: int(),
  receiptId: int(),
}) {
  static readonly associations = {
    receipt: hasOne(() => Receipt, 'receiptId'),
    income: belongsTo(() => Income, 'incomeId'),
  };
  declare receipt?: Receipt;
  declare income?: Income;
}
