/*
 * Stores documents and payments in an empty school and compares the day's work summary with
 * figures worked out by hand. The first test covers which list a document stands in, its type
 * text, the sums and the VAT; the other two cover the text that describes a receipt's payments.
 * Each test opens its own school, and the records go in before the summary is loaded, since it is
 * computed from the database.
 */
import { expect, test } from 'vitest';
import { anEntry, anInvoice, aReceipt, aStudent, at, emptySchool } from '../../test/school';
import { TimeSpan } from '../core/TimeSpan';
import { Client } from '../model/Client';
import { ClientInvoice } from '../model/ClientInvoice';
import { Expense } from '../model/Expense';
import { ExpenseInvoice } from '../model/ExpenseInvoice';
import { ExpenseReceipt } from '../model/ExpenseReceipt';
import { Invoice } from '../model/Invoice';
import { Person } from '../model/Person';
import { Receipt } from '../model/Receipt';
import { Sponsor } from '../model/Sponsor';
import { SponsorInvoice } from '../model/SponsorInvoice';
import { fromSeconds } from '../platform/DateUtils';
import { queriesManager } from './QueriesManager';

/**
 * The last second still belongs to the day, so a receipt dated 2026-03-02 falls outside the span.
 */
const day = new TimeSpan(fromSeconds(at('2026-03-01')), fromSeconds(at('2026-03-01 23:59:59')));
const types = ({ rows }: { rows: { type: string; sum: number }[] }) => rows.map(({ type, sum }) => `${type} ${sum}`);

test('each document stands in its lists, called by its kind and number', async () => {
  const db = await emptySchool();
  const { id: studentId } = await aStudent();
  await anInvoice({ studentId, start: '2026-03-01 08:00', sum: 118 });
  await anInvoice({ studentId, start: '2026-03-01 09:00', sum: 236, withReceipt: true });
  await aReceipt({ studentId, start: '2026-03-01 10:00', sum: 100.1 });
  // A negative sum makes this a credit receipt, קבז. It takes number 2 after the receipt of 100.1,
  // so both share one series.
  await aReceipt({ studentId, start: '2026-03-01 11:00', sum: -50 });
  // Neither 999 may show up: this one is left out for its status, the next for its date.
  await aReceipt({ studentId, start: '2026-03-01 12:00', sum: 999, status: 3 });
  await aReceipt({ studentId, start: '2026-03-02', sum: 999 });

  const person = () => new Person({ firstName: 'דנה', nickName: 'דני', lastName: 'כהן' });
  const invoice = (sum: number, comment = '') => {
    const entry = Object.assign(anEntry({ start: '2026-03-01 13:00' }), { comment });
    return Object.assign(new Invoice({ sum }), { entry });
  };
  const sponsor = await Object.assign(new Sponsor(), { person: person() }).saveIncludingHasOneAssociations();
  // A sponsor's negative invoice keeps the plain חש in the list of invoices, without the ז that a
  // student's credit document gets.
  const billed = new SponsorInvoice({ sponsorId: sponsor.id });
  await Object.assign(billed, { invoice: invoice(-20) }).saveIncludingHasOneAssociations();
  const client = await Object.assign(new Client(), { person: person() }).saveIncludingHasOneAssociations();
  const lecture = new ClientInvoice({ clientId: client.id });
  await Object.assign(lecture, { invoice: invoice(300, 'הרצאה') }).saveIncludingHasOneAssociations();

  // Only a receipt hangs on this expense, so its 59 is listed but adds nothing to the input VAT.
  // The expense of 117 below has an invoice and gives 117 × 17 / 117 = 17.
  const expense = Object.assign(new Expense({ expenseTypeId: 4 }), { entry: anEntry({ start: '2026-03-01' }) });
  const receipt = Object.assign(new Receipt({ readonly_sum: 59 }), { entry: anEntry({ start: '2026-03-01' }) });
  expense.expenseReceipts.add(Object.assign(new ExpenseReceipt(), { receipt }));
  await db.saveExpense(expense);
  const bought = Object.assign(new Expense({ expenseTypeId: 4 }), { entry: anEntry({ start: '2026-03-01' }) });
  bought.expenseInvoices.add(Object.assign(new ExpenseInvoice(), { invoice: invoice(117) }));
  await db.saveExpense(bought);

  const summary = await queriesManager.loadWorkSummary(day, [0, 1], [0, 1]);
  // The latest comes first, 09:00 before 08:00. Both have number 1 because invoice-receipts and
  // invoices are counted apart.
  expect(types(summary.studentInvoices)).toEqual(['חק (1) 236', 'חש (1) 118']);
  expect(types(summary.studentReceipts)).toEqual(['קבז (2) -50', 'קב (1) 100.1', 'חק (1) 236']);
  // Both documents carry the time 13:00, so the rows are sorted here instead of relying on their
  // order.
  expect(types(summary.incomeInvoices).toSorted()).toEqual(['חש (1) -20', 'חש 300']);
  expect(summary.incomeInvoices.rows.find(({ sum }) => sum === 300)).toMatchObject({
    client: 'דנה (דני) כהן',
    description: 'הרצאה',
  });
  expect(types(summary.expenseReceipts)).toEqual(['קב 59']);
  expect(summary.expenseReceipts.rows[0]).toMatchObject({ supplier: '', expenseType: 'דלק' });
  // 236 + 100.1 - 50 = 286.1, added up in whole cents so that no binary fraction is left over.
  expect(summary.studentReceipts.sum).toBe(286.1);
  // The VAT of 118 + 236 + 300 - 20, without its fraction, but for the 17 of what was bought.
  expect(summary).toMatchObject({ sumIncomes: 286.1, vat: 75, gainAndLost: 211.1 });

  // With the first list of ids empty, the students' invoices drop out, while the sponsor's and the
  // client's stay. Their VAT is 280 × 17 / 117 = 40.68, cut to 40.
  const none = await queriesManager.loadWorkSummary(day, [], [0, 1]);
  expect([none.studentInvoices.rows.length, none.incomeInvoices.rows.length]).toEqual([0, 2]);
  // Nor does it owe the VAT of what others sold, or claim that of what they bought: only that of 300 - 20 is left.
  expect(none.vat).toBe(40);
});

