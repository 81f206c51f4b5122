import { service } from '../../core/services';
import type { Receipt } from '../Receipt';
import { EntryOwner } from './EntryItem';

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

  /** Of two documents with the same date, both have it. */
  async hasLatestDate(): Promise<boolean> {
    const latest = await this.getLatestDateOfSeries();
    return !latest || this.getStartDate() >= latest;
  }

  /** Numbers follow dates, and of two with the same date the second would take the number of the first. */
  async isLatestOfSeries(): Promise<boolean> {
    return (await this.hasLatestDate()) && service('Database').isLatestDocument(this.modelClass.table, this.id);
  }

  async canBeCancelled(): Promise<boolean> {
    return !this.isCancelled() && !this.isPrinted() && this.hasLatestDate();
  }
}
