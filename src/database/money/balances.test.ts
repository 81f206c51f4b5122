/*
 * Checks the balances of students, clients and suppliers against a database that each test gets
 * from `emptySchool`. The rows of `cases` drive the student tests: one thing happens to a student
 * who starts at 10, and the row names the balance left. The same rows serve again to check when
 * the file of a student who passed closes. `toBe` compares exactly, so sums with cents must come
 * out without a floating point remainder.
 */
import { describe, expect, test } from 'vitest';
import {
  aCharge,
  aLesson,
  anAgreement,
  anInvoice,
  aReceipt,
  aStudent,
  aTeacher,
  aTest,
  aTheory,
  at,
  emptySchool,
} from '../../../test/school';
import { Client } from '../../model/Client';
import { Entry } from '../../model/Entry';
import { Expense } from '../../model/Expense';
import { ExpenseInvoice } from '../../model/ExpenseInvoice';
import { Income } from '../../model/Income';
import { IncomeInvoice } from '../../model/IncomeInvoice';
import { IncomeReceipt } from '../../model/IncomeReceipt';
import { Invoice } from '../../model/Invoice';
import { InvoiceStudentEntry } from '../../model/InvoiceStudentEntry';
import { InvoiceStudentFileAgreement } from '../../model/InvoiceStudentFileAgreement';
import { Receipt } from '../../model/Receipt';
import { Sponsor } from '../../model/Sponsor';
import { SponsorInvoice } from '../../model/SponsorInvoice';
import type { Student } from '../../model/Student';
import { StudentReceipt } from '../../model/StudentReceipt';
import { Supplier } from '../../model/Supplier';
import { Test } from '../../model/Test';

const DAY = '2026-03-01 10:00';
type Ids = { studentId: number; fileId: number };

/**
 * Answers the id of the invoice, not of the link, because the rows that bill an entry or an
 * agreement refer to the invoice. That id is known only after the save.
 */
async function billSponsor(sum: number, status = 2): Promise<number> {
  const sponsor = await new Sponsor().save();
  const invoice = new Invoice({ sum });
  invoice.entry = new Entry({ start: at(DAY), finish: at(DAY), status });
  const link = new SponsorInvoice({ sponsorId: sponsor.id });
  link.invoice = invoice;
  return (await link.saveIncludingHasOneAssociations()).invoiceId;
}

/**
 * Has a sponsor billed for the full price of a new lesson. Status 3 cancels the sponsor's invoice
 * and `isDeleted` 1 takes the lesson off it; either way the student owes the lesson again: 10 -
 * 70.1 = -60.1. A status left out falls to the default 2 of `billSponsor`.
 */
async function billEntry(fileId: number, status?: number, isDeleted = 0) {
  const { studentEntryId } = await aLesson({ fileId, start: DAY, price: 70.1 });
  await new InvoiceStudentEntry({ invoiceId: await billSponsor(70.1, status), studentEntryId, isDeleted }).save();
}

/**
 * Needs a student whose first file has an agreement. Each call brings another sponsor and invoice,
 * so calling it twice checks that several bills for one agreement add up.
 */
async function billAgreement(student: Student, sum: number) {
  const [link] = student.files.first()!.studentFileAgreements;
  const invoiceId = await billSponsor(sum);
  await new InvoiceStudentFileAgreement({ invoiceId, studentFileAgreementId: link!.id, sum }).save();
}

