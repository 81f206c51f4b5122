import type { Expense } from './Expense';
import type { Income } from './Income';
import type { StudentInvoice } from './StudentInvoice';
import type { StudentReceipt } from './StudentReceipt';
import type { ItemManager } from './services';

export interface ReceiptsForRecords extends ItemManager<StudentReceipt> {
  /** Nothing while there is no receipt. */
  getLatestReceiptDate(): Promise<Date | undefined>;
}

export interface InvoicesForRecords extends ItemManager<StudentInvoice> {
  /** The date of the latest document in one of the three series; nothing while that is empty. */
  getLatestDocumentDate(isInvoiceAndReceipt: boolean, isCredit: boolean): Promise<Date | undefined>;
}

declare module '../core/services' {
  interface Services {
    ReceiptsManager: ReceiptsForRecords;
    InvoicesManager: InvoicesForRecords;
    IncomesManager: ItemManager<Income>;
    ExpensesManager: ItemManager<Expense>;
  }
}
