/*
 * Passes questions about sum, printing and cancelling on to the receipt or invoice that a subclass
 * supplies through getDocument. The entry is the document's own, so changing it through the link
 * changes the document.
 */
import type { Entry } from '../Entry';
import type { Receipt } from '../Receipt';
import type { FinancialDocument } from './FinancialDocument';
import { MoneyMoment } from './MoneyMoment';

/** Names whom a receipt or an invoice is for, and answers in the document's place. */
export abstract class DocumentLink extends MoneyMoment {
  abstract getDocument(): FinancialDocument;

  getEntry(): Entry {
    return this.getDocument().getEntry();
  }

  getReceipt(): Receipt | undefined {
    return this.getDocument().getReceipt();
  }

  getSum(): number {
    return this.getDocument().getSum();
  }

  getPrice(): number {
    return this.getSum();
  }

  /**
   * Stays 1 for credit documents, because the price carries the sign: a completed receipt of -150
   * moves the balance by -150.
   */
  getImpactOnBalance(): 0 | 1 {
    return this.getEntry().isCompleteOrCancelledCharged() ? 1 : 0;
  }

  canEntryBeCancelled(): Promise<boolean> {
    return this.getDocument().canBeCancelled();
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
