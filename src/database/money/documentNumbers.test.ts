/*
 * Checks the running numbers of receipts and invoices, the dates around a document in its series,
 * the VAT rate an invoice brings, which invoices are marked as printed and whether an entry is
 * invoiced. A number depends on the dates and states of the other documents, so the start times in
 * a test decide the result. `numbers` reads the numbers back document by document, while the
 * `loadLatest` calls give the end of a series.
 */
import { describe, expect, test } from 'vitest';
import { aLesson, anInvoice, aReceipt, aStudent, at, emptySchool } from '../../../test/school';
import { Entry } from '../../model/Entry';
import { Expense } from '../../model/Expense';
import { ExpenseInvoice } from '../../model/ExpenseInvoice';
import { ExpenseReceipt } from '../../model/ExpenseReceipt';
import { Invoice } from '../../model/Invoice';
import { Receipt } from '../../model/Receipt';
import type { Database } from '../Database';

/**
 * Documents of suppliers use the same `Receipt` and `Invoice` models as those given to students,
 * so they could slip into the same series. This saves one of each under a single expense, to show
 * that they take no number. `start` is in whole seconds.
 */
async function aSupplierDocument(db: Database, start: number) {
  const document = { entry: new Entry({ start, finish: start, status: 2 }) };
  const expense = new Expense({ amount: 10 });
  const invoice = new ExpenseInvoice();
  invoice.invoice = Object.assign(new Invoice({ sum: 10 }), document);
  const receipt = new ExpenseReceipt();
  receipt.receipt = Object.assign(new Receipt({ readonly_sum: 10 }), { entry: new Entry({ start, status: 2 }) });
  expense.expenseInvoices.add(invoice);
  expense.expenseReceipts.add(receipt);
  await db.saveExpense(expense);
}

/** The numbers of all receipts and invoices as they are shown, by the order in which they were issued. */
async function numbers(db: Database) {
  const receipts = await db.loadStudentReceiptsByConfig({
    associations: { receipt: { custom: { loadReceiptNumber: true } } },
  });
  const invoices = await db.loadStudentInvoicesByConfig({
    associations: { invoice: { custom: { loadInvoiceNumber: true }, associations: { entry: {} } } },
  });
  return [
    [...receipts].map(({ receipt }) => receipt!.receiptNumber),
    [...invoices].map(({ invoice }) => invoice!.invoiceNumber),
  ];
}

describe('numbers', () => {
  test('run in each series without gaps, whatever came from suppliers', async () => {
    const db = await emptySchool();
    const { id: studentId } = await aStudent();
    const start = at('2026-03-01 10:00');
    expect(await db.loadLatestReceiptNumber()).toBe(0);

    await aReceipt({ studentId, start, sum: 100 });
    await aSupplierDocument(db, start + 5);
    await anInvoice({ studentId, start: start + 10, sum: 100, withReceipt: true });
    await aReceipt({ studentId, start: start + 20, sum: -100 });
    // An invoice without a receipt belongs to one of two series by its sum: 100 is number 1 of the
    // first; -20 and 0 are numbers 1 and 2 of the second. Invoices with a receipt form a third,
    // whatever the sign: 100 and -100 become 1 and 2.
    await anInvoice({ studentId, start: start + 30, sum: 100 });
    await anInvoice({ studentId, start: start + 40, sum: -20 });
    await anInvoice({ studentId, start: start + 50, sum: 0 });
    await anInvoice({ studentId, start: start + 60, sum: -100, withReceipt: true });
    // A cancelled receipt keeps its number 3, so the next one gets 4.
    const cancelled = await aReceipt({ studentId, start: start + 70, sum: 5, status: 3 });
    await aReceipt({ studentId, start: start + 80, sum: 5 });

    expect(await numbers(db)).toEqual([
      [1, 2, 3, 4],
      [1, 1, 1, 2, 2],
    ]);
    expect(await db.getReceiptNumberByReceiptId(cancelled.receiptId)).toBe(3);
    expect(await db.loadLatestReceiptNumber()).toBe(4);
    expect(await db.loadLatestInvoiceNumber(false)).toBe(1);
    expect(await db.loadLatestInvoiceNumber(true)).toBe(2);
    expect(await db.loadLatestInvoiceAndReceiptNumber()).toBe(2);
  });

  test('follow every later change, also one that is undone', async () => {
    const db = await emptySchool();
    const { id: studentId } = await aStudent();
    const [first, second, third] = [
      await aReceipt({ studentId, start: '2026-03-01 10:00', sum: 1 }),
      await aReceipt({ studentId, start: '2026-03-02 10:00', sum: 1 }),
      await aReceipt({ studentId, start: '2026-03-03 10:00', sum: 1 }),
    ];
    expect((await numbers(db))[0]).toEqual([1, 2, 3]);

    await db.deleteReceipt(third.receiptId, third.receipt!.entryId);
    expect(await db.loadLatestReceiptNumber()).toBe(2);
    // The deleted receipt was the last, so its number 3 is free again.
    await aReceipt({ studentId, start: '2026-03-04 10:00', sum: 1 });
    expect(await db.loadLatestReceiptNumber()).toBe(3);

    // Moves the first receipt an hour past the second, so the two swap numbers. The deleted one
    // keeps its place in the list but has no number.
    first.receipt!.entry!.start = at('2026-03-02 11:00');
    await db.saveStudentReceipt(first);
    expect((await numbers(db))[0]).toEqual([2, 1, undefined, 3]);

    // A receipt with a number of its own leaves the running series, so the last number drops from
    // 3 to 2. The error then undoes the save, and the count must go back to 3 with it.
    second.receipt!.legacy_receiptNumber = '9/1';
    await db
      .transaction(async (inside) => {
        await inside.saveStudentReceipt(second);
        expect(await inside.loadLatestReceiptNumber()).toBe(2);
        throw new Error('undo');
      })
      .catch(() => {});
    expect(await db.loadLatestReceiptNumber()).toBe(3);
  });
});

