/*
 * Checks how reports and sums of the database filter by lists of vehicle and teacher ids. Three
 * owners get the same set of records with amounts of 1, 10 and 100, the last without a teacher or
 * vehicle, so the digits of a total show whose records were found: 111 is all, 1 only the first.
 * Each load is wrapped to give one number and asked with four pairs of lists, and the four answers
 * are compared in that order.
 */
import { expect, test } from 'vitest';
import {
  aCharge,
  aLesson,
  anEntry,
  anInvoice,
  aReceipt,
  aStudent,
  aTeacher,
  aTest,
  at,
  aVehicle,
  emptySchool,
} from '../../test/school';
import { TimeSpan } from '../core/TimeSpan';
import { Expense } from '../model/Expense';
import { ExpenseInvoice } from '../model/ExpenseInvoice';
import { Income } from '../model/Income';
import { IncomeInvoice } from '../model/IncomeInvoice';
import { Invoice } from '../model/Invoice';
import { fromSeconds } from '../platform/DateUtils';
import type { Database } from './Database';

const DAY = '2026-03-01 10:00';
/**
 * The range spans one day, with DAY inside it.
 */
const [from, to] = [fromSeconds(at('2026-03-01')), fromSeconds(at('2026-03-01 23:59:59'))];
const span = new TimeSpan(from, to);
const PAYMENTS = ['chequePayments', 'creditPayments', 'appPayments', 'barterPayments'];

interface Owner {
  teacherId: number;
  vehicleId: number;
}

/** Documents, entries and a student of one owner, each for this amount or as many minutes. */
async function book(db: Database, owner: Owner, amount: number): Promise<void> {
  const { teacherId: defaultTeacherId, vehicleId: defaultVehicleId } = owner;
  const student = await aStudent({
    // The receipt raises it again.
    student: { existingBalance: -2 * amount },
    file: { defaultTeacherId, defaultVehicleId },
    person: { firstName: String(amount) },
  });
  const [studentId, fileId] = [student.id, student.files.first()!.id];
  // The price of 0 is a default that the tests and charges override; the lesson keeps it and
  // carries the amount in its minutes.
  const entry = { fileId, start: DAY, ...owner, price: 0 };
  await aLesson({ ...entry, minutes: amount });
  await aTest({ ...entry, price: amount, status: 3, passed: 2 });
  await aTest({ ...entry, price: amount, status: 3, passed: 2, isInternal: 1 });
  // The charges sum has to find the positive price and the discounts sum the negative one;
  // together they add up to zero.
  await aCharge({ ...entry, price: amount });
  await aCharge({ ...entry, price: -amount });

  const { receiptId } = await aReceipt({ studentId, start: DAY, sum: amount });
  // Each of these kinds of payment gets the full amount, so its report can be checked alone,
  // though the lines together then exceed the receipt's sum.
  for (const table of PAYMENTS) {
    await db.query(`INSERT INTO ${table} (receiptId, sum, isDeleted) VALUES (?, ?, 0)`, [receiptId, amount]);
  }
  await anInvoice({ studentId, start: DAY, sum: amount });
  // These tables have teacher and vehicle columns of their own, apart from the defaults of the
  // file, so both are set here.
  for (const table of ['studentReceipts', 'studentInvoices']) {
    await db.query(`UPDATE ${table} SET teacherId = ?, vehicleId = ? WHERE studentId = ?`, [
      defaultTeacherId,
      defaultVehicleId,
      studentId,
    ]);
  }

  // A function, because the income and the expense each need an Invoice and an entry of their own
  // to save.
  const invoice = () => Object.assign(new Invoice({ sum: amount }), { entry: anEntry({ start: DAY }) });
  const income = Object.assign(new Income(owner), { entry: anEntry({ start: DAY }) });
  income.incomeInvoices.add(Object.assign(new IncomeInvoice(), { invoice: invoice() }));
  await db.saveIncome(income);
  // The owner's only expense, so the expense report, the expense sums and the fuel sum all have to
  // find it.
  const expense = Object.assign(new Expense({ ...owner, expenseTypeId: 4 }), { entry: anEntry({ start: DAY }) });
  expense.expenseInvoices.add(Object.assign(new ExpenseInvoice(), { invoice: invoice() }));
  await db.saveExpense(expense);
}

type Ids = readonly number[];
/**
 * Vehicles come first, teachers second. Loads that pass on ...ids rely on this order; those whose
 * method wants teachers first name both and swap them.
 */
type Load = (db: Database, vehicleIds: Ids, teacherIds: Ids) => Promise<number>;

const sum = <R>(rows: readonly R[], amount: (row: R) => number) => rows.reduce((total, row) => total + amount(row), 0);
/** Students are called by their amounts. */
const byName = (rows: readonly object[]) =>
  sum(rows as { firstName?: string; name?: string }[], (row) => Number.parseInt((row.firstName ?? row.name)!, 10));

