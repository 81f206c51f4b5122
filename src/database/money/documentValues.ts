import { provide } from '../../core/services';
import type { DocumentValues } from '../../data/records';
import { Invoice } from '../../model/Invoice';
import { Receipt } from '../../model/Receipt';
import { numbersOf } from './documentSeries';
import { VAT, vatAt } from './vat';

/** Suppliers' invoices whose VAT may be claimed, also where the type of the expense was exempt when they were entered. */
const CLAIMABLE = `
  SELECT invoiceId FROM expenseInvoices JOIN expenses ON expenses.rowid = expenseId
  JOIN expenseTypesVats AS shares ON shares.expenseTypeId = expenses.expenseTypeId
    AND shares.percentage > 0 AND shares.isDeleted IS NOT 1`;

const VATS = `
  SELECT invoices.rowid,
    iif(invoices.isZeroVat = 1 AND invoices.rowid IN (${CLAIMABLE}), ${vatAt('entries.start')}, ${VAT})
  FROM invoices JOIN entries ON entries.rowid = invoices.entryId
  WHERE invoices.rowid IN (SELECT value FROM json_each(?))`;

/** Each kind of value comes with one question for all documents. What a supplier issued has no number of ours. */
export const documentValues: DocumentValues = provide('DocumentValues', {
  async fill(documents, { loadReceiptNumber, loadInvoiceNumber, loadVat }, sql) {
    const receipts = documents.filter((document) => document instanceof Receipt);
    const invoices = documents.filter((document) => document instanceof Invoice);
    const invoiceIds = invoices.map(({ id }) => id);

    if (loadReceiptNumber && receipts.length) {
      const numbers = await numbersOf(
        sql,
        'receipts',
        receipts.map(({ id }) => id),
      );
      for (const receipt of receipts) receipt.receiptNumber = numbers.get(receipt.id);
    }
    if (loadInvoiceNumber && invoices.length) {
      const numbers = await numbersOf(sql, 'invoices', invoiceIds);
      for (const invoice of invoices) invoice.invoiceNumber = numbers.get(invoice.id);
    }
    if (loadVat && invoices.length) {
      const rates = new Map((await sql.query(VATS, [invoiceIds])).rows as [number, number][]);
      for (const invoice of invoices) invoice.vat ??= rates.get(invoice.id) ?? 0;
    }
  },
});
