/*
 * Holds an invoice and answers for it as a financial document. A receiptId above 0 makes it an
 * invoice-receipt, and that one test picks the legacy number field, the series and much of the
 * wording. The invoice number is not among the stored fields: a load fills it in, so texts built
 * earlier show an empty number. A negative sum marks a credit, which the texts express in words
 * while showing the sum without its sign.
 */
import { service } from '../core/services';
import { hasOne } from '../data/associations';
import { float, int, text } from '../data/fields';
import { record } from '../data/Model';
import { loadRecord } from '../data/records';
import type { Sql } from '../platform/sqlite/Connection';
import { Entry } from './Entry';
import { FinancialDocument } from './kinds/FinancialDocument';
import { Receipt } from './Receipt';

export class Invoice extends record(
  'Invoice',
  'invoices',
  {
    entryId: int(),
    sum: float(),
    originalPrinted: int(),
    receiptId: int(),
    isZeroVat: int(),
    legacy_invoiceNumber: text(),
    legacy_invoiceAndReceiptNumber: text(),
    manualNumber: text(),
    description: text(),
  },
  FinancialDocument,
) {
  static readonly computed = { loadInvoiceNumber: true };

  static readonly associations = {
    entry: hasOne(() => Entry, 'entryId'),
    receipt: hasOne(() => Receipt, 'receiptId'),
  };
  /**
   * Can be missing even when receiptId is set, so the methods below read it with optional
   * chaining.
   */
  declare receipt?: Receipt;

  /** Its place in its series, once loaded. */
  declare invoiceNumber?: number;
  /** The VAT rate on its date as a fraction, where a load asked for it. */
  declare vat?: number;

  /** Loads an invoice with its number. */
  static load(id: number, sql: Sql = service('Database')): Promise<Invoice | undefined> {
    // A caller that already holds a connection can pass it as sql; otherwise the Database service
    // is used.
    return loadRecord(sql, Invoice, id);
  }

  override getData(associated = false): Record<string, unknown> {
    // invoiceNumber and vat are not in the field list above, so they are added by hand; either may
    // be undefined.
    return { ...super.getData(associated), invoiceNumber: this.invoiceNumber, vat: this.vat };
  }

  /** An invoice with a receipt is one document, in a series of its own. */
  isInvoiceAndReceipt(): boolean {
    return this.receiptId > 0;
  }

  getSum(): number {
    return this.sum;
  }

  getReceipt(): Receipt | undefined {
    return this.receipt;
  }

  getReceiptId(): number {
    return this.receiptId;
  }

  getInvoiceId(): number {
    return this.id;
  }

  getDocumentNumber(): string {
    const legacyNumber = this.isInvoiceAndReceipt() ? this.legacy_invoiceAndReceiptNumber : this.legacy_invoiceNumber;
    // A legacy number wins over the loaded one. An empty legacy text falls through because of ||,
    // so '' with invoiceNumber 17 gives '17', and with no number loaded the result is ''.
    return legacyNumber || String(this.invoiceNumber ?? '');
  }

  getLatestDateOfSeries(): Promise<Date | undefined> {
    // Two flags choose the series: whether there is a receipt, and whether the sum is 0 or less.
    // An invoice of 200 without a receipt asks with false and false.
    return service('InvoicesManager').getLatestDocumentDate(this.isInvoiceAndReceipt(), this.sum <= 0);
  }

  override setPrinted(): void {
    super.setPrinted();
    // An invoice-receipt is one document, so its receipt has to carry the same mark; without a
    // receipt only the invoice changes.
    this.receipt?.setPrinted();
  }

  toStringForDaily(): string {
    return this.describeForDaily(String(this.invoiceNumber ?? ''));
  }

  /** `details` go between the document's number and its sum. */
  describeForDaily(documentNumber: string, details = ''): string {
    const receipt = this.isInvoiceAndReceipt() ? '/קבלה' : '';
    const credit = this.sum < 0 ? ' זיכוי' : '';
    // The word for credit already carries the sign, so a sum of -100 is written as 100.
    return `חשבונית ${receipt}${credit} מס' ${documentNumber}${details}, ${Math.abs(this.sum)}₪`;
  }

  getEntryTypeString(): string {
    return 'חשבונית';
  }

  getEntryTypeStringForStudentCard(): string {
    return `חשבונית  ${this.legacy_invoiceNumber || (this.invoiceNumber ?? '')}`;
  }

  getEntryTypeShortString(): string {
    return `חש${this.isInvoiceAndReceipt() ? '/קב' : '.'}${this.sum > 0 ? '' : '-ז'}`;
  }

  getPaymentsTextWithNumber(): string {
    // Without a receipt nothing has been paid through this document, so the word for invoice takes
    // the place of the payments. If the receipt is set but not loaded, only the number in brackets
    // is left.
    const payments = this.isInvoiceAndReceipt() ? (this.receipt?.getPaymentsTextForCalendar() ?? '') : 'חשבונית';
    return `${payments} (${this.getDocumentNumber()})`;
  }
}
