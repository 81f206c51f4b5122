/*
 * Adapts the general payment line to clients and suppliers by swapping its table of methods and
 * its check. Cheque and credit get their own detail fields, while the other methods are taken over
 * as they are. The check fills the record through the inherited read and lets the validation of
 * that record decide.
 */
import { validate } from '../../data/validation';
import { today } from '../../platform/DateUtils';
import { findField } from '../../platform/ui';
import type { Refusal } from '../../ui/refuse';
import { bank, day, type Methods, methods, number, text } from './methods';
import { PaymentLine } from './PaymentLine';

/** The methods as clients and suppliers know them. */
const partnerMethods: Methods = {
  cash: methods.cash,
  cheque: {
    ...methods.cheque,
    fields: () => [
      bank(),
      number('branch', 'סניף'),
      number('number', "מס' המחאה"),
      number('account', 'חשבון'),
      day('redemption', 'תאריך פרעון', today()),
    ],
  },
  transfer: methods.transfer,
  credit: {
    ...methods.credit,
    fields: () => [
      number('confirmationNumber', 'מספר אישור'),
      text('confirmingPerson', 'שם מאשר'),
      day('redemptionDate', 'תאריך פרעון', today()),
    ],
  },
  app: methods.app,
  barter: methods.barter,
};

/** A payment by a client or to a supplier. The rules of its record decide. */
export class PartnerPaymentLine extends PaymentLine {
  static override readonly tag: string = 'partner-payment-line';

  protected override readonly methods = partnerMethods;

  /**
   * In credit mode read() stores the sum as negative, so the typed positive sum is put back for
   * validation: 50 is stored as -50, then checked as 50. The record is the one the line keeps, so
   * read() must run again before storing to restore the sign.
   */
  override check(): Refusal | undefined {
    const payment = this.read();
    payment.sum = this.sum;
    const failures = validate(payment);
    if (!failures.length) return undefined;
    return { message: failures.map(({ message }) => message).join('\n'), field: findField(this, failures[0]!.field) };
  }

  protected override build(): void {
    this.method.label = 'סוג תשלום';
    super.build();
  }
}
