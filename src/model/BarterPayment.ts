/*
 * Defines a barter payment, which adds no fields to the shared payment line and belongs to a
 * receipt through receiptId.
 */
import { belongsTo } from '../data/associations';
import { record } from '../data/Model';
import { paymentFields, paymentValidations } from './paymentLine';
import { Receipt } from './Receipt';

export class BarterPayment extends record('BarterPayment', 'barterPayments', paymentFields) {
  static readonly validations = paymentValidations;

  static readonly associations = {
    receipt: belongsTo(() => Receipt, 'receiptId'),
  };
  declare receipt?: Receipt;
}
