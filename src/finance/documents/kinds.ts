import type { Neighbours } from '../../entries/documentDate';
import { invoicesManager } from '../../managers/InvoicesManager';
import { receiptsManager } from '../../managers/ReceiptsManager';

/** What a document is. This decides in which series it is numbered and dated. */
export interface DocumentKind {
  isInvoice: boolean;
  /** An invoice with its payment is one document. Receipts have theirs by nature. */
  hasPayments: boolean;
  /** Pays back: its sums are stored below 0, but shown and typed above. */
  isCredit: boolean;
}

/** How the screen is titled, and what the number of the document before a new one is called. */
export function namesOf({ isInvoice, hasPayments, isCredit }: DocumentKind): { title: string; previous: string } {
  if (!isInvoice) return isCredit ? { title: 'קב. זיכוי', previous: 'קב ז.' } : { title: 'קבלה', previous: 'קב. ' };
  if (hasPayments) {
    return isCredit ? { title: 'חב/קב זיכוי', previous: 'חש/קב ז.' } : { title: 'חשבונית/קבלה', previous: 'חש/קב' };
  }
  return isCredit ? { title: 'חש. זיכוי', previous: 'חש.ז' } : { title: 'חשבונית', previous: 'חש. ' };
}

export function loadLatestNumber({ isInvoice, hasPayments, isCredit }: DocumentKind): Promise<number> {
  return isInvoice
    ? invoicesManager.loadLatestDocumentNumber(isCredit, hasPayments)
    : receiptsManager.loadLatestDocumentNumber();
}

/** The dates between which a stored document may move, by its start in seconds; or the latest, which a new one follows. */
export async function loadNeighbours(
  { isInvoice, hasPayments, isCredit }: DocumentKind,
  start?: number,
): Promise<Neighbours> {
  const series = [hasPayments, isCredit] as const;
  if (start === undefined) {
    return {
      latest: await (isInvoice
        ? invoicesManager.getLatestDocumentDate(...series)
        : receiptsManager.getLatestReceiptDate()),
    };
  }
  if (!isInvoice) {
    return {
      before: await receiptsManager.getBeforeReceiptDate(start),
      after: await receiptsManager.getAfterReceiptDate(start),
    };
  }
  return {
    before: await invoicesManager.getBeforeDocumentDate(start, ...series),
    after: await invoicesManager.getAfterDocumentDate(start, ...series),
  };
}
