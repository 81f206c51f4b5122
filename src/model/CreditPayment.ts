import { belongsTo } from '../data/associations';
import { float, int, text } from '../data/fields';
import { record } from '../data/Model';
import { Receipt } from './Receipt';

export class CreditPayment extends record('CreditPayment', 'creditPayments', {
  receiptId: int(),
  sum: float(),
  isDeleted: int(),
  confirmationNumber: int(),
  confirmingPerson: text(),
  redemptionDate: int(),
  isPaymentClearing: int(),
  transactionConfirmCode: text(),
  lastCreditDigits: text(),
}) {
  static readonly associations = {
    receipt: belongsTo(() => Receipt, 'receiptId'),
  };
  declare receipt?: Receipt;
}
