/*
 * Lays out receipts, invoices and invoice-receipts as lines of text. The two exported functions
 * take the document from a student's link or a client's income and choose the labels, the way
 * dates are written and what follows a receipt. Both hand these to one shared layout, which adds
 * the title, the payments and the tax lines between the common opening and closing. The result is
 * in reading order.
 */
import { roundToCents } from '../../core/money';
import type { Income } from '../../model/Income';
import { Invoice } from '../../model/Invoice';
import type { FinancialDocument } from '../../model/kinds/FinancialDocument';
import type { PersonRole } from '../../model/kinds/PersonRole';
import type { StudentInvoice } from '../../model/StudentInvoice';
import type { StudentReceipt } from '../../model/StudentReceipt';
import { settingsManager } from '../SettingsManager';
import { vatOf } from '../vatOf';
import { DASHES } from './paper';
import { closing, opening, type WriteDay, writeBothDays, writeDay } from './parts';
import { paymentLines, shekels } from './payments';

interface Layout {
  party: PersonRole | undefined;
  /** What the party's number is called. */
  idLabel: string;
  /** What the document is for. */
  purpose: string;
  /** Stands below the payments of a receipt, and without them where it pays back. */
  afterReceipt: readonly string[];
  /**
   * Used for each date on the document, including those of cheques, so that they all look alike.
   */
  write: WriteDay;
  asOriginal: boolean;
}

/**
 * An unprinted document is marked מקור in any case; a printed one is marked העתק unless the
 * original is asked for. A negative sum adds זיכוי to the kind.
 */
function titleOf(document: FinancialDocument, asOriginal: boolean): string {
  const kind = document instanceof Invoice ? `חשבונית מס${document.isInvoiceAndReceipt() ? ' קבלה' : ''}` : 'קבלה';
  const mark = document.isPrinted() && !asOriginal ? 'העתק' : 'מקור';
  return `מספר ${kind}${document.getSum() < 0 ? ' זיכוי' : ''}: ${document.getDocumentNumber()} ${mark}`;
}

async function vatLines(invoice: Invoice): Promise<string[]> {
  // The rate is a fraction that belongs to this invoice, such as 0.18.
  const vat = await vatOf(invoice);
  const sum = Math.abs(invoice.sum);
  // The sum includes the tax. For 100 at 0.18 this gives 84.75, and the tax is what remains,
  // 15.25, so the two printed amounts add up to the total.
  const beforeVat = roundToCents(sum / (1 + vat));
  return [
    `סה"כ לפני מע"מ: ${shekels(beforeVat.toFixed(2))}`,
    `מע"מ ${roundToCents(vat * 100)}%: ${shekels((sum - beforeVat).toFixed(2))}`,
    `סה"כ: ${shekels(sum.toFixed(2))}`,
  ];
}

async function layOut(document: FinancialDocument, layout: Layout): Promise<string> {
  const { party, idLabel, purpose, afterReceipt, write, asOriginal } = layout;
  const { start, comment } = document.getEntry();
  // Without a party or its person the names stay empty and the number is 0, so the document can
  // still be laid out.
  const { firstName = '', lastName = '', idNum = 0 } = party?.person ?? {};
  const day = write(start);
  const isInvoice = document instanceof Invoice;
  const receipt = document.getReceipt();
  // An invoice without a receipt has no payments. Those found are printed only when the document's
  // sum is above zero, together with the purpose.
  const received = receipt ? paymentLines(receipt, day, write) : [];
  const lines = [
    ...(await opening(write)),
    `תאריך מסמך: ${day}`,
    titleOf(document, asOriginal),
    `לכבוד: ${firstName} ${lastName}`,
    `${idLabel}: ${idNum}`,
    ...(document.getSum() > 0 ? [`עבור: ${purpose}`, ...received, ...(isInvoice && receipt ? [DASHES] : [])] : []),
    ...(isInvoice ? await vatLines(document) : afterReceipt),
    ...(comment ? ['', `הערה: ${comment}`] : []),
    '',
    'חתימה:',
    '',
    '',
    settingsManager.getUserSetting('customSignatureShort'),
    ...closing(),
  ];
  return lines.join('\n');
}

/** A receipt, an invoice or an invoice-receipt of a student, as people read it. */
export function studentDocument(link: StudentInvoice | StudentReceipt, asOriginal: boolean): Promise<string> {
  const document = link.getDocument();
  return layOut(document, {
    party: link.student,
    idLabel: 'ת.ז.',
    purpose: document.description || 'לימוד נהיגה',
    afterReceipt: document.getSum() > 0 ? ['', document.getEntry().comment] : [],
    write: writeBothDays,
    asOriginal,
  });
}

/** The document of a client's income. */
export function incomeDocument(income: Income, asOriginal: boolean): Promise<string> {
  const document = income.getDocument();
  // A receipt that pays back shows no payments, so its total is added here with the sign turned:
  // -50 is printed as 50.
  const sum = document.getSum();
  return layOut(document, {
    party: income.client,
    idLabel: 'ת.ז./ח.פ.',
    purpose: income.description,
    afterReceipt: sum < 0 ? [DASHES, `סה"כ: ${shekels(-sum)}`] : [],
    write: writeDay,
    asOriginal,
  });
}
