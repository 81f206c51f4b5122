import { belongsTo } from '../data/associations';
import { float, int } from '../data/fields';
import { record } from '../data/Model';
import { Receipt } from './Receipt';

export class BarterPayment extends record('BarterPayment', 'barterPayments', {
  receiptId: int(),
  sum: float(),
  isDeleted: int(),
}) {
  static readonly associations = {
    receipt: belongsTo(() => Receipt, 'receiptId'),
  };
  declare receipt?: Receipt;
}
