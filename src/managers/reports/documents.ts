/*
 * Sends receipts and invoices of students, clients and sponsors. Every method goes through isSent
 * with a key and a function that builds the body; describe makes the part they share, and the
 * method adds the recipients. Most are given a loaded document, while sendInvoiceToClient and
 * sendInvoiceToSponsor load theirs by id and hand it back with the outcome. What is billed comes
 * from itemsOf for incomes, from itemsOfSponsor for sponsors' invoices, and otherwise is a single
 * line with the whole sum.
 */
import { toCents } from '../../core/money';
import { validateEmailFormat } from '../../core/Validation';
import { database } from '../../database/Database';
import type { Income } from '../../model/Income';
import { Invoice } from '../../model/Invoice';
import type { DocumentLink } from '../../model/kinds/DocumentLink';
import type { FinancialDocument } from '../../model/kinds/FinancialDocument';
import type { PersonRole } from '../../model/kinds/PersonRole';
import type { SponsorInvoice } from '../../model/SponsorInvoice';
import type { SponsorReceipt } from '../../model/SponsorReceipt';
import type { StudentInvoice } from '../../model/StudentInvoice';
import type { StudentReceipt } from '../../model/StudentReceipt';
import { confirm } from '../../platform/ui/messageBox';
import { settingsManager } from '../SettingsManager';
import { vatOf } from '../vatOf';
import * as configs from './documentConfigs';
import { dataOf, isExempt } from './gathering';
import type { DocumentContent } from './protocol';
import { isSent, teacherAnd } from './send';

/** `asOriginal` issues the document as "מקור" once more; otherwise one that was issued before is a copy. */
interface Original {
  asOriginal?: boolean;
}

/** A document that the operation loaded itself, for the caller to mark as printed. */
export interface SentRecord<R> {
  /**
   * Can be false although the record is there, because loading comes before sending. Check it
   * before marking the record as printed.
   */
  success: boolean;
  record: R | undefined;
}

type StudentDocument = StudentInvoice | StudentReceipt;

/** What a document is for, line by line. */
type Item = { text: string; sum?: number; quantity?: number; date?: number; name?: string };

/**
 * A sum below zero makes the document a credit: an invoice of -40 with its receipt reads
 * "חשבונית/קבלה זיכוי". A sum of zero does not.
 */
function typeOf(document: FinancialDocument): string {
  const type =
    document instanceof Invoice && document.isInvoiceAndReceipt() ? 'חשבונית/קבלה' : document.getEntryTypeString();
  return document.getSum() < 0 ? `${type} זיכוי` : type;
}

/**
 * Needs an owner whose document is loaded. A missing party gives an empty object, and missing
 * items give one line with the document's sum.
 */
async function describe(
  owner: DocumentLink | Income,
  party: PersonRole | undefined,
  items?: readonly Item[],
): Promise<DocumentContent> {
  const document = owner.getDocument();
  // The number comes after the spread, so it wins over a field of the same name in the data.
  const data: Record<string, unknown> = { ...dataOf(document), number: document.getDocumentNumber() };
  if (document instanceof Invoice) data.vat = await vatOf(document);
  // An empty description falls back on the general text from the settings, just as a missing one
  // does.
  const text = document.description || settingsManager.getUserSetting('invoiceDescription');
  return {
    type: typeOf(document),
    document: data,
    party: party ? dataOf(party) : {},
    items: items ?? [{ text, sum: document.getSum() }],
    isExempt: isExempt(),
    note: settingsManager.getUserSetting('customSignatureLong'),
  };
}

/** The lectures that an income is for, or else the income itself. */
async function itemsOf(income: Income): Promise<readonly Item[]> {
  // An income without billed lectures becomes a single line, with its amount as the quantity.
  const lectures = await database.loadBilledLectures(income.id);
  return lectures.length ? lectures : [{ text: income.description, quantity: income.amount, sum: income.getSum() }];
}

/**
 * What a sponsor is billed for. Of each lesson only the present price is known: where prices have changed since it was
 * billed, the total alone says what was.
 */
async function itemsOfSponsor(invoice: SponsorInvoice): Promise<readonly Item[]> {
  const items = await database.loadBilledItems(invoice.invoiceId);
  // Compared in cents, since decimals do not add up exactly: 0.1 + 0.2 is not 0.3.
  const total = items.reduce((cents, { sum }) => cents + toCents(sum), 0);
  // Two lessons billed at 100 each make 200. If one now costs 120, the items add up to 220, so
  // their sums are left out and the texts stay.
  return total === toCents(invoice.getSum()) ? items : items.map(({ sum, ...item }) => item);
}

