/*
 * Stores one cheque line of a receipt: the shared payment fields plus the bank account, the cheque
 * number and the redemption.
 */
import { belongsTo } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { positive } from '../data/validation';
import { paymentFields, paymentValidations } from './paymentLine';
import { Receipt } from './Receipt';

export class ChequePayment extends record('ChequePayment', 'chequePayments', {
  ...paymentFields,
  bankId: int(),
  branch: int(),
  account: int(),
  number: int(),
  redemption: int(),
}) {
  /**
   * The shared payment checks come first; then bank, branch, account and cheque number must each
   * be above 0, each with its own message. Redemption has no check in this list.
   */
  static readonly validations = [
    ...paymentValidations,
    positive('bankId', 'בנק לא יכול להיות ריק, שלילי או 0'),
    positive('branch', 'סניף לא יכול להיות ריק, שלילי או 0'),
    positive('account', 'חשבון לא יכול להיות ריק, שלילי או 0'),
    positive('number', 'מספר המחאה לא יכול להיות ריק, שלילי או 0'),
  ];

  static readonly associations = {
    receipt: belongsTo(() => Receipt, 'receiptId'),
  };
  declare receipt?: Receipt;
}
