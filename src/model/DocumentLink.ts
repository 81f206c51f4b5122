import type { Entry } from './Entry';
import { EntryItem } from './EntryItem';
import type { FinancialDocument } from './FinancialDocument';

/** Names whom a receipt or an invoice is for, and answers in the document's place. */
export abstract class DocumentLink extends EntryItem {
  abstract getDocument(): FinancialDocument;

  getEntry(): Entry {
    return this.getDocument().getEntry();
  }

  getSum(): number {
    return this.getDocument().getSum();
  }

  getPrice(): number {
    return this.getSum();
  }

  isPrinted(): boolean {
    return this.getDocument().isPrinted();
  }

  setPrinted(): void {
    this.getDocument().setPrinted();
  }

  toStringForCard(): string {
    return `${this.getEntry().dateStringForCard()} ${this.getDocument().getEntryTypeString()}`;
  }
}