/** What happened to a student whose opening balance is 10, and the balance that is left. */
const cases: [string, (ids: Ids, student: Student) => Promise<unknown>, number][] = [
  ['nothing', async () => {}, 10],
  ['a lesson', ({ fileId }) => aLesson({ fileId, start: DAY, price: 100.1 }), -90.1],
  ['a reserved lesson', ({ fileId }) => aLesson({ fileId, start: DAY, price: 100, status: 1 }), 10],
  ['a cancelled lesson', ({ fileId }) => aLesson({ fileId, start: DAY, price: 100, status: 3 }), 10],
  ['a lesson cancelled and charged', ({ fileId }) => aLesson({ fileId, start: DAY, price: 100, status: 4 }), -90],
  ['a lesson without a price', ({ fileId }) => aLesson({ fileId, start: DAY }), 10],
  [
    'tests and theory',
    async ({ fileId }) => {
      await aTest({ fileId, start: DAY, price: 20, passed: 0 });
      await aTest({ fileId, start: DAY, price: 5, passed: 0, isInternal: 1 });
      await aTheory({ fileId, start: DAY, price: 1 });
    },
    -16,
  ],
  ['a discount of one shekel', ({ fileId }) => aCharge({ fileId, start: DAY, price: -1 }), 11],
  ['a charge cancelled and charged', ({ fileId }) => aCharge({ fileId, start: DAY, price: 50, status: 4 }), 10],
  ['a receipt', ({ studentId }) => aReceipt({ studentId, start: DAY, sum: 30 }), 40],
  ['a cancelled receipt', ({ studentId }) => aReceipt({ studentId, start: DAY, sum: 30, status: 3 }), 10],
  ['an invoice', ({ studentId }) => anInvoice({ studentId, start: DAY, sum: 30 }), 10],
  ['an invoice-receipt', ({ studentId }) => anInvoice({ studentId, start: DAY, sum: 30, withReceipt: true }), 40],
  [
    'a receipt that an invoice took up later',
    async ({ studentId }) => {
      // The same receipt is now reached in two ways, through the invoice and through a link of its
      // own. It must count once: 10 + 30 = 40, not 70.
      const { invoice } = await anInvoice({ studentId, start: DAY, sum: 30, withReceipt: true });
      await new StudentReceipt({ studentId, receiptId: invoice!.receiptId }).save();
    },
    40,
  ],
  ['a lesson that a sponsor pays', ({ fileId }) => billEntry(fileId), 10],
  ['a lesson whose sponsor invoice was cancelled', ({ fileId }) => billEntry(fileId, 3), -60.1],
  ['a lesson that was taken off the invoice of a sponsor', ({ fileId }) => billEntry(fileId, 2, 1), -60.1],
];

