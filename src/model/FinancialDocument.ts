import { EntryOwner } from './EntryItem';
import type { Receipt } from './Receipt';

/** What receipts and invoices have in common. Neither knows whom it is for: the records that name it do. */
export abstract class FinancialDocument extends EntryOwner {
  declare originalPrinted: number;
  declare description: string;
  declare manualNumber: string;

  /** The receipt, or that of an invoice-receipt. */
  abstract getReceipt(): Receipt | undefined;
  abstract getSum(): number;
  /** The number that people see. */
  abstract getDocumentNumber(): string;
  abstract toStringForDaily(): string;
  abstract getEntryTypeString(): string;
  abstract getEntryTypeShortString(): string;
  /** How it was paid, if it was, and its number in brackets. */
  abstract getPaymentsTextWithNumber(): string;
  abstract getLatestDateOfSeries(): Promise<Date | undefined>;

  isPrinted(): boolean {
    return this.originalPrinted !== 0;
  }

  setPrinted(): void {
    this.originalPrinted = 1;
  }

  /** Numbers follow dates, so only the latest document of a series can go without leaving a gap. */
  async isLatestOfSeries(): Promise<boolean> {
    const latest = await this.getLatestDateOfSeries();
    return !latest || this.getStartDate() >= latest;
  }

  async canBeCancelled(): Promise<boolean> {
    return !this.isCancelled() && !this.isPrinted() && this.isLatestOfSeries();
  }
}
