import type { Entry } from '../model/Entry';
import type { Expense } from '../model/Expense';
import type { Income } from '../model/Income';
import type { Invoice } from '../model/Invoice';

/** The invoice behind an income or expense, if there is one, and every entry held that shares their fate. */
export function documentOf(item: Income | Expense): { invoice: Invoice | undefined; entries: (Entry | undefined)[] } {
  const [invoices, receipts] =
    'incomeInvoices' in item
      ? [item.incomeInvoices, item.incomeReceipts]
      : [item.expenseInvoices, item.expenseReceipts];
  const invoice = invoices.first()?.invoice;
  const receipt = invoice ? invoice.receipt : receipts.first()?.receipt;
  return { invoice, entries: [item.getEntry(), invoice?.entry, receipt?.entry] };
}
