/*
 * Checks the VAT reports, the yearly and periodic sums, the moving of expenses between suppliers
 * or types, and the billing of lectures. Each test fills a new school through the helpers here and
 * compares report figures worked out by hand. Many documents are for 117, which at the rate of
 * 0.17 is 100 before VAT and 17 of VAT. Expected sums depend on everything entered earlier in the
 * same test, so an added document shifts the later ones.
 */
import { expect, test } from 'vitest';
import { anInvoice, aReceipt, aStudent, at, emptySchool } from '../../../test/school';
import { ClientInvoice } from '../../model/ClientInvoice';
import { Entry } from '../../model/Entry';
import { Expense } from '../../model/Expense';
import { ExpenseInvoice } from '../../model/ExpenseInvoice';
import { ExpenseReceipt } from '../../model/ExpenseReceipt';
import { ExpenseType } from '../../model/ExpenseType';
import { ExpenseTypeVat } from '../../model/ExpenseTypeVat';
import { Invoice } from '../../model/Invoice';
import { Lecture } from '../../model/Lecture';
import { Person } from '../../model/Person';
import { Receipt } from '../../model/Receipt';
import { Supplier } from '../../model/Supplier';
import { fromSeconds } from '../../platform/DateUtils';
import type { Database } from '../Database';

/**
 * Spread into the reports as their first two arguments, in seconds. The end is the last second of
 * the year.
 */
const PERIOD = [at('2025-01-01'), at('2025-12-31 23:59:59')] as const;
const day = at('2025-05-05');
/**
 * Status 2 marks what was issued or done; documents with status 3 must not show up in the sums.
 */
const moment = (start = day) => new Entry({ start, finish: start, status: 2 });

/** Of the default supplier, if no other is given. */
async function anExpense(
  expenseTypeId: number,
  expenseEssence: number,
  document: Invoice | Receipt,
  { supplierId = 1, start = day } = {},
) {
  const expense = new Expense({ expenseTypeId, expenseEssence, supplierId });
  expense.entry = moment(start);
  document.entry = moment(start);
  // The expense needs an id before a link can refer to it. The document is saved afterwards,
  // through that link.
  await expense.saveIncludingHasOneAssociations();
  const isInvoice = document instanceof Invoice;
  const link = isInvoice
    ? new ExpenseInvoice({ expenseId: expense.id })
    : new ExpenseReceipt({ expenseId: expense.id });
  // Testing `link` narrows its own type but not that of `document`, hence the casts.
  if (link instanceof ExpenseInvoice) link.invoice = document as Invoice;
  else link.receipt = document as Receipt;
  await link.saveIncludingHasOneAssociations();
  return expense;
}

/**
 * The percentage is the share of the VAT that may be claimed, from 0 to 1: with 0.5, an invoice of
 * 117 gives 8.5.
 */
async function aTypeWithShare(percentage: number): Promise<number> {
  const type = await new ExpenseType({ name: 'ציוד' }).save();
  await new ExpenseTypeVat({ expenseTypeId: type.id, percentage }).save();
  return type.id;
}

test('the rate at a time, also where no period covers it', async () => {
  const db = await emptySchool();
  // With no rates stored at all, the answer is 0.
  await db.query('DELETE FROM vats');
  expect(await db.loadVatForDate(day)).toBe(0);
  // Time 50 lies before the first period and takes its rate, 999 lies after the last one and takes
  // that one's. 199 still belongs to the first period, so both ends are included.
  await db.query('INSERT INTO vats (start, finish, vat) VALUES (100, 199, 0.1), (200, 299, 0.2)');
  expect(await Promise.all([50, 100, 199, 200, 999].map((time) => db.loadVatForDate(time)))).toEqual([
    0.1, 0.1, 0.1, 0.2, 0.2,
  ]);
});

