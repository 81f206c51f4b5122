import type { Entry } from '../model/Entry';
import type { Expense } from '../model/Expense';
import type { Income } from '../model/Income';

/** Every entry that an income or expense holds and that shares its fate: its own and those of its documents. */
export function entriesOf(item: Income | Expense): (Entry | undefined)[] {
  const [invoices, receipts] =
    'incomeInvoices' in item
      ? [item.incomeInvoices, item.incomeReceipts]
      : [item.expenseInvoices, item.expenseReceipts];
  const invoice = invoices.first()?.invoice;
  const receipt = invoice ? invoice.receipt : receipts.first()?.receipt;
  return [item.getEntry(), invoice?.entry, receipt?.entry];
}
