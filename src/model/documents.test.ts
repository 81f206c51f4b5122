/*
 * Pins down how receipts and invoices, and the records that tie them to a student, sponsor, income
 * or expense, word themselves, give their sums and decide whether they may be cancelled or
 * deleted. Builder functions make documents in memory, each with a completed entry at START, and
 * further builders wrap them in links. The services behind them are stubs, provided anew before
 * each test, which read latest and activeTeachers when called, so a test steers them by changing
 * those two. Only the last test uses a database, held in memory.
 */
import { beforeEach, describe, expect, onTestFinished, test } from 'vitest';
import { provide } from '../core/services';
import { RecordStore } from '../platform/RecordStore';
import { Connection } from '../platform/sqlite/Connection';
import { CashPayment } from './CashPayment';
import { CreditPayment } from './CreditPayment';
import { Entry } from './Entry';
import { Expense } from './Expense';
import { ExpenseReceipt } from './ExpenseReceipt';
import { Income } from './Income';
import { IncomeInvoice } from './IncomeInvoice';
import { IncomeReceipt } from './IncomeReceipt';
import { Invoice } from './Invoice';
import type { FinancialDocument } from './kinds/FinancialDocument';
import { Person } from './Person';
import { Receipt } from './Receipt';
import { Sponsor } from './Sponsor';
import { SponsorInvoice } from './SponsorInvoice';
import { Student } from './Student';
import { StudentInvoice } from './StudentInvoice';
import { StudentReceipt } from './StudentReceipt';

/**
 * Local time, and months count from 0, so this is 5 March, 08:05. The calendar labels below expect
 * that "08:05".
 */
const START = new Date(2026, 2, 5, 8, 5).getTime() / 1000;

/** The latest document of each series, in seconds from START. */
const latest = { receipts: 0, invoices: 0, credits: 0, invoiceReceipts: 0 };
let activeTeachers = 1;

beforeEach(() => {
  Object.assign(latest, { receipts: 0, invoices: 0, credits: 0, invoiceReceipts: 0 });
  activeTeachers = 1;
  // Reads the offset at the time of the call, so a test may still change latest after this hook
  // has run. An offset of 1 puts the series' latest document one second after START, where the
  // documents under test stand.
  const dateOf = (series: keyof typeof latest) => new Date((START + latest[series]) * 1000);
  provide('ReceiptsManager', { getLatestReceiptDate: async () => dateOf('receipts') } as never);
  provide('InvoicesManager', {
    // Being an invoice-receipt is asked first: a credit invoice-receipt belongs to the
    // invoiceReceipts series, not to credits.
    getLatestDocumentDate: async (isInvoiceAndReceipt: boolean, isCredit: boolean) =>
      dateOf(isInvoiceAndReceipt ? 'invoiceReceipts' : isCredit ? 'credits' : 'invoices'),
  } as never);
  // Answers yes throughout, so in these tests a refused deletion comes from the dates and not from
  // a tie between documents of the same date.
  provide('Database', { isLatestDocument: async () => true } as never);
  provide('TeachersManager', {
    getNumberOfActiveTeachers: () => activeTeachers,
    loadActiveTeacherById: () => undefined,
  });
});

function issued<D extends FinancialDocument>(document: D, comment = ''): D {
  document.entry = new Entry({ id: 1, start: START, finish: START, status: Entry.STATUS_COMPLETE, comment });
  return document;
}

/**
 * The number is set after construction because it isn't part of the stored row; the last test
 * shows it being filled in on loading.
 */
function receipt(sum: number, receiptNumber: number, more: ConstructorParameters<typeof Receipt>[0] = {}): Receipt {
  const made = issued(new Receipt({ id: 1, readonly_sum: sum, ...more }));
  made.receiptNumber = receiptNumber;
  return made;
}

function invoice(sum: number, invoiceNumber: number, more: ConstructorParameters<typeof Invoice>[0] = {}): Invoice {
  const made = issued(new Invoice({ id: 1, sum, ...more }));
  made.invoiceNumber = invoiceNumber;
  return made;
}

