import type { CreationRequest, EntryCreators } from '../entries/entryCreation';
import type { EntryEditors } from '../entries/routes';
import { opening } from '../ui/router/route';

/** Documents, incomes and expenses are calendar items too. */
export const documentEditors: EntryEditors = {
  StudentInvoice: opening({ config: ({ entryId }) => ({ recordId: entryId }) }),
  StudentReceipt: opening({ config: ({ entryId }) => ({ recordId: entryId }) }),
  Income: opening({ config: ({ entryId }) => ({ recordId: entryId }) }),
  Expense: opening({ config: ({ entryId }) => ({ recordId: entryId }) }),
};

const invoiceEditor = opening({
  config: ({ entryType, entryDateAndTime, studentId, credit, entryParams }: CreationRequest) => ({
    entryDateAndTime,
    studentId,
    credit,
    isInvoiceAndReceipt: entryType.includes('nvoiceAndReceipt'),
    entryCompletedInvoice: entryParams.entryCompletedInvoice,
  }),
});

export const documentCreators: EntryCreators = {
  studentInvoiceAndReceipt: invoiceEditor,
  studentInvoice: invoiceEditor,
  studentReceipt: opening({
    config: ({ entryDateAndTime, studentId, credit }) => ({ entryDateAndTime, studentId, credit }),
  }),
};
