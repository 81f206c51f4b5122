/*
 * Models a receipt: its sum, its number and the payment lines of six kinds that belong to it. The
 * number is not among the stored fields; it comes with loading and then joins the data that
 * `getData` gives out. The payment texts and the check for a charged card read the payment stores,
 * so these have to be loaded first, which is what `WITH_PAYMENTS` is for. `describeForDaily`
 * builds the line for the day, and a sponsor's receipt reuses it with the sponsor's name put in.
 */
import { service } from '../core/services';
import { hasMany, hasOne } from '../data/associations';
import { float, int, text } from '../data/fields';
import { record } from '../data/Model';
import { loadRecord } from '../data/records';
import type { RecordStore } from '../platform/RecordStore';
import type { Sql } from '../platform/sqlite/Connection';
import { AppPayment } from './AppPayment';
import { BarterPayment } from './BarterPayment';
import { CashPayment } from './CashPayment';
import { ChequePayment } from './ChequePayment';
import { CreditPayment } from './CreditPayment';
import { Entry } from './Entry';
import { FinancialDocument } from './kinds/FinancialDocument';
import { TransferPayment } from './TransferPayment';

export class Receipt extends record(
  'Receipt',
  'receipts',
  {
    entryId: int(),
    originalPrinted: int(),
    readonly_sum: float(),
    legacy_receiptNumber: text(),
    manualNumber: text(),
    description: text(),
  },
  FinancialDocument,
) {
  static readonly computed = { loadReceiptNumber: true };

  /**
   * The `property` texts must match the stores declared below letter for letter, lower case
   * included, since the methods read the payments under those names.
   */
  static readonly associations = {
    entry: hasOne(() => Entry, 'entryId'),
    cashPayment: hasMany(() => CashPayment, 'receiptId', { property: 'cashpayments' }),
    creditPayment: hasMany(() => CreditPayment, 'receiptId', { property: 'creditpayments' }),
    transferPayment: hasMany(() => TransferPayment, 'receiptId', { property: 'transferpayments' }),
    chequePayment: hasMany(() => ChequePayment, 'receiptId', { property: 'chequepayments' }),
    appPayment: hasMany(() => AppPayment, 'receiptId', { property: 'apppayments' }),
    barterPayment: hasMany(() => BarterPayment, 'receiptId', { property: 'barterpayments' }),
  };
  /** Brings the payments along where a load names these among its associations. */
  static readonly WITH_PAYMENTS = {
    cashPayment: {},
    creditPayment: {},
    transferPayment: {},
    chequePayment: {},
    appPayment: {},
    barterPayment: {},
  };
  /**
   * `declare` gives just the type and creates no field; a real class field could reset to
   * undefined what the base class has set up.
   */
  declare cashpayments: RecordStore<CashPayment>;
  declare creditpayments: RecordStore<CreditPayment>;
  declare transferpayments: RecordStore<TransferPayment>;
  declare chequepayments: RecordStore<ChequePayment>;
  declare apppayments: RecordStore<AppPayment>;
  declare barterpayments: RecordStore<BarterPayment>;

  /** Its place among all receipts, once loaded. */
  declare receiptNumber?: number;

  /** Loads a receipt with its number. */
  static load(id: number, sql: Sql = service('Database')): Promise<Receipt | undefined> {
    return loadRecord(sql, Receipt, id);
  }

  override getData(associated = false): Record<string, unknown> {
    // Added by hand because the number is not among the fields given to `record`; it is undefined
    // until loaded.
    return { ...super.getData(associated), receiptNumber: this.receiptNumber };
  }

  getSum(): number {
    return this.readonly_sum;
  }

  getReceipt(): this {
    return this;
  }

  getDocumentNumber(): string {
    // A legacy number wins. Without one the loaded number is used, and while that is missing the
    // result is an empty string and not "undefined".
    return this.legacy_receiptNumber || String(this.receiptNumber ?? '');
  }

  getLatestDateOfSeries(): Promise<Date | undefined> {
    return service('ReceiptsManager').getLatestReceiptDate();
  }

  toStringForDaily(): string {
    return this.describeForDaily();
  }

  /** `details` go between the receipt's number and its sum. */
  describeForDaily(details = ''): string {
    // The sign becomes a word: a sum of -150 reads as a credit of 150₪, while a sum of 150 gets no
    // extra word.
    const credit = this.readonly_sum < 0 ? ' זיכוי' : '';
    return `קבלה${credit} מס' ${this.receiptNumber ?? ''}${details}, ${Math.abs(this.readonly_sum)}₪`;
  }

  getEntryTypeString(): string {
    return 'קבלה';
  }

  getEntryTypeShortString(): string {
    return this.readonly_sum > 0 ? 'קב.' : 'קב.-ז';
  }

  /** Whether it records what a card was charged. */
  hasChargedCard(): boolean {
    return this.creditpayments.records.some(({ isPaymentClearing }) => isPaymentClearing === 1);
  }

  /** How it was paid: a word for each payment line. */
  getPaymentsTextForCalendar(): string {
    // Gives one word per line, grouped by kind: two cash lines and a cheque give the cash word
    // twice, then the cheque word.
    return [
      ...this.cashpayments.records.map(() => 'מזומן'),
      ...this.chequepayments.records.map(() => "צ'ק"),
      ...this.creditpayments.records.map((line) => (line.isPaymentClearing ? 'סליקה' : 'כרטיס אשראי')),
      ...this.transferpayments.records.map(() => 'העברה בנקאית'),
      ...this.apppayments.records.map(() => 'אפליקציה'),
      ...this.barterpayments.records.map(() => 'ברטר'),
    ].join(', ');
  }

  getPaymentsTextWithNumber(): string {
    return `${this.getPaymentsTextForCalendar()} (${this.getDocumentNumber()})`;
  }
}
