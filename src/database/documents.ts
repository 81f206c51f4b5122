/**
 * From where each kind of document is read, its date first (CROSS keeps that order): the entry, the invoice or receipt, and `owner`, which says
 * whose it is. An income's or expense's own entry has the date of its document.
 */
const throughItem = (table: 'incomes' | 'expenses', links: string, link: 'incomeId' | 'expenseId') => ({
  invoices: `entries CROSS JOIN ${table} AS owner ON owner.entryId = entries.rowid
    CROSS JOIN ${links}Invoices AS links ON links.${link} = owner.rowid CROSS JOIN invoices ON invoices.rowid = links.invoiceId`,
  receipts: `entries CROSS JOIN ${table} AS owner ON owner.entryId = entries.rowid
    CROSS JOIN ${links}Receipts AS links ON links.${link} = owner.rowid CROSS JOIN receipts ON receipts.rowid = links.receiptId`,
});

const ofParty = (party: 'student' | 'sponsor') => ({
  invoices: `entries CROSS JOIN invoices ON invoices.entryId = entries.rowid
    CROSS JOIN ${party}Invoices AS owner ON owner.invoiceId = invoices.rowid`,
  receipts: `entries CROSS JOIN receipts ON receipts.entryId = entries.rowid
    CROSS JOIN ${party}Receipts AS owner ON owner.receiptId = receipts.rowid`,
});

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

/** An entry that took place, or a document that was issued. */
export const IS_DONE = 'entries.status = 2 AND entries.isDeleted IS NOT 1';

/** The driving test was passed. The sign keeps the index on results away, which finds every student's tests. */
export const PASSED = 'tests.isInternal = 0 AND +tests.passed = 1';

/** What a student entry costs. A price of -1 is none, but a charge of -1 is a discount. */
export const PRICE = `iif(
  price = -1 AND NOT EXISTS (SELECT 1 FROM charges WHERE charges.studentEntryId = studentEntries.rowid),
  0, coalesce(price, 0))`;

/** The date lies in the period of the first two values, both ends included. */
export const IN_PERIOD = 'entries.start BETWEEN ?1 AND ?2';

/** The id is in the list that is bound there; the 0 that stands for "all" in a prompt's answer is none. */
export const isAmong = (id: string, mark: string) => `${id} IN (SELECT value FROM json_each(${mark}) WHERE value > 0)`;

/** The student entries of one kind, beginning with their dates. */
export const entriesWith = (table: 'lessons' | 'tests' | 'theories' | 'charges') =>
  `entries CROSS JOIN studentEntries ON studentEntries.entryId = entries.rowid
  CROSS JOIN ${table} ON ${table}.studentEntryId = studentEntries.rowid`;