describe('a student', () => {
  test.each(cases)('%s', async (_, happens, expected) => {
    const db = await emptySchool();
    const student = await aStudent({ student: { existingBalance: 10 } });
    const studentId = student.id;
    await happens({ studentId, fileId: student.files.first()!.id }, student);
    expect(await db.getStudentBalanceNoCache(studentId)).toBe(expected);
    // Months count from 0, so this is 28 February, the day before `DAY`. What the case did on 1
    // March must not show yet, and only the opening balance is left.
    expect(await db.getStudentBalanceNoCache(studentId, new Date(2026, 1, 28))).toBe(10);
    // The list of debtors must agree with the single balance, with the sign turned: -90.1 shows
    // there as 90.1, and a student at 10 or more isn't listed. The 0 asks for the students of all
    // teachers.
    const owing = (await db.loadDataStudentsNegBalance([0])).map(({ balance }) => balance);
    expect(owing).toEqual(expected < 0 ? [-expected] : []);
  });

  test('an agreement lowers it, and what a sponsor was billed for it raises it', async () => {
    const db = await emptySchool();
    const { id: agreementId } = await anAgreement({ agreementPrice: 3000, agreementType: 2 });
    const student = await aStudent({ agreementId });
    expect(await db.getStudentBalanceNoCache(student.id)).toBe(-3000);
    await billAgreement(student, 1000);
    expect(await db.getStudentBalanceNoCache(student.id)).toBe(-2000);
    await billAgreement(student, 2000);
    expect(await db.getStudentBalanceNoCache(student.id)).toBe(0);
  });

  test('what a sponsor is billed for counts at once, and no longer when it is taken back', async () => {
    const db = await emptySchool();
    const student = await aStudent();
    const { studentEntryId } = await aLesson({ fileId: student.files.first()!.id, start: DAY, price: 70 });
    // Reading the balance before the sponsor is billed matters: the temp table `billedEntries` is
    // then already set up on this connection, so the link saved next has to reach it through the
    // INSERT trigger.
    expect(await db.getStudentBalanceNoCache(student.id)).toBe(-70);
    const link = await new InvoiceStudentEntry({ invoiceId: await billSponsor(70), studentEntryId }).save();
    expect(await db.getStudentBalanceNoCache(student.id)).toBe(0);
    // Moves the bill to another entry id. The triggers only add pairs, so the old one stays in
    // `billedEntries`; the join in `BILLED_ENTRIES` compares it with the link as it is now and
    // drops it, and the lesson is owed again.
    link.studentEntryId++;
    await link.save();
    expect(await db.getStudentBalanceNoCache(student.id)).toBe(-70);
  });

  test('the file of a student who passed closes exactly when the balance shown is 0', async () => {
    const db = await emptySchool();
    for (const [, happens, expected] of cases) {
      for (const difference of [0, 0.01]) {
        // A case moves the balance by `expected` - 10, so this opening balance ends at exactly
        // `difference`. For the lesson of 100.1 it is 10 + 90.1 = 100.1, which the lesson uses up;
        // with 0.01 more, one cent is left and the file must stay open.
        const student = await aStudent({ student: { existingBalance: 10 - expected + difference } });
        const file = student.files.first()!;
        await happens({ studentId: student.id, fileId: file.id }, student);
        // The test is free, so it leaves the balance alone. It is passed only in a second save,
        // once the money of the case is in place.
        const driving = await aTest({ fileId: file.id, start: DAY, passed: 2, price: 0 });
        driving.passed = Test.PASSED;
        await driving.save();
        expect(await db.getStudentBalanceNoCache(student.id)).toBe(difference);
        expect(await db.number('SELECT active FROM studentFiles WHERE rowid = ?', [file.id])).toBe(difference ? 1 : 0);
      }
    }
  });

  test('open reservations count apart, and no student has no balance', async () => {
    const db = await emptySchool();
    const student = await aStudent();
    expect(await db.loadReservationBalance(student.id)).toBe(0);
    const fileId = student.files.first()!.id;
    await aLesson({ fileId, start: DAY, price: 100.1, status: 1 });
    await aTest({ fileId, start: DAY, price: 200.2 });
    await aLesson({ fileId, start: DAY, status: 1 });
    expect(await db.loadReservationBalance(student.id)).toBe(-300.3);
    const other = await aStudent();
    expect(await db.loadBalancesOfStudents([student.id, other.id])).toMatchObject([
      { balanceWithReservations: -300.3 },
      { balanceWithReservations: 0 },
    ]);
    // The id 0 stands for no student, and null keeps that apart from a student whose balance is 0.
    expect(await db.getStudentBalanceNoCache(0)).toBeNull();
  });

  test('debts are listed by teacher, with what the list shows of each student', async () => {
    const db = await emptySchool();
    const [first, second] = [await aTeacher(), await aTeacher()];
    const student = await aStudent({ file: { defaultTeacherId: first.id } });
    const fileId = student.files.first()!.id;
    await aLesson({ fileId, start: DAY, price: 100 });
    await aTest({ fileId, start: '2026-04-01 08:00', price: 0 });
    // The internal test is later but must not give `testDate`, which stays at 1 April. Both tests
    // are free, so the debt is the lesson's 100 alone.
    await aTest({ fileId, start: '2026-05-01 08:00', price: 0, isInternal: 1 });
    // The student's file names the first teacher. Asking for the second finds nobody, an empty
    // list matches no teacher at all, and a 0 in the list lifts the filter whatever stands beside
    // it.
    expect(await db.loadDataStudentsNegBalance([second.id])).toEqual([]);
    expect(await db.loadDataStudentsNegBalance([])).toEqual([]);
    expect(await db.loadDataStudentsNegBalance([0, second.id])).toHaveLength(1);
    expect(await db.loadDataStudentsNegBalance([first.id])).toEqual([
      {
        studentId: student.id,
        firstName: 'נועה',
        lastName: 'לוי',
        nickName: '',
        balance: 100,
        isActive: true,
        registrationFees: 0,
        numLesson: 1,
        lastLesson: at(DAY),
        testDate: at('2026-04-01 08:00'),
      },
    ]);
  });
});

