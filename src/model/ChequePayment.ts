import { belongsTo } from '../data/associations';
import { float, int } from '../data/fields';
import { record } from '../data/Model';
import { Receipt } from './Receipt';

export class ChequePayment extends record('ChequePayment', 'chequePayments', {
  receiptId: int(),
  sum: float(),
  isDeleted: int(),
  bankId: int(),
  branch: int(),
  account: int(),
  number: int(),
  redemption: int(),
}) {
  static readonly associations = {
    receipt: belongsTo(() => Receipt, 'receiptId'),
  };
  declare receipt?: Receipt;
}
