/*
 * Follows money through the managers: incomes and expenses with their documents, then banks,
 * clients, rates of value-added tax and descriptions. The builders at the top make unsaved trees
 * in which the income or expense, its invoice and its receipt each have an entry of their own. A
 * manager saves such a tree, and the tests read the columns of the entries table to see how far a
 * change of status or a deletion has spread. Listeners are set up before the step whose events
 * they count.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { hear } from '../../test/heard';
import { anEntry, emptySchool } from '../../test/school';
import { managerEvents } from '../core/events/managerEvents';
import type { Database } from '../database/Database';
import { CashPayment } from '../model/CashPayment';
import { Entry } from '../model/Entry';
import { Expense } from '../model/Expense';
import { ExpenseInvoice } from '../model/ExpenseInvoice';
import { Income } from '../model/Income';
import { IncomeDescription } from '../model/IncomeDescription';
import { IncomeInvoice } from '../model/IncomeInvoice';
import { IncomeReceipt } from '../model/IncomeReceipt';
import { Invoice } from '../model/Invoice';
import { Lecture } from '../model/Lecture';
import { Receipt } from '../model/Receipt';
import { TestOtherStudents } from '../model/TestOtherStudents';
import { TestOtherStudentsIncome } from '../model/TestOtherStudentsIncome';
import { BanksManager } from './BanksManager';
import { ClientsManager } from './ClientsManager';
import { expensesManager } from './ExpensesManager';
import { incomesManager } from './IncomesManager';
import { testOtherStudentsIncomesManager } from './TestOtherStudentsIncomesManager';
import { vatManager } from './VatManager';

/**
 * Replaced before each test, so helpers must read it when they are called and not keep a copy.
 */
let db: Database;
beforeEach(async () => {
  db = await emptySchool();
});

/**
 * The single cash payment comes to the same 100 as the receipt's sum.
 */
function aReceipt(): Receipt {
  const receipt = new Receipt({ readonly_sum: 100 });
  receipt.entry = anEntry();
  receipt.cashpayments.add(new CashPayment({ sum: 100 }));
  return receipt;
}

/**
 * Brings two entries, one for the invoice and one for the receipt within it.
 */
function anInvoiceReceipt(): Invoice {
  const invoice = new Invoice({ sum: 100 });
  invoice.entry = anEntry();
  invoice.receipt = aReceipt();
  return invoice;
}

/**
 * With the income's own entry, a receipt makes two rows in the entries table and an
 * invoice-receipt makes three. Nothing is stored until a manager saves the income.
 */
function anIncome(document: 'receipt' | 'invoice-receipt'): Income {
  const income = new Income();
  income.entry = anEntry();
  if (document === 'receipt') income.incomeReceipts.add(Object.assign(new IncomeReceipt(), { receipt: aReceipt() }));
  else income.incomeInvoices.add(Object.assign(new IncomeInvoice(), { invoice: anInvoiceReceipt() }));
  return income;
}

/**
 * The name is written into the SQL itself, as a bound parameter can't stand for a column; its type
 * admits just these two. Ordering by rowid keeps the result steady from one call to the next.
 */
const column = (name: 'status' | 'isDeleted') => db.values(`SELECT ${name} FROM entries ORDER BY rowid`);

// Each list has one status for each entry: two for income and receipt, three for income, invoice
// and receipt. 3 is the cancelled status, and the length also serves for the deletion flags below.
test.each([
  ['receipt', [3, 3]],
  ['invoice-receipt', [3, 3, 3]],
] as const)('an income with a %s is cancelled and deleted with its document', async (document, cancelled) => {
  const heard = hear(managerEvents.IncomeCreated, managerEvents.IncomeEdited);
  const income = await incomesManager.save(anIncome(document));
  await incomesManager.changeStatus(income, Entry.STATUS_CANCELLED);
  expect(await column('status')).toEqual(cancelled);
  await incomesManager.deleteEntry(income);
  expect(await column('isDeleted')).toEqual(cancelled.map(() => 1));
  // Cancelling and deleting each announce one edit of the income, however many entries they touch.
  expect(heard.map(({ name }) => name)).toEqual(['IncomeCreated', 'IncomeEdited', 'IncomeEdited']);
  if (document === 'invoice-receipt') expect(await db.values('SELECT isDeleted FROM cashPayments')).toEqual([1]);
});

