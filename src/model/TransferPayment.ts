/*
 * Records a payment by bank transfer on a receipt, adding bank, branch and confirmation numbers to
 * the fields and validations taken from `paymentLine`, which both come from the same module.
 */
import { belongsTo } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { paymentFields, paymentValidations } from './paymentLine';
import { Receipt } from './Receipt';

export class TransferPayment extends record('TransferPayment', 'transferPayments', {
  ...paymentFields,
  bankId: int(),
  branch: int(),
  confirmation: int(),
}) {
  static readonly validations = paymentValidations;

  static readonly associations = {
    receipt: belongsTo(() => Receipt, 'receiptId'),
  };
  declare receipt?: Receipt;
}