const REPORTS: Record<string, Load> = {
  'invoices that are marked as printed': async (db, vehicles, teachers) => {
    // Marks stay in the table, so without this reset a call would also count what the one before
    // it marked.
    await db.query('UPDATE invoices SET originalPrinted = 0');
    await db.setInvoicesLikePrinted(false, teachers, vehicles, from, to);
    // Two invoices of each owner are expected to be marked, so for all owners the sum is 222, and
    // half of that is 111.
    return (await db.number('SELECT sum(sum) FROM invoices WHERE originalPrinted = 1')) / 2;
  },
  cheques: async (db, ...ids) => sum(await db.loadChequePaymentsByTimespan(from, to, 0, ...ids), (line) => line.sum),
  cards: async (db, ...ids) => sum(await db.loadCreditPaymentsByTimespan(from, to, 0, ...ids), (line) => line.sum),
  applications: async (db, ...ids) => sum(await db.loadAppPaymentsByTimespan(from, to, 0, ...ids), (line) => line.sum),
  barter: async (db, ...ids) => sum(await db.loadBarterPaymentsByTimespan(from, to, 0, ...ids), (line) => line.sum),
  tests: async (db, ...ids) => sum(await db.loadTestsForReport(...ids, span), ({ price }) => price),
  'internal tests': async (db, ...ids) => sum(await db.loadInternalTestsForReport(...ids, null), ({ price }) => price),
  'the list of students': async (db, vehicles, teachers) =>
    vehicles.length ? byName((await db.loadStudentsListForReport(teachers, vehicles[0]!, 0, 1, null)).rows) : 0,
  "the students' data": async (db, vehicles, teachers) =>
    byName((await db.loadStudentDataConcentrationForReport(teachers, vehicles, 0, 0)).rows),
  'students for the ministry': async (db, _, teachers) =>
    byName((await db.loadStudentsForBroshReport(teachers.join(), 0, 1, [], 1200, null)).rows),
  balances: async (db, _, teachers) =>
    byName(await db.loadStudentsForNegBalanceReport(teachers, to, 'balance', false, false, true, true)),
  debts: async (db, _, teachers) => sum(await db.loadDataStudentsNegBalance(teachers), ({ balance }) => balance),
  'expenses by type': async (db, vehicles) =>
    sum((await db.loadExpensesByExpenseTypeForReport(vehicles, from, to)) ?? [], ({ children }) =>
      sum(children, (supplier) => sum(supplier.children, (expense) => expense.sum)),
    ),
};

const amount = (total: Promise<{ amount: number }>) => total.then(({ amount }) => amount);
/**
 * Rows run from January, so index 2 is March, the month of DAY.
 */
const march = (months: Promise<{ sum: number }[]>) => months.then((rows) => rows[2]!.sum);

/**
 * Kept apart from REPORTS because a list of just 0 finds nothing here, while there it brings all.
 */
const SUMS: Record<string, Load> = {
  "students' invoices": (db, ...ids) => amount(db.sumStudentInvoicesByTimeSpanAndVehicles(span, ...ids)),
  "students' receipts": (db, ...ids) => amount(db.sumStudentReceiptsByTimeSpanAndVehicles(span, ...ids)),
  incomes: (db, ...ids) => amount(db.sumIncomeInvoicesByTimeSpanAndVehicles(span, ...ids)),
  expenses: (db, ...ids) => amount(db.sumExpensesByTimeSpanAndVehicles(span, ...ids)),
  fuel: (db, ...ids) => amount(db.sumGasByTimeSpanAndVehicles(span, ...ids)),
  charges: (db, ...ids) => amount(db.sumChargesByTimeSpanAndVehicles(span, ...ids)),
  discounts: (db, ...ids) => amount(db.sumDiscountsByTimeSpanAndVehicles(span, ...ids)),
  'invoices of a month': (db, ...ids) => march(db.sumMonthlyInvoicesByYearFilterVehicle(from, ...ids)),
  'expenses of a month': (db, ...ids) => march(db.sumMonthlyExpensesByYearFilterVehicle(from, ...ids)),
};

test('all, one or none: a list that holds 0 brings what belongs to no teacher or vehicle, too', async () => {
  const db = await emptySchool();
  // Ids in use are not those that screens send where there is nothing to choose.
  for (let id = 1; id < 3; id++) await Promise.all([aTeacher(), aVehicle()]);
  const first = { teacherId: (await aTeacher()).id, vehicleId: (await aVehicle()).id };
  // This vehicle is out of use, yet its 10 has to be part of the totals for all.
  const second = { teacherId: (await aTeacher()).id, vehicleId: (await aVehicle({ active: 0 })).id };
  await book(db, first, 1);
  await book(db, second, 10);
  await book(db, { teacherId: 0, vehicleId: 0 }, 100);

  const answers = async (loads: Record<string, Load>) => {
    const found: Record<string, number[]> = {};
    // One after another, as the invoice load changes rows that it then reads back.
    for (const [name, load] of Object.entries(loads)) {
      // Vehicles, then teachers: 0 among others, one owner, empty lists, and 0 alone.
      found[name] = [
        await load(db, [0, 1], [0, 1]),
        await load(db, [first.vehicleId], [first.teacherId]),
        await load(db, [], []),
        await load(db, [0], [0]),
      ];
    }
    return found;
  };
  const each = (loads: Record<string, Load>, expected: number[]) =>
    Object.fromEntries(Object.keys(loads).map((name) => [name, expected]));
  expect(await answers(REPORTS)).toEqual(each(REPORTS, [111, 1, 0, 111]));
  expect(await answers(SUMS)).toEqual(each(SUMS, [111, 1, 0, 0]));
  const lessons: Load = (db, ...ids) => db.sumLessonsByTimeSpanAndVehicles(span, ...ids);
  // Minutes of 1 and 10 make 11: the 100 of the lesson without teacher and vehicle are left out
  // even when 0 is in the list.
  expect(await answers({ lessons })).toEqual({ lessons: [11, 1, 0, 0] });
});
