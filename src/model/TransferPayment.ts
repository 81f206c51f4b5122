import { belongsTo } from '../data/associations';
import { float, int } from '../data/fields';
import { record } from '../data/Model';
import { Receipt } from './Receipt';

export class TransferPayment extends record('TransferPayment', 'transferPayments', {
  receiptId: int(),
  sum: float(),
  isDeleted: int(),
  bankId: int(),
  branch: int(),
  confirmation: int(),
}) {
  static readonly associations = {
    receipt: belongsTo(() => Receipt, 'receiptId'),
  };
  declare receipt?: Receipt;
}
