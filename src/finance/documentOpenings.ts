/*
 * Maps kinds of financial calendar items to the screens that edit or create them. Each opening
 * pairs a loader with a function that turns the request into the editor's fields. The loaders use
 * dynamic `import()`, so an editor's module is fetched only when its loader is called.
 */
import type { CreationRequest, EntryCreators } from '../entries/entryCreation';
import type { EntryEditors, EntryRequest } from '../entries/routes';
import { opening } from '../ui/router/route';

const invoiceEditor = () => import('./documents/InvoiceEditor').then((file) => file.InvoiceEditor);
const receiptEditor = () => import('./documents/ReceiptEditor').then((file) => file.ReceiptEditor);
/**
 * Exported, as is the expense loader, so that other openings can use the same screen.
 */
export const incomeEditor = () => import('./incomes/IncomeEditor').then((file) => file.IncomeEditor);
export const expenseEditor = () => import('./expenses/ExpenseEditor').then((file) => file.ExpenseEditor);

/** Documents, incomes and expenses are calendar items too. */
export const documentEditors: EntryEditors = {
  StudentInvoice: opening({ screen: invoiceEditor, config: ({ entryId }: EntryRequest) => ({ recordId: entryId }) }),
  StudentReceipt: opening({ screen: receiptEditor, config: ({ entryId }: EntryRequest) => ({ recordId: entryId }) }),
  Income: opening({ screen: incomeEditor, config: ({ entryId }: EntryRequest) => ({ recordId: entryId }) }),
  Expense: opening({ screen: expenseEditor, config: ({ entryId }: EntryRequest) => ({ recordId: entryId }) }),
};

const invoiceCreator = opening({
  screen: invoiceEditor,
  // Both invoice kinds share this creator, and the entry type tells them apart:
  // `studentInvoiceAndReceipt` contains the text and gives true, `studentInvoice` gives false.
  // Leaving out the first letter lets either case of it match.
  config: ({ entryType, entryDateAndTime, studentId, credit, entryParams }: CreationRequest) => ({
    entryDateAndTime,
    studentId,
    credit,
    isInvoiceAndReceipt: entryType.includes('nvoiceAndReceipt'),
    entryCompletedInvoice: entryParams.entryCompletedInvoice,
  }),
});

export const documentCreators: EntryCreators = {
  studentInvoiceAndReceipt: invoiceCreator,
  studentInvoice: invoiceCreator,
  studentReceipt: opening({
    screen: receiptEditor,
    // The same fields as for an invoice, without the flag: a receipt has just one form.
    config: ({ entryDateAndTime, studentId, credit, entryParams }: CreationRequest) => ({
      entryDateAndTime,
      studentId,
      credit,
      entryCompletedInvoice: entryParams.entryCompletedInvoice,
    }),
  }),
};
