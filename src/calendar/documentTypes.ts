import { invoicesManager } from '../managers/InvoicesManager';
import { receiptsManager } from '../managers/ReceiptsManager';
import { settingsManager } from '../managers/SettingsManager';
import { isPhone } from '../platform/phone/device';
import { askInPanel } from '../platform/ui/askInPanel';
import { create } from '../platform/ui/Component';
import { SelectionPanel } from '../platform/ui/pickers/SelectionPanel';
import type { DocumentRequest } from './entryCreation';

/** A financial document whose student is still to be chosen. */
export type PendingDocument = Pick<DocumentRequest, 'kind' | 'dateTime' | 'isCredit'>;

const documents: Readonly<Record<string, Omit<PendingDocument, 'dateTime'>>> = {
  'חשבונית/קבלה': { kind: 'invoiceAndReceipt' },
  חשבונית: { kind: 'invoice' },
  קבלה: { kind: 'receipt' },
  'חש/קב זיכוי': { kind: 'invoiceAndReceipt', isCredit: true },
  'חש. זיכוי': { kind: 'invoice', isCredit: true },
  'קב. זיכוי': { kind: 'receipt', isCredit: true },
};

/** A business exempt from VAT writes receipts only. */
const isExempt = () => settingsManager.getUserSetting('exemptBusiness') === 1;

/**
 * What the school writes for most payments, dated after the latest one of its kind: with the date that is paid for
 * where that is still free, else now.
 */
export async function getUsualDocument(paidFor?: Date): Promise<PendingDocument> {
  const latest = await (isExempt()
    ? receiptsManager.getLatestReceiptDate()
    : invoicesManager.getLatestInvoiceAndReceiptDate());
  const now = new Date();
  const next = latest && now < latest ? new Date(latest.getTime() + 60_000) : now;
  const isFree = paidFor && paidFor < now && !(latest && paidFor <= latest);
  return { kind: isExempt() ? 'receipt' : 'invoiceAndReceipt', dateTime: isFree ? paidFor : next };
}

/** Offers all the documents that the school may write. */
export function chooseDocument(beside?: Element): Promise<PendingDocument | undefined> {
  const makePanel = (answer: (document: PendingDocument) => void) =>
    create(SelectionPanel, {
      ariaLabel: 'סוג תקבול',
      width: isPhone() ? '16em' : '20em',
      items: Object.entries(documents)
        .filter(([, { kind }]) => kind === 'receipt' || !isExempt())
        .map(([text]) => ({ name: text, text })),
      onItemSelected: (name) => answer({ ...documents[name]!, dateTime: new Date() }),
    });
  return askInPanel(makePanel, beside);
}
