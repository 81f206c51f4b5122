import type { Income } from '../../model/Income';
import type { SponsorInvoice } from '../../model/SponsorInvoice';
import type { SponsorReceipt } from '../../model/SponsorReceipt';
import type { StudentInvoice } from '../../model/StudentInvoice';
import type { StudentReceipt } from '../../model/StudentReceipt';
import { notYet } from './notYet';

/** `asOriginal` issues the document as "מקור" once more; otherwise one that was issued before is a copy. */
interface Original {
  asOriginal?: boolean;
}

/** A document that the operation loaded itself, for the caller to mark as printed. */
export interface SentRecord<R> {
  success: boolean;
  record: R | undefined;
}

/** Receipts and invoices, to the teacher and where asked for also to whom they were issued. */
export const documents = {
  sendFinancialDocumentToStudent: notYet<
    [document: StudentInvoice | StudentReceipt, options?: Original & { sendToStudent?: boolean }],
    boolean
  >(),
  /** To this address alone. */
  sendFinancialDocumentsToStudent: notYet<
    [documents: readonly (StudentInvoice | StudentReceipt)[], address: string],
    boolean
  >(),
  sendFinancialDocumentForIncome: notYet<[income: Income, options?: Original & { sendToClient?: boolean }], boolean>(),
  /** An invoice for lectures. Asks whether the client gets it too. */
  sendInvoiceToClient: notYet<[incomeId: number, options?: Original], SentRecord<Income>>(),
  /** The invoice itself with `isDocument`, a demand for its payment without. */
  sendInvoiceToSponsor: notYet<
    [sponsorInvoiceId: number, options?: Original & { sendToSponsor?: boolean; isDocument?: boolean }],
    SentRecord<SponsorInvoice>
  >(),
  sendReceiptToSponsor: notYet<[receipt: SponsorReceipt, options?: Original & { sendToSponsor?: boolean }], boolean>(),
};