test('the VAT that a period owes and may claim', async () => {
  const db: Database = await emptySchool();
  const studentId = (await aStudent()).id;
  await anInvoice({ studentId, sum: 117, start: day });
  await anInvoice({ studentId, sum: 234, start: day, withReceipt: true });
  // With status 3 this invoice must appear in none of the figures below.
  await anInvoice({ studentId, sum: 1000, start: day, status: 3 });
  // Marked as zero VAT, the 500 leaves the taxable total and is reported on its own.
  const free = await anInvoice({ studentId, sum: 500, start: day });
  await db.query('UPDATE invoices SET isZeroVat = 1 WHERE rowid = ?', [free.invoiceId]);

  const { total, beforeVat } = await db.transactionsMustSum(...PERIOD);
  // 117 and 234 make 351, and 351 / 1.17 is 300. The rounding absorbs the floating point error of
  // the division.
  expect([total, Math.round(beforeVat)]).toEqual([351, 300]);
  expect(await db.getVatExemptOrZeroRate(...PERIOD)).toBe(500);
  expect((await db.loadTransactionsMust(...PERIOD)).map(({ sum, vat }) => [sum, vat])).toEqual([
    [117, 0.17],
    [234, 0.17],
  ]);

  const [whole, half, none] = [await aTypeWithShare(1), await aTypeWithShare(0.5), await aTypeWithShare(0)];
  await anExpense(whole, 0, new Invoice({ sum: 117 }));
  await anExpense(half, 0, new Invoice({ sum: 117 }));
  await anExpense(none, 0, new Invoice({ sum: 117 }));
  // A receipt without an invoice gives no VAT to claim.
  await anExpense(whole, 0, new Receipt({ readonly_sum: 117 }));
  // The whole share gives 17, the half share 8.5, and the type with share 0 nothing.
  expect(await db.taxOnOtherInputs(...PERIOD)).toBeCloseTo(17 + 8.5);
  // These expenses were all entered with essence 0, so nothing falls under equipment yet.
  expect(await db.inputTaxForEquipmentAndFixedAssets(...PERIOD)).toBe(0);
  expect(await db.loadExpensesForExpenseEssence(...PERIOD, 0)).toHaveLength(3);
  const bought = (await db.loadPeriodicBalance(...PERIOD, [0], false)).filter(({ type }) => type === 'הוצאות');
  // Only VAT that can be claimed is taken off. The half share leaves 117 - 8.5 = 108.5 and the
  // share of 0 leaves 117. The whole share has an invoice at 100 and a receipt at its full 117.
  expect(bought.map(({ beforeVat }) => beforeVat).sort()).toEqual([108.5, 117, 100 + 117]);

  // What came in, as a business sees it that has become exempt since.
  await aReceipt({ studentId, sum: 50, start: day });
  const [received] = await db.loadPeriodicBalance(...PERIOD, [0], true);
  // Here only money received counts: the paid invoice of 234 and the receipt of 50 make 284, while
  // the unpaid 117 is absent. Before VAT the invoice is 200, and the receipt stays 50.
  expect(received).toEqual({ type: 'הכנסות', name: 'תלמידים', sum: 284, beforeVat: 250 });
  const months = await db.loadMoneyOfYear(fromSeconds(day), [0], [0], true);
  // Months count from 0, so index 4 is May, the month of `day`.
  expect(months[4]).toMatchObject({ income: 284, incomeBeforeVat: 250 });

  // A credit invoice whose sum is kept by its receipt alone.
  const invoice = new Invoice();
  invoice.receipt = new Receipt({ readonly_sum: -234 });
  invoice.receipt.entry = moment();
  // Essence 1 puts this expense under equipment and fixed assets.
  await anExpense(whole, 1, invoice);
  // Leaves the receipt as the only source of the sum. Of -234 the part before VAT is -200, so the
  // claim is -34.
  await db.query('UPDATE invoices SET sum = NULL WHERE rowid = ?', [invoice.id]);
  expect(await db.inputTaxForEquipmentAndFixedAssets(...PERIOD)).toBeCloseTo(-34);
});

