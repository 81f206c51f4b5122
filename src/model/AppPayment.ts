/*
 * Defines a payment made through an app: the fields and validations shared by payment lines, plus
 * its own confirmation, account, application and reference, linked to a receipt by receiptId.
 */
import { belongsTo } from '../data/associations';
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import { paymentFields, paymentValidations } from './paymentLine';
import { Receipt } from './Receipt';

export class AppPayment extends record('AppPayment', 'appPayments', {
  ...paymentFields,
  confirmationNumber: int(),
  account: int(),
  applicationName: text(),
  reference: text(),
}) {
  static readonly validations = paymentValidations;

  static readonly associations = {
    receipt: belongsTo(() => Receipt, 'receiptId'),
  };
  declare receipt?: Receipt;
}
