import type { Invoice } from '../Invoice';
import { DocumentLink } from './DocumentLink';
import { loaded } from './EntryItem';

/** What sponsors' and clients' invoices have in common: they are issued without a receipt. */
export abstract class InvoiceLink extends DocumentLink {
  declare invoice?: Invoice;

  getDocument(): Invoice {
    return loaded(this, this.invoice, 'invoice');
  }

  getInvoiceNumber(): string {
    return this.getDocument().getDocumentNumber();
  }

  getReceiptId(): number {
    return this.getDocument().receiptId;
  }

  getInvoiceId(): number {
    return this.getDocument().id;
  }

  getShortEntryTypeString(): string {
    return this.getDocument().isInvoiceAndReceipt() ? 'ח/ק' : 'ח';
  }
}