test("an invoice lowers a client's balance, a receipt raises it, both in one leave it", async () => {
  const db = await emptySchool();
  const client = await new Client().save();
  const entry = (day: string) => new Entry({ start: at(day), finish: at(day), status: 2 });
  // Books an income in one of three shapes, chosen by which sum is 0: a receipt alone, an invoice
  // alone, or an invoice that carries the receipt. In the last shape the receipt hangs on the
  // invoice and gets no `IncomeReceipt`.
  const income = async (day: string, invoiceSum: number, receiptSum: number) => {
    const { id: incomeId } = await new Income({ clientId: client.id }).save();
    const receipt = new Receipt({ readonly_sum: receiptSum });
    receipt.entry = entry(day);
    if (!invoiceSum) {
      const link = new IncomeReceipt({ incomeId });
      link.receipt = receipt;
      return link.saveIncludingHasOneAssociations();
    }
    const invoice = new Invoice({ sum: invoiceSum });
    invoice.entry = entry(day);
    if (receiptSum) invoice.receipt = receipt;
    const link = new IncomeInvoice({ incomeId });
    link.invoice = invoice;
    return link.saveIncludingHasOneAssociations();
  };
  await income('2026-01-01', 500, 0);
  await income('2026-02-01', 0, 200.5);
  await income('2026-03-01', 70, 70);
  expect(await db.loadClientBalanceByDate(client.id, null)).toBe(-299.5);
  expect(await db.loadClientBalanceByDate(client.id, new Date(2026, 0, 15))).toBe(-500);
  expect(await db.loadClientBalanceByDate(client.id + 1, null)).toBe(0);

  // Once, the receipt of a cancelled income stayed valid.
  const { incomeId } = await income('2026-04-01', 0, 1000);
  // Cancels only the income itself; its receipt keeps status 2. If the balance looked at the
  // receipt alone, it would be 1000 higher, at 700.5.
  const { id: entryId } = await new Entry({ start: at('2026-04-01'), status: 3 }).save();
  await db.query('UPDATE incomes SET entryId = ? WHERE rowid = ?', [entryId, incomeId]);
  expect(await db.loadClientBalanceByDate(client.id, null)).toBe(-299.5);
});

test("a supplier's balance holds every expense that is there, whatever status old ones have", async () => {
  const db = await emptySchool();
  const supplier = await new Supplier({ existingBalance: 10 }).save();
  const expenses = [];
  for (const status of [2, 3]) {
    const expense = new Expense({ supplierId: supplier.id });
    // The expense and its invoice get the same status, so the second pair is marked 3 throughout
    // and must still count: 10 - 50.1 - 50.1 = -90.2.
    expense.entry = new Entry({ start: at(DAY), status });
    const invoice = Object.assign(new Invoice({ sum: 50.1 }), { entry: new Entry({ start: at(DAY), status }) });
    expense.expenseInvoices.add(Object.assign(new ExpenseInvoice(), { invoice }));
    expenses.push(await db.saveExpense(expense));
  }
  expect(await db.loadSupplierBalanceByDate(supplier.id, null)).toBe(-90.2);
  await db.deletingExpense(expenses[0]!.id);
  expect(await db.loadSupplierBalanceByDate(supplier.id, null)).toBe(-40.1);
  // Once, the document of a deleted expense stayed.
  await db.query('UPDATE entries SET isDeleted = 1 WHERE rowid = ?', [expenses[1]!.entryId]);
  expect(await db.loadSupplierBalanceByDate(supplier.id, null)).toBe(10);
});
