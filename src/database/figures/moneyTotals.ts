/*
 * Sums up the money of a time span and tells how many records went into it. Small builders write
 * one SELECT for each source, and `total` joins them into a statement once, when the module is
 * loaded. The method that it returns then binds only the period and, where the statement asks for
 * them, the lists of vehicles and teachers. The marks are fixed throughout: ?1 and ?2 for the
 * period, ?3 for vehicles, ?4 for teachers.
 */
import type { TimeSpan } from '../../core/TimeSpan';
import type { Database } from '../Database';
import { chosenForSum, entriesWith, IN_PERIOD, IS_DONE, isChosen } from '../fragments';
import { documentsOf } from '../money/documents';
import { secondsOf } from '../periods';

export interface MoneyTotal {
  /**
   * In whole units with cents as a fraction, such as 150.5, and 0 when nothing was found.
   */
  amount: number;
  /** How many records the amount sums up. */
  count: number;
}

type Total = (
  this: Database,
  timeSpan: TimeSpan,
  vehicleIds: readonly number[],
  teacherIds: readonly number[],
) => Promise<MoneyTotal>;

type Party = 'student' | 'sponsor' | 'income' | 'expense';

const ofThese = (owner: string) =>
  `AND ${isChosen(`${owner}.vehicleId`, '?3')} AND ${isChosen(`${owner}.teacherId`, '?4')}`;

/**
 * Each record is rounded to cents before anything is summed, so floating-point errors cannot pile
 * up. A condition that is not empty must begin with AND.
 */
const amounts = (amount: string, from: string, condition: string) =>
  `SELECT round(${amount} * 100) AS cents FROM ${from} WHERE ${IN_PERIOD} AND ${IS_DONE} ${condition}`;

const invoices = (party: Party, condition = ofThese('owner')) =>
  amounts('invoices.sum', documentsOf[party].invoices, condition);

/**
 * Only receipts that are linked themselves. Expense totals add these to the invoices, since
 * `receipts` would bring in an invoice of 50 with a receipt a second time and make it 100.
 */
const plainReceipts = (party: Party, condition = ofThese('owner')) =>
  amounts('receipts.readonly_sum', documentsOf[party].receipts, condition);

/** An invoice with a receipt counts as a receipt too. */
const receipts = (party: Party, condition = ofThese('owner')) =>
  `${plainReceipts(party, condition)} UNION ALL ${invoices(party, `AND invoices.receiptId > 0 ${condition}`)}`;

const prices = (amount: string, condition: string) =>
  amounts(amount, entriesWith('charges'), `AND ${condition} ${ofThese('studentEntries')}`);

/** The built-in types for petrol and diesel. */
const fuel = `AND owner.expenseTypeId IN (4, 5) ${ofThese('owner')}`;

function total(...sources: string[]): Total {
  // `round` gives a real number, so the division keeps the cents: 15050.0 / 100 is 150.5. UNION
  // ALL keeps equal amounts apart; UNION would drop one of two receipts of 70.
  const statement = `SELECT sum(cents) / 100, count(*) FROM (${sources.join(' UNION ALL ')})`;
  // A statement refuses values that it has no mark for.
  const isByLists = statement.includes('?3');
  return async function (timeSpan, vehicleIds, teacherIds) {
    const { rows } = await this.query(statement, [
      ...secondsOf(timeSpan),
      ...(isByLists ? [chosenForSum(vehicleIds), chosenForSum(teacherIds)] : []),
    ]);
    // The sum of no rows is null, which becomes 0 here.
    return { amount: Number(rows[0]?.[0]) || 0, count: Number(rows[0]?.[1]) };
  };
}

const ofStudents = total(invoices('student'));

/** What a time span brought and cost. Sponsors pay for the school as a whole, so the lists leave them alone. */
export const moneyTotals = {
  sumChargesByTimeSpanAndVehicles: total(prices('price', 'price > 0')),
  sumDiscountsByTimeSpanAndVehicles: total(prices('-price', 'price < 0')),
  sumStudentInvoicesByTimeSpanAndVehicles: ofStudents,
  sumStudentsInvoicesByTimeSpanAndVehicles: ofStudents,
  sumStudentReceiptsByTimeSpanAndVehicles: total(receipts('student')),
  sumIncomeInvoicesByTimeSpanAndVehicles: total(invoices('income')),
  sumIncomeReceiptsByTimeSpanAndVehicles: total(receipts('income')),
  sumReceiptsByTimeSpanAndVehicles: total(receipts('student'), receipts('income')),
  sumSponsorInvoicesByTimeSpanAndVehicles: total(invoices('sponsor', '')),
  sumSponsorReceiptsByTimeSpanAndVehicles: total(receipts('sponsor', '')),
  sumExpenseInvoicesByTimeSpanAndVehicles: total(invoices('expense')),
  sumExpenseReceiptsByTimeSpanAndVehicles: total(receipts('expense')),
  sumExpensesByTimeSpanAndVehicles: total(invoices('expense'), plainReceipts('expense')),
  sumGasByTimeSpanAndVehicles: total(invoices('expense', fuel), plainReceipts('expense', fuel)),

  // The number of fuel documents, not the quantity of fuel.
  async countingGasByTimeSpanAndVehicles(
    this: Database,
    timeSpan: TimeSpan,
    vehicleIds: readonly number[],
    teacherIds: readonly number[],
  ): Promise<number> {
    return (await this.sumGasByTimeSpanAndVehicles(timeSpan, vehicleIds, teacherIds)).count;
  },
};