/**
 * The receipt inside gets number 99, which no expected text contains: an invoice-receipt goes by
 * its invoice's number. Each of the two payments carries the full sum, so 100 is paid as 100 +
 * 100, yet the income's sum is expected to stay 100, which shows that payments aren't added up.
 */
function invoiceReceipt(sum: number, invoiceNumber: number): Invoice {
  const made = invoice(sum, invoiceNumber);
  made.receipt = receipt(sum, 99);
  made.receipt.cashpayments.add(new CashPayment({ id: 1, sum }), new CashPayment({ id: 2, sum }));
  return made;
}

function forStudent(document: Receipt | Invoice): StudentReceipt | StudentInvoice {
  const link = document instanceof Receipt ? new StudentReceipt({ id: 5 }) : new StudentInvoice({ id: 5 });
  if (link instanceof StudentReceipt) link.receipt = document as Receipt;
  else link.invoice = document as Invoice;
  link.student = new Student({ id: 7 });
  link.student.person = new Person({ id: 1, firstName: 'נועה', lastName: 'לוי' });
  return link;
}

// These rows are built while tests are collected, before beforeEach has provided the services, so
// building a document must not need them. A negative sum makes a credit document, and the text
// shows it without its sign: -150 reads as a credit of 150₪. The last row has only a receiptId and
// no loaded receipt, which is enough to make it an invoice-receipt and to pick "9/2" over "9/1".
test.each<[string, Receipt | Invoice, string, string, string]>([
  ['receipt', receipt(150, 12), "קבלה מס' 12, 150₪", 'קב.', '12'],
  ['credit receipt', receipt(-150, 13), "קבלה זיכוי מס' 13, 150₪", 'קב.-ז', '13'],
  ['legacy receipt', receipt(-9.5, 13, { legacy_receiptNumber: '9/3' }), "קבלה זיכוי מס' 13, 9.5₪", 'קב.-ז', '9/3'],
  ['invoice', invoice(80, 7), "חשבונית  מס' 7, 80₪", 'חש.', '7'],
  ['invoice of nothing', invoice(0, 7), "חשבונית  מס' 7, 0₪", 'חש.-ז', '7'],
  ['credit invoice-receipt', invoiceReceipt(-80, 4), "חשבונית /קבלה זיכוי מס' 4, 80₪", 'חש/קב-ז', '4'],
  [
    'each kind looks at its own legacy number',
    invoice(80, 7, { legacy_invoiceNumber: '9/1', legacy_invoiceAndReceiptNumber: '9/2', receiptId: 1 }),
    "חשבונית /קבלה מס' 7, 80₪",
    'חש/קב',
    '9/2',
  ],
])('%s: texts and number', (_, document, daily, short, number) => {
  // The daily text keeps the plain number even when a legacy one exists: the legacy receipt reads
  // 13 there, while getDocumentNumber answers "9/3".
  expect([document.toStringForDaily(), document.getEntryTypeShortString(), document.getDocumentNumber()]).toEqual([
    daily,
    short,
    number,
  ]);
});