test('a receipt says how it was paid, line by line', async () => {
  const db = await emptySchool();
  const { receiptId } = await aReceipt({ studentId: (await aStudent()).id, start: '2026-03-01', sum: 100 });
  await db.run([
    `INSERT INTO cashPayments (receiptId, sum, isDeleted) VALUES (${receiptId}, 12.5, 0), (${receiptId}, 9, 1)`,
    `INSERT INTO chequePayments (receiptId, sum, bankId, branch, account, number, redemption, isDeleted)
     VALUES (${receiptId}, 50, 12, 600, 123, 77, ${at('2026-04-05')}, 0)`,
    `INSERT INTO appPayments (receiptId, sum, account, confirmationNumber, applicationName, isDeleted)
     VALUES (${receiptId}, 37.5, 1, 2, 'ארנק', 0)`,
  ]);
  const { studentReceipts } = await queriesManager.loadWorkSummary(day, [0], [0]);
  // The deleted cash row of 9 is absent. The cheque comes before the cash although the cash was
  // inserted first, and a cash line ends without a space.
  expect(studentReceipts.rows[0]?.payments).toBe(
    'שיק: 50 ש"ח,  בנק: 12, סניף: 600, חשבון: 123, מספר שיק: 77, פרעון: 05/04/26. מזומן: 12.5 ש"ח.' +
      'אפליקציה: 37.5 ש"ח, לחשבון: 1, מספר אישור: 2, אפליקציה: ארנק. ',
  );
});

test('a payment is told by the number that confirms it, typed or from the gateway, if it has one', async () => {
  const db = await emptySchool();
  const { receiptId } = await aReceipt({ studentId: (await aStudent()).id, start: '2026-03-01', sum: 60 });
  // Three cases: a code from the gateway, kept as text with its leading zeros; a typed number; and
  // neither, where the label is left out too.
  await db.run([
    `INSERT INTO creditPayments (receiptId, sum, confirmationNumber, transactionConfirmCode, isDeleted)
     VALUES (${receiptId}, 10, 0, '0012345', 0), (${receiptId}, 20, 77, '', 0), (${receiptId}, 30, 0, NULL, 0)`,
  ]);
  const { studentReceipts } = await queriesManager.loadWorkSummary(day, [0], [0]);
  expect(studentReceipts.rows[0]?.payments).toBe(
    'אשראי: 10 ש"ח, מספר אישור: 0012345. אשראי: 20 ש"ח, מספר אישור: 77. אשראי: 30 ש"ח. ',
  );
  const reported = await db.loadCreditPaymentsByTimespan(day.start, day.finish, 0, [0], [0]);
  // Here a payment without a number comes as 0, whereas the summary's text doesn't mention it.
  expect(reported.map(({ confirmationNumber }) => confirmationNumber)).toEqual(['0012345', 77, 0]);
});