test('the dates around a document, within its series', async () => {
  const db = await emptySchool();
  const { id: studentId } = await aStudent();
  const days = [1, 2, 3].map((day) => at(`2026-03-0${day} 10:00`));
  expect(await db.getLatestReceiptDate()).toBeUndefined();
  for (const start of days) await aReceipt({ studentId, start, sum: 1 });
  // Later than the three receipts, yet it must not show up among their dates. With a sum below 0
  // it is found by `getLatestInvoiceDate(true)` and not with false.
  await anInvoice({ studentId, start: '2026-03-09 10:00', sum: -5 });

  // `at` gives seconds, while Date wants milliseconds.
  const [first, second, third] = days.map((start) => new Date(start * 1000));
  expect(await db.getLatestReceiptDate()).toEqual(third);
  expect([await db.getBeforeReceiptDate(days[0]!), await db.getAfterReceiptDate(days[0]!)]).toEqual([
    undefined,
    second,
  ]);
  expect([await db.getBeforeReceiptDate(days[1]!), await db.getAfterReceiptDate(days[1]!)]).toEqual([first, third]);
  expect([await db.getBeforeReceiptDate(days[2]!), await db.getAfterReceiptDate(days[2]!)]).toEqual([
    second,
    undefined,
  ]);
  expect(await db.getLatestInvoiceDate(false)).toBeUndefined();
  expect(await db.getLatestInvoiceDate(true)).toEqual(new Date(2026, 2, 9, 10));
});

test('an invoice brings the VAT rate of its date, or none where it says so', async () => {
  const db = await emptySchool();
  const { id: studentId } = await aStudent();
  await anInvoice({ studentId, start: '2014-01-01', sum: 1 });
  await anInvoice({ studentId, start: '2026-01-01', sum: 1 });
  const { invoiceId } = await anInvoice({ studentId, start: '2026-01-02', sum: 1 });
  // The flag outweighs the date: the invoice of the day before has a rate, this one gets 0.
  await db.query('UPDATE invoices SET isZeroVat = 1 WHERE rowid = ?', [invoiceId]);
  const invoices = await db.loadStudentInvoicesByConfig({ associations: { invoice: { custom: { loadVat: true } } } });
  expect([...invoices].map(({ invoice }) => invoice!.vat)).toEqual([0.18, 0.17, 0]);
});

test('printed are the invoices of the chosen teachers and vehicles, and an invoiced entry is known', async () => {
  const db = await emptySchool();
  const student = await aStudent();
  // Teacher and vehicle of each invoice. Below, teacher 1 and vehicle 2 are asked for: the first
  // pair matches only the teacher and the last neither, so both conditions have to hold for the
  // mark.
  const owners = [
    [1, 1],
    [1, 2],
    [0, 0],
  ];
  const invoices = [];
  for (const [teacherId, vehicleId] of owners) {
    const invoice = await anInvoice({ studentId: student.id, start: '2026-03-05 12:00', sum: 1 });
    Object.assign(invoice, { teacherId, vehicleId });
    invoices.push(await invoice.save());
  }
  const month = [new Date(2026, 2, 1), new Date(2026, 2, 31, 23, 59, 59)] as const;
  await db.setInvoicesLikePrinted(true, [1], [2], ...month);
  expect(await db.values('SELECT originalPrinted FROM invoices')).toEqual([0, 1, 0]);

  const { studentEntry } = await aLesson({ fileId: student.files.first()!.id, start: '2026-03-05 10:00' });
  expect(await db.doesStudentEntryBelongToInvoice(studentEntry!.id)).toBe(false);
  // The entry refers to the student's invoice by the id that `deleteStudentInvoice` takes, not by
  // `invoiceId`. Once that is deleted, the entry must count as not invoiced again.
  studentEntry!.studentInvoiceId = invoices[0]!.id;
  await studentEntry!.save();
  expect(await db.doesStudentEntryBelongToInvoice(studentEntry!.id)).toBe(true);
  await db.deleteStudentInvoice(invoices[0]!.id);
  expect(await db.doesStudentEntryBelongToInvoice(studentEntry!.id)).toBe(false);
});