/**
 * These configurations leave gaps on purpose: the receipt comes without its entry, and the invoice
 * with its entry but without its receipt.
 */
const withReceipt = { incomeReceipt: { associations: { receipt: {} } } };
const withInvoice = { incomeInvoice: { associations: { invoice: { associations: { entry: {} } } } } };

// The second value only completes the test's title; the third decides what is loaded.
test.each([
  ['invoice-receipt', 'the invoice alone', withInvoice],
  ['invoice-receipt', 'nothing', {}],
  ['receipt', 'the receipt without its date', withReceipt],
  ['receipt', 'nothing', {}],
] as const)('the %s goes along with an income of which %s was loaded', async (document, _, associations) => {
  const { id } = await incomesManager.save(anIncome(document));
  // Loaded afresh, because the object that was saved still holds the whole tree and would hide a
  // document that the manager fails to fetch for itself.
  const income = (await incomesManager.loadIncomeByIdAndConfig(id, { associations: { entry: {}, ...associations } }))!;
  const entries = (await column('status')).length;
  await incomesManager.changeStatus(income, Entry.STATUS_CANCELLED);
  // Every row has to be cancelled, even those whose objects were never loaded: for an
  // invoice-receipt that is [3, 3, 3], where the 3 is the status and the length comes from the
  // count above.
  expect(await column('status')).toEqual(Array(entries).fill(3));
  await incomesManager.deleteEntry(income);
  expect(await column('isDeleted')).toEqual(Array(entries).fill(1));
});

test.each(['cancelled', 'deleted'])('what an income paid for can be charged again once it is %s', async (how) => {
  const income = await incomesManager.save(anIncome('invoice-receipt'));
  // The lecture points to the income by itself, whereas the test below is tied to it by a link
  // record and a paid flag. Both ties must be undone.
  const lecture = new Lecture({ clientId: 1, incomeId: income.id });
  lecture.entry = anEntry();
  await db.saveLecture(lecture);
  // Hides vitest's `test` for the rest of this callback.
  const test = new TestOtherStudents({ isPaid: 1 });
  test.entry = anEntry();
  await db.saveTestOtherStudents(test);
  await testOtherStudentsIncomesManager.save(
    new TestOtherStudentsIncome({ incomeId: income.id, testOtherStudentsId: test.id }),
  );
  // Listens only from here on, so that the saves above don't count.
  const heard = hear(managerEvents.LectureEdited, managerEvents.TestOtherStudentsEdited);

  if (how === 'deleted') await incomesManager.deleteEntry(income);
  else await incomesManager.changeStatus(income, Entry.STATUS_CANCELLED);
  // The lecture is among those open for charging again, the flag is back to 0 and the link is
  // forgotten, by the manager as well.
  expect(await db.loadLecturesByClientUpToDate(1, new Date())).toEqual([lecture.id]);
  expect(await db.values('SELECT isPaid FROM testsOtherStudents')).toEqual([0]);
  expect(testOtherStudentsIncomesManager.getIncomeIdByTestOtherStudentsId(test.id)).toBeUndefined();
  // The events may come after the awaited call has returned, so they are waited for.
  await vi.waitFor(() => expect(heard).toHaveLength(2));
});

test('an income that could not be cancelled is as it was', async () => {
  const income = await incomesManager.save(anIncome('invoice-receipt'));
  // Makes the write to this table fail while the entries can still be written. Had the
  // cancellation not been undone as a whole, some entries could be left at 3.
  await db.query('ALTER TABLE incomes RENAME TO elsewhere');
  await expect(incomesManager.changeStatus(income, Entry.STATUS_CANCELLED)).rejects.toThrow();
  // 2 is the status after saving. The objects in memory must keep it too, or the screen and the
  // database would disagree.
  expect(income.getStatus()).toBe(2);
  expect(income.getDocument().getStatus()).toBe(2);
  expect(await column('status')).toEqual([2, 2, 2]);
});

