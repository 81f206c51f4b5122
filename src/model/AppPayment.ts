import { belongsTo } from '../data/associations';
import { float, int, text } from '../data/fields';
import { record } from '../data/Model';
import { Receipt } from './Receipt';

export class AppPayment extends record('AppPayment', 'appPayments', {
  receiptId: int(),
  sum: float(),
  isDeleted: int(),
  confirmationNumber: int(),
  account: int(),
  applicationName: text(),
  reference: text(),
}) {
  static readonly associations = {
    receipt: belongsTo(() => Receipt, 'receiptId'),
  };
  declare receipt?: Receipt;
}