describe('a document goes only while it is the latest of its series', () => {
  // The two booleans are whether the document can be cancelled and whether it can be deleted.
  // Documents come from functions because both tests below run each case and change the status, so
  // each needs a fresh one. Being printed bars cancelling but not deleting. A later document in
  // another series has no effect: the latest receipt passes although an invoice is a second newer.
  const cases: [string, () => Receipt | Invoice, Partial<typeof latest>, boolean, boolean][] = [
    ['latest receipt', () => receipt(150, 1), { invoices: 1 }, true, true],
    ['receipt a second before the latest', () => receipt(150, 1), { receipts: 1 }, false, false],
    ['printed receipt', () => receipt(150, 1, { originalPrinted: 1 }), {}, false, true],
    ['credit invoice', () => invoice(-50, 1), { invoices: 1 }, true, true],
    ['credit invoice before the latest credit', () => invoice(-50, 1), { credits: 1 }, false, false],
    ['credit invoice-receipt', () => invoiceReceipt(-50, 1), { credits: 1, invoices: 1 }, true, true],
    ['invoice-receipt before the latest', () => invoiceReceipt(50, 1), { invoiceReceipts: 1 }, false, false],
  ];

  test.each(cases)('%s of a student', async (_, make, dates, cancel, remove) => {
    Object.assign(latest, dates);
    const link = forStudent(make());
    expect([await link.canEntryBeCancelled(), await link.canEntryBeDeleted()]).toEqual([cancel, remove]);
    // Cancelling rules out a second cancelling and leaves the answer about deletion as it was.
    link.setStatus(Entry.STATUS_CANCELLED);
    expect([await link.canEntryBeCancelled(), await link.canEntryBeDeleted()]).toEqual([false, remove]);
  });

  test.each(cases)('%s of an income', async (_, make, dates, cancel, remove) => {
    Object.assign(latest, dates);
    const income = incomeWith(make());
    expect([await income.canEntryBeCancelled(), await income.canEntryBeDeleted()]).toEqual([cancel, remove]);
    income.setStatus(Entry.STATUS_CANCELLED);
    expect([await income.canEntryBeCancelled(), await income.canEntryBeDeleted()]).toEqual([false, remove]);
  });

  test('the first document ever', async () => {
    // With no earlier document there is no date to compare with, and hasLatestDate counts that as
    // being the latest.
    provide('ReceiptsManager', { getLatestReceiptDate: async () => undefined } as never);
    expect(await forStudent(receipt(1, 1)).canEntryBeCancelled()).toBe(true);
  });
});

/**
 * The income has an entry of its own, id 2, beside the document's, id 1. The document hangs on a
 * link in one of two stores, chosen by its class, and the income has to find it there.
 */
function incomeWith(document: Receipt | Invoice): Income {
  const income = new Income({ id: 3 });
  income.entry = new Entry({ id: 2, start: START, status: Entry.STATUS_COMPLETE });
  if (document instanceof Receipt) {
    const link = new IncomeReceipt({ id: 1 });
    link.receipt = document;
    income.incomeReceipts.add(link);
  } else {
    const link = new IncomeInvoice({ id: 1 });
    link.invoice = document;
    income.incomeInvoices.add(link);
  }
  return income;
}

test("a student's documents in the calendar", () => {
  const paid = forStudent(invoiceReceipt(150, 4));
  const alone = forStudent(invoice(-150, 4));
  const received = forStudent(receipt(150, 12, { legacy_receiptNumber: '9/3' }));
  // The received one has no payments, so nothing stands before its bracket but the space. Its
  // bracket shows 12 although it has a legacy number.
  expect([paid, alone, received].map((link) => link.getPaymentsTextForCalendar())).toEqual([
    'מזומן, מזומן (4)',
    'חשבונית (4)',
    ' (12)',
  ]);
  // All three are complete, but an invoice without a receipt records no payment and so leaves the
  // balance alone.
  expect([paid, alone, received].map((link) => link.getImpactOnBalance())).toEqual([1, 0, 1]);
  expect([paid, alone, received].map((link) => link.getLabelTextForCalendar())).toEqual([
    '08:05 חש.ק.',
    '08:05 חש.ז.',
    '08:05 ק.',
  ]);
  expect(received.toStringForDaily()).toBe("קבלה מס' 12, 150₪, נועה לוי");
  expect(received.getStudentTextForCalendar()).toBe('נועה לוי!');

  // The receipt inside an invoice-receipt has its own entry and its own printed mark. Both changes
  // are made on the link and must reach it too, or the two halves would disagree. The impact on
  // the balance falls from 1 to 0.
  paid.setStatus(Entry.STATUS_CANCELLED);
  paid.setPrinted();
  const ofPaid = (paid as StudentInvoice).getReceipt()!;
  expect([ofPaid.getStatus(), ofPaid.isPrinted(), paid.getImpactOnBalance()]).toEqual([3, true, 0]);
});