/**
 * An empty string stands for a party, person or address that is missing.
 */
const emailOf = (party: PersonRole | undefined) => party?.person?.email ?? '';

/** Receipts and invoices, to the teacher and where asked for also to whom they were issued. */
export const documents = {
  sendFinancialDocumentToStudent(
    document: StudentDocument,
    { sendToStudent = false, asOriginal = false }: Original & { sendToStudent?: boolean } = {},
  ): Promise<boolean> {
    return isSent('studentDocument', async () => ({
      ...(await describe(document, document.student)),
      asOriginal,
      recipients: teacherAnd({ student: sendToStudent && emailOf(document.student) }),
    }));
  },

  /** To this address alone. */
  sendFinancialDocumentsToStudent(sent: readonly StudentDocument[], address: string): Promise<boolean> {
    // Keeps the order in which the documents were given. The recipients are written out without
    // teacherAnd, so the teacher gets no copy.
    return isSent('studentDocuments', async () => ({
      documents: await Promise.all(sent.map((document) => describe(document, document.student))),
      recipients: { student: address },
    }));
  },

  sendFinancialDocumentForIncome(
    income: Income,
    { sendToClient = false, asOriginal = false }: Original & { sendToClient?: boolean } = {},
  ): Promise<boolean> {
    return isSent('incomeDocument', async () => ({
      ...(await describe(income, income.client, await itemsOf(income))),
      asOriginal,
      recipients: teacherAnd({ client: sendToClient && emailOf(income.client) }),
    }));
  },

  /** An invoice for lectures. Asks whether the client gets it too. */
  async sendInvoiceToClient(incomeId: number, { asOriginal = false }: Original = {}): Promise<SentRecord<Income>> {
    // Set inside the function that isSent runs, and kept out here so that it can be returned with
    // the outcome.
    let record: Income | undefined;
    const success = await isSent('clientInvoice', async () => {
      record = await database.loadIncomeByIdAndConfig(incomeId, configs.income);
      // Without a record there is no body to send, and the caller gets a record that is undefined.
      if (!record) return undefined;
      const email = emailOf(record.client);
      // The question is put only when the client's address is valid. It is asked before the body
      // is built, so sending waits for the answer; a no still sends the invoice to the teacher.
      const toClient =
        validateEmailFormat(email) && (await confirm('מסמך אלקטרוני', 'האם לשלוח את החשבונית גם ללקוח?'));
      return {
        ...(await describe(record, record.client, await itemsOf(record))),
        asOriginal,
        recipients: teacherAnd({ client: toClient && email }),
      };
    });
    return { success, record };
  },

  /** The invoice itself with `isDocument`, a demand for its payment without. */
  async sendInvoiceToSponsor(
    sponsorInvoiceId: number,
    {
      sendToSponsor = false,
      isDocument = false,
      asOriginal = false,
    }: Original & { sendToSponsor?: boolean; isDocument?: boolean } = {},
  ): Promise<SentRecord<SponsorInvoice>> {
    let record: SponsorInvoice | undefined;
    // The choice decides both the kind of report and, further down, its heading.
    const success = await isSent(isDocument ? 'sponsorInvoice' : 'paymentDemand', async () => {
      record = await database.loadSponsorInvoiceByIdAndConfig(sponsorInvoiceId, configs.sponsorInvoice);
      if (!record) return undefined;
      const content = await describe(record, record.sponsor, await itemsOfSponsor(record));
      // The type follows the spread and so replaces the one from describe: a demand puts its own
      // words before the name of the invoice.
      return {
        ...content,
        type: isDocument ? content.type : `דרישה לתשלום של ${content.type}`,
        asOriginal,
        recipients: teacherAnd({ sponsor: sendToSponsor && emailOf(record.sponsor) }),
      };
    });
    return { success, record };
  },

  sendReceiptToSponsor(
    receipt: SponsorReceipt,
    { sendToSponsor = false, asOriginal = false }: Original & { sendToSponsor?: boolean } = {},
  ): Promise<boolean> {
    // No items are passed, so the receipt shows one line with its description and its whole sum.
    return isSent('sponsorReceipt', async () => ({
      ...(await describe(receipt, receipt.sponsor)),
      asOriginal,
      recipients: teacherAnd({ sponsor: sendToSponsor && emailOf(receipt.sponsor) }),
    }));
  },
};
