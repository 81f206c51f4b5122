/*
 * Stores one credit line of a receipt: the shared payment fields plus the confirmation, redemption
 * and clearing data.
 */
import { belongsTo } from '../data/associations';
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import { paymentFields, paymentValidations } from './paymentLine';
import { Receipt } from './Receipt';

/**
 * lastCreditDigits is text, so digits such as 0042 keep their leading zeros.
 */
export class CreditPayment extends record('CreditPayment', 'creditPayments', {
  ...paymentFields,
  confirmationNumber: int(),
  confirmingPerson: text(),
  redemptionDate: int(),
  isPaymentClearing: int(),
  transactionConfirmCode: text(),
  lastCreditDigits: text(),
}) {
  /**
   * Only the shared fields are checked; nothing here demands the credit details.
   */
  static readonly validations = paymentValidations;

  static readonly associations = {
    receipt: belongsTo(() => Receipt, 'receiptId'),
  };
  declare receipt?: Receipt;
}