test('only a school with several teachers sees whose invoice it is', () => {
  const link = forStudent(issued(new Invoice({ id: 1, sum: 1 }), 'הערה'));
  // A function, so that the panel is built again after activeTeachers changes. With one teacher
  // the comment's icon comes last; with two, the teacher's detail follows it.
  const last = () => link.getFieldsForNewIconDetailPanel().at(-1)?.icon;
  expect(last()).toBe('Comments');
  activeTeachers = 2;
  expect(last()).toBe('Classroom');
});

test('a sponsor pays for its student', () => {
  const link = new SponsorInvoice({ id: 1 });
  link.invoice = invoice(500, 8);
  link.sponsor = new Sponsor({ id: 1 });
  link.sponsor.person = new Person({ id: 1, firstName: 'קרן', lastName: 'אור' });
  expect(link.toStringForDaily()).toBe("חשבונית  מס' 8, גוף מימון, קרן אור, 500₪");
  expect(link.getEntryTypeStringForStudentCard()).toBe("זיכוי בגין חש' 8 מגוף מימון: קרן אור");
  // The invoice's 500 stays positive, so the change from credit to charge in the wording comes
  // from the sign of partialSum alone.
  link.partialSum = -20;
  expect(link.getEntryTypeStringForStudentCard()).toBe("חיוב בגין חש' 8 מגוף מימון: קרן אור");
});

test('incomes and expenses: sums and texts', () => {
  const ofReceipt = receipt(70, 12);
  // The two card payments differ only in isPaymentClearing, and each kind has its own name in the
  // text.
  ofReceipt.creditpayments.add(new CreditPayment({ id: 1, isPaymentClearing: 1 }), new CreditPayment({ id: 2 }));
  const incomes = [invoiceReceipt(100, 5), invoice(30, 7), ofReceipt].map(incomeWith);
  expect(incomes.map((income) => income.getSum())).toEqual([100, 30, 70]);
  expect(incomes.map((income) => income.getPaymentsTextForCalendar())).toEqual([
    'מזומן, מזומן (5)',
    'חשבונית (7)',
    'סליקה, כרטיס אשראי (12)',
  ]);

  const expense = new Expense({ id: 1 });
  // Borrowed only for its start time, which the label shows. No supplier is set, so the default
  // supplier's name is expected.
  expense.entry = incomes[0]!.entry;
  const link = new ExpenseReceipt();
  link.receipt = receipt(-40, 1);
  expense.expenseReceipts = new RecordStore([link]);
  expect([expense.getSum(), expense.getSupplierTextForCalendar(), expense.getLabelTextForCalendar()]).toEqual([
    -40,
    'ספק ברירת מחדל',
    '08:05 הוצ.',
  ]);
});

test('a document that is loaded alone brings its number', async () => {
  const { connection } = await Connection.open('documents', { storage: 'memory' });
  onTestFinished(() => connection.terminate());
  const columns = Object.keys(Receipt.fields).join(', ');
  await connection.run([`CREATE TABLE receipts (${columns})`, 'INSERT INTO receipts (readonly_sum) VALUES (5)']);
  // Sets a number only when the loader asks for it. The inserted row holds just a sum, so 41 can
  // reach the receipt only through this service, both by a direct load and by a fetch through a
  // link.
  provide('DocumentValues', {
    async fill(documents, wanted) {
      for (const document of documents) if (wanted.loadReceiptNumber) (document as Receipt).receiptNumber = 41;
    },
  });
  expect((await Receipt.load(1, connection))?.getData()).toMatchObject({ readonly_sum: 5, receiptNumber: 41 });
  expect(await Receipt.load(2, connection)).toBeUndefined();
  expect((await new StudentReceipt({ receiptId: 1 }).fetch('receipt', connection))?.getDocumentNumber()).toBe('41');
});
