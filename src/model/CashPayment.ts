/*
 * Stores one cash line of a receipt: its fields and checks are exactly those of paymentLine, and
 * receiptId leads back to the receipt.
 */
import { belongsTo } from '../data/associations';
import { record } from '../data/Model';
import { paymentFields, paymentValidations } from './paymentLine';
import { Receipt } from './Receipt';

export class CashPayment extends record('CashPayment', 'cashPayments', paymentFields) {
  static readonly validations = paymentValidations;

  static readonly associations = {
    receipt: belongsTo(() => Receipt, 'receiptId'),
  };
  declare receipt?: Receipt;
}