/** A supplier's documents, and how much they say was bought from him in 2025. */
const purchases: [what: string, documents: string, bought: number][] = [
  ['paid in parts', 'invoice 1000, receipt 400, receipt 600', 1000],
  ['paid before', 'receipt 1000 2025-04-01, invoice 1000', 1000],
  ['bought the year before', 'invoice 1000 2024-12-01, receipt 1000', 0],
  ['without an invoice until the next year', 'receipt 70, invoice 1000 2026-01-05, receipt 1000 2026-01-07', 70],
  ['partly returned', 'invoice 1000, receipt 1000, invoice -200, receipt -200', 800],
  ['without invoices', 'receipt 70, receipt -20', 50],
  ['paid at once', 'invoice-receipt 50, receipt 70', 120],
  // He stands for many: one shop's invoice isn't paid by what another one got.
  ['ספק ברירת מחדל', 'invoice 1000, receipt 70', 1070],
];

test('what was bought by invoice is not bought again when it is paid', async () => {
  const db = await emptySchool();
  for (const [what, documents] of purchases) {
    // The supplier of each row is created in the same way, so the last one, who stands for many,
    // can be recognised by his name alone.
    const supplier = new Supplier();
    supplier.person = new Person({ firstName: what });
    const { id: supplierId } = await supplier.saveIncludingHasOneAssociations();
    // The type shares the supplier's name, so every row of `purchases` gets a report line that can
    // be looked up by that name.
    const { id: typeId } = await new ExpenseType({ name: what }).save();
    for (const document of documents.split(', ')) {
      // A document is written as kind, amount and optional date: "receipt 1000 2025-04-01" is a
      // payment in April, and "invoice 1000" falls on 5 May 2025.
      const [kind, amount, date = '2025-05-05'] = document.split(' ');
      const receipt = new Receipt({ readonly_sum: Number(amount) });
      const invoice = new Invoice({ sum: Number(amount) });
      // `anExpense` dates the invoice only, so the receipt inside it needs an entry of its own
      // here.
      if (kind === 'invoice-receipt') invoice.receipt = Object.assign(receipt, { entry: moment() });
      await anExpense(typeId, 0, kind === 'receipt' ? receipt : invoice, { supplierId, start: at(date) });
    }
  }
  const load = async (isExempt: boolean) => {
    const lines = await db.loadPeriodicBalance(...PERIOD, [0], isExempt);
    return new Map(lines.map(({ name, sum }) => [name, sum]));
  };
  const bought = await load(false);
  // A supplier from whom nothing was bought in the period may have no line at all, which counts as
  // 0.
  expect(purchases.map(([what]) => [what, bought.get(what) ?? 0])).toEqual(
    purchases.map(([what, , sum]) => [what, sum]),
  );
  // May alone must hold the whole total of 4110. The payment made in April therefore counts with
  // its invoice in May, not in its own month.
  const { expenses } = (await db.loadMoneyOfYear(fromSeconds(day), [0], [0], false))[4]!;
  expect(expenses).toBe(purchases.reduce((total, [, , sum]) => total + sum, 0));
  // Once exempt from VAT, the business enters as a receipt what it buys from the same supplier.
  expect((await load(true)).get('bought the year before')).toBe(1000);
});

