import { IN_PERIOD, IS_DONE, isChosen } from '../fragments';

/** An income's or expense's own entry has the date of its document. */
const throughItem = (table: 'incomes' | 'expenses', links: string, link: 'incomeId' | 'expenseId') => ({
  invoices: `entries CROSS JOIN ${table} AS owner ON owner.entryId = entries.rowid
    CROSS JOIN ${links}Invoices AS links ON links.${link} = owner.rowid CROSS JOIN invoices ON invoices.rowid = links.invoiceId`,
  receipts: `entries CROSS JOIN ${table} AS owner ON owner.entryId = entries.rowid
    CROSS JOIN ${links}Receipts AS links ON links.${link} = owner.rowid
    CROSS JOIN receipts ON receipts.rowid = links.receiptId AND ${IS_ALONE}`,
});

/** A receipt that an invoice carries is one document with it, also where the receipt was there first. */
export const IS_ALONE = 'NOT EXISTS (SELECT 1 FROM invoices AS carrying WHERE carrying.receiptId = receipts.rowid)';

const ofParty = (party: 'student' | 'sponsor') => ({
  invoices: `entries CROSS JOIN invoices ON invoices.entryId = entries.rowid
    CROSS JOIN ${party}Invoices AS owner ON owner.invoiceId = invoices.rowid`,
  receipts: `entries CROSS JOIN receipts ON receipts.entryId = entries.rowid AND ${IS_ALONE}
    CROSS JOIN ${party}Receipts AS owner ON owner.receiptId = receipts.rowid`,
});

/**
 * From where each kind of document is read, its date first (CROSS keeps that order): the entry, the invoice or receipt,
 * and `owner`, which says whose it is.
 */
export const documentsOf = {
  student: ofParty('student'),
  sponsor: ofParty('sponsor'),
  income: throughItem('incomes', 'income', 'incomeId'),
  expense: throughItem('expenses', 'expense', 'expenseId'),
  client: {
    invoices: `clientInvoices AS owner JOIN invoices ON invoices.rowid = owner.invoiceId
      JOIN entries ON entries.rowid = invoices.entryId`,
  },
};

/** Expenses with the one document that each has, an invoice or a receipt. */
export const EXPENSES_WITH_DOCUMENT = `entries CROSS JOIN expenses AS owner ON owner.entryId = entries.rowid
  LEFT JOIN expenseInvoices ON expenseInvoices.expenseId = owner.rowid
  LEFT JOIN invoices ON invoices.rowid = expenseInvoices.invoiceId
  LEFT JOIN expenseReceipts ON expenseReceipts.expenseId = owner.rowid
  LEFT JOIN receipts ON receipts.rowid = expenseReceipts.receiptId`;

/** For documents of students and incomes: those of the vehicles and teachers that a user chose. */
export const OF_CHOSEN = `AND ${isChosen('owner.vehicleId', '?3')} AND ${isChosen('owner.teacherId', '?4')}`;

/** What was issued in a period, with the `people` row of the one it is for or from. */
export const issuedIn = (source: string, party: string, partyId: string) => `FROM ${source}
  LEFT JOIN ${party} AS party ON party.rowid = owner.${partyId}
  LEFT JOIN people ON people.rowid = party.personId
  WHERE ${IN_PERIOD} AND ${IS_DONE}`;
