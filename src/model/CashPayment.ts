import { belongsTo } from '../data/associations';
import { float, int } from '../data/fields';
import { record } from '../data/Model';
import { Receipt } from './Receipt';

export class CashPayment extends record('CashPayment', 'cashPayments', {
  receiptId: int(),
  sum: float(),
  isDeleted: int(),
}) {
  static readonly associations = {
    receipt: belongsTo(() => Receipt, 'receiptId'),
  };
  declare receipt?: Receipt;
}