test('suppliers and expense types: in use, last used, put in the place of another', async () => {
  const db = await emptySchool();
  const type = await aTypeWithShare(1);
  expect([await db.loadIsExpenseTypeUsedExpenses(type), await db.loadLatestExpenseTypeBySupplierId(1)]).toEqual([
    0,
    undefined,
  ]);
  const expense = await anExpense(type, 0, new Invoice({ sum: 117 }));
  // Same supplier but another type, entered later, so type 4 becomes the latest one. The supplier
  // now has two expenses, while the first type still has one.
  await anExpense(4, 0, new Invoice({ sum: 117 }));
  expect([await db.loadIsExpenseTypeUsedExpenses(type), await db.existingSupplierInExpense(1)]).toEqual([1, 2]);
  expect(await db.loadLatestExpenseTypeBySupplierId(1)).toEqual({ id: 4 });
  // Each transfer moves the expenses of the first argument to the second. Afterwards supplier 1
  // has none left.
  await db.transferExpensesByExpenseType({ id: type }, { id: 5 });
  await db.transferExpensesBySupplier({ id: 1 }, { id: 2 });
  expect(await db.loadExpenseByIdAndConfig(expense.id)).toMatchObject({ expenseTypeId: 5, supplierId: 2 });
  expect(await db.existingSupplierInExpense(1)).toBe(0);

  // Start and end are the same second as the expenses, so both limits are inclusive. The sums lie
  // two levels below the type.
  const report = await db.loadExpensesByExpenseTypeForReport(null, new Date(day * 1000), new Date(day * 1000));
  expect(report?.map(({ name, children }) => [name, children[0]?.children[0]?.sum])).toEqual([
    ['דלק', 117],
    ['סולר', 117],
  ]);
  // When nothing matches the filter the report is null, not an empty list.
  expect(await db.loadExpensesByExpenseTypeForReport([1], new Date(0), new Date())).toBeNull();
});

test('what was entered under a type without VAT can be claimed once the type is corrected, or another one', async () => {
  const db = await emptySchool();
  const [exempt, claimed] = [await aTypeWithShare(0), await aTypeWithShare(1)];
  // The invoice itself is marked as zero VAT, and that mark is never changed in this test.
  await anExpense(exempt, 0, new Invoice({ sum: 117, isZeroVat: 1 }));
  const loadClaim = () => db.taxOnOtherInputs(...PERIOD);
  expect(await loadClaim()).toBe(0);
  // The claim follows the share that the type has now, not the one it had when the invoice was
  // entered: 17 * 0.5 = 8.5. Moving the expense to the type with the whole share then gives 17.
  await db.query('UPDATE expenseTypesVats SET percentage = 0.5 WHERE expenseTypeId = ?', [exempt]);
  expect(await loadClaim()).toBeCloseTo(8.5);
  await db.transferExpensesByExpenseType({ id: exempt }, { id: claimed });
  expect(await loadClaim()).toBeCloseTo(17);
});

test('a client is billed once for a lecture', async () => {
  const db = await emptySchool();
  const lecture = new Lecture({ clientId: 1, sum: 300 });
  lecture.entry = moment();
  await db.saveLecture(lecture);
  // The limit is exclusive: one second after the lecture it is listed, and at its very start it
  // isn't.
  const billable = () => db.loadLecturesByClientUpToDate(1, fromSeconds(day + 1));
  expect(await billable()).toEqual([lecture.id]);
  // A lecture counts as use of its client even before anything is billed.
  expect([await db.existingClientInIncome(1), await db.existingClientInIncome(2)]).toEqual([1, 0]);
  expect(await db.loadLecturesByClientUpToDate(1, fromSeconds(day))).toEqual([]);
  lecture.clientInvoice = new ClientInvoice({ clientId: 1 });
  lecture.clientInvoice.invoice = new Invoice({ sum: 300 });
  lecture.clientInvoice.invoice.entry = moment();
  await lecture.clientInvoice.saveIncludingHasOneAssociations();
  // The client invoice was saved just before, so the lecture can store its id here.
  await db.saveLectures([lecture]);
  expect(await billable()).toEqual([]);
  // There is a single invoice in this database, so the subselect needs no condition. The lecture
  // keeps its link, but an invoice with status 3 no longer counts as billing it.
  await db.query('UPDATE entries SET status = 3 WHERE rowid = (SELECT entryId FROM invoices)');
  expect(await billable()).toEqual([lecture.id]);
  // Belonging to an income also counts as billed, even though the client invoice is cancelled.
  lecture.incomeId = 1;
  await db.saveLectures([lecture]);
  expect(await billable()).toEqual([]);
});