test('an expense’s status is its own, but it is deleted with its documents', async () => {
  const expense = new Expense();
  expense.entry = anEntry();
  expense.expenseInvoices.add(Object.assign(new ExpenseInvoice(), { invoice: anInvoiceReceipt() }));
  const heard = hear(managerEvents.ExpenseCreated, managerEvents.ExpenseEdited);
  await expensesManager.save(expense);
  await expensesManager.changeStatus(expense, Entry.STATUS_CANCELLED);
  expect(heard.map(({ name }) => name)).toEqual(['ExpenseCreated', 'ExpenseEdited']);
  // Only the expense's own entry becomes 3; those of the invoice and the receipt stay at 2.
  // Sorting leaves open which row belongs to which.
  expect((await column('status')).toSorted()).toEqual([2, 2, 3]);
  expect(await expensesManager.deleteEntry(expense)).toBe(expense);
  expect(await column('isDeleted')).toEqual([1, 1, 1]);
  expect(expense.getEntry().isDeleted).toBe(1);
});

test('a new school knows thirty banks and the casual client, once', async () => {
  const ready = hear(managerEvents.ManagerReady);
  // The second round finds the database already filled, so it would show sixty banks if filling
  // were repeated.
  for (let start = 0; start < 2; start++) {
    const banks = new BanksManager();
    await banks.init();
    await new ClientsManager().init();
    expect(banks.getAllBanks().getCount()).toBe(30);
    expect(banks.getAllBanks().first()).toMatchObject({ bankNumber: 12, name: 'בנק הפועלים' });
  }
  // Two managers in two rounds, each announcing itself once.
  expect(ready).toHaveLength(4);
  expect(await db.number('SELECT count(*) FROM banks')).toBe(30);
  const clients = await db.loadClientsByConfig({ associations: { person: {} } });
  expect(clients.records.map((client) => client.getFormattedName())).toEqual(['לקוח מזדמן']);
});

test('a start that could not store the banks stores none, and is ready all the same', async () => {
  // Every transaction fails from here until the mock is restored.
  const save = vi.spyOn(db, 'transaction').mockRejectedValue(new Error('full'));
  const banks = new BanksManager();
  await expect(banks.init()).rejects.toThrow('full');
  // The failure reaches the caller, but the manager still counts as ready, so whoever waits for
  // that isn't held up.
  expect(banks.isReady).toBe(true);
  save.mockRestore();
  expect(await db.number('SELECT count(*) FROM banks')).toBe(0);
});

test('rates of value-added tax hold for their periods', async () => {
  const turn = new Date(2025, 0, 1);
  // Periods are given in seconds, while `getTime()` counts milliseconds.
  const second = turn.getTime() / 1000;
  await vatManager.createTableVats([
    { start: 0, finish: second - 1, vat: 0.17 },
    { start: second, finish: 9999999999, vat: 0.18 },
  ]);
  // Half a second before the turn lies between the finish of the first period, `second - 1`, and
  // the start of the next. The old rate must hold there, without a gap.
  expect(await vatManager.getVatForDate(new Date(turn.getTime() - 500))).toBe(0.17);
  expect(await vatManager.getVatForNow()).toBe(0.18);
  // An empty list is refused, and the rates stored before stay in force.
  await expect(vatManager.createTableVats([])).rejects.toThrow();
  expect(await vatManager.getVatForNow()).toBe(0.18);
});

test('stored descriptions are offered by their text', async () => {
  for (const description of ['שכירות', 'הרצאה'])
    await incomesManager.saveDescription(new IncomeDescription({ description }));
  const options = await incomesManager.getDescriptionsForPicker();
  const texts = options.map(({ text }) => text);
  // Compared with its own sorted copy, so the test holds whatever other descriptions are offered.
  // The two were saved in the opposite order.
  expect(texts).toEqual(texts.toSorted());
  expect(texts).toContain('הרצאה');
});
