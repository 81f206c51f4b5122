import { toCents } from '../../core/money';
import { defaultSupplier } from '../../schema/steps/suppliers';
import type { Database } from '../Database';
import { chosen, IN_PERIOD, IS_DONE, isChosen } from '../fragments';
import { documentsOf, EXPENSES_WITH_DOCUMENT } from '../money/documents';
import { CLAIMED_SHARE, VAT, vatAt } from '../money/vat';
import { eachPeriod, monthsOfYear } from '../periods';

type Ids = readonly number[];

/** A line of a balance: what came in or went out, with VAT and without what of it is the state's. */
export interface BalanceLine {
  type: 'הכנסות' | 'הוצאות';
  name: string;
  sum: number;
  beforeVat: number;
}

export interface MonthOfMoney {
  income: number;
  incomeBeforeVat: number;
  expenses: number;
  expensesBeforeVat: number;
}

const yearOf = (time: string) => `strftime('%Y', ${time}, 'unixepoch', 'localtime')`;

/**
 * Who sends invoices to be paid later, and since which year. The default supplier stands for many, who have no account in
 * common.
 */
const BILLING_SUPPLIERS = `
  SELECT supplierId, min(${yearOf('entries.start')}) AS since FROM expenseInvoices
  JOIN invoices ON invoices.rowid = invoiceId AND coalesce(invoices.receiptId, 0) = 0
  JOIN expenses ON expenses.rowid = expenseId
  JOIN entries ON entries.rowid = expenses.entryId AND ${IS_DONE}
  JOIN supplier ON supplier.rowid = supplierId
  JOIN people ON people.rowid = personId AND firstName IS NOT '${defaultSupplier}'
  GROUP BY supplierId`;

/**
 * A receipt from a supplier who sends invoices pays them: nothing is bought again with it. What he got in the years before
 * his first one stays as it was. A business that is exempt from VAT enters whatever it buys as a receipt.
 */
const isPurchase = (isExempt: boolean) =>
  isExempt
    ? 'true'
    : `(invoices.rowid IS NOT NULL OR NOT EXISTS (
        SELECT 1 FROM (${BILLING_SUPPLIERS}) AS billing
        WHERE billing.supplierId = owner.supplierId AND since <= ${yearOf('entries.start')}))`;

const SPENT = 'coalesce(invoices.sum, receipts.readonly_sum, 0)';
/** A receipt alone names no VAT; of an invoice's, only the claimed share comes back. */
const BOUGHT = [
  SPENT,
  `${SPENT} - coalesce(invoices.sum - invoices.sum / (1 + ${vatAt('entries.start')}), 0) * ${CLAIMED_SHARE}`,
] as const;

const total = (amount: string) => `sum(round((${amount}) * 100)) / 100`;
const totals = ([sum, beforeVat]: readonly [string, string]) =>
  `${total(sum)} AS sum, ${total(beforeVat)} AS beforeVat`;

const ofThese = (vehicles: string, teachers: string) =>
  `${isChosen('owner.vehicleId', vehicles)} AND ${isChosen('owner.teacherId', teachers)}`;

/** Sponsors and lecture invoices are for no vehicle or teacher: they belong to the school as a whole. */
const ofSchool = (vehicles: string, teachers: string) => `${vehicles} IS NULL AND ${teachers} IS NULL`;

interface Source {
  name: string;
  from: string;
  amounts: readonly [sum: string, beforeVat: string];
  condition: typeof ofThese;
}

const INVOICED = ['invoices.sum', `invoices.sum / (1 + ${VAT})`] as const;
const RECEIVED = ['receipts.readonly_sum', 'receipts.readonly_sum'] as const;

const INVOICES: readonly Source[] = [
  { name: 'תלמידים', from: documentsOf.student.invoices, amounts: INVOICED, condition: ofThese },
  { name: 'לקוחות', from: documentsOf.income.invoices, amounts: INVOICED, condition: ofThese },
  { name: 'גופי מימון', from: documentsOf.sponsor.invoices, amounts: INVOICED, condition: ofSchool },
  { name: 'הרצאות', from: documentsOf.client.invoices, amounts: INVOICED, condition: ofSchool },
];

/** What came in: with receipts alone, and with the invoice-receipts from before the business was exempt. */
const RECEIPTS: readonly Source[] = [
  { name: 'תלמידים', from: documentsOf.student.receipts, amounts: RECEIVED, condition: ofThese },
  { name: 'לקוחות', from: documentsOf.income.receipts, amounts: RECEIVED, condition: ofThese },
  { name: 'גופי מימון', from: documentsOf.sponsor.receipts, amounts: RECEIVED, condition: ofSchool },
  ...INVOICES.map((source) => ({
    ...source,
    condition: (...marks: [string, string]) => `invoices.receiptId > 0 AND ${source.condition(...marks)}`,
  })),
];

/** What invoices say; a business that is exempt from VAT issues receipts alone. */
const sources = (isExempt: boolean) => (isExempt ? RECEIPTS : INVOICES);

const sold = (isExempt: boolean) =>
  sources(isExempt).map(
    ({ name, from, amounts: [sum, beforeVat], condition }, place) => `
      SELECT ${place} AS place, '${name}' AS name, ${sum} AS sum, ${beforeVat} AS beforeVat FROM ${from}
      WHERE ${IN_PERIOD} AND ${IS_DONE} AND ${condition('?3', '?4')}`,
  );

const balance = (isExempt: boolean) =>
  [
    `SELECT * FROM (
      SELECT 'הכנסות' AS type, name, ${totals(['sum', 'beforeVat'])} FROM (${sold(isExempt).join(' UNION ALL ')})
      GROUP BY name ORDER BY min(place))`,
    `SELECT * FROM (
      SELECT 'הוצאות', coalesce(expenseTypes.name, ''), ${totals(BOUGHT)} FROM ${EXPENSES_WITH_DOCUMENT}
      LEFT JOIN expenseTypes ON expenseTypes.rowid = owner.expenseTypeId
      WHERE ${IN_PERIOD} AND ${IS_DONE} AND ${ofThese('?3', '?4')} AND ${isPurchase(isExempt)}
      GROUP BY owner.expenseTypeId ORDER BY expenseTypes.orderIndex)`,
  ].join(' UNION ALL ');

/** What the school earned and spent. */
export const turnover = {
  /** Both ends, in whole seconds, belong to the period. */
  async loadPeriodicBalance(
    this: Database,
    from: number,
    to: number,
    vehicleIds: Ids,
    isExempt: boolean,
  ): Promise<BalanceLine[]> {
    const { rows } = await this.executeQuery(balance(isExempt), [from, to, chosen(vehicleIds), null]);
    return rows as unknown as BalanceLine[];
  },

  async loadMoneyOfYear(
    this: Database,
    date: Date,
    vehicleIds: Ids,
    teacherIds: Ids,
    isExempt: boolean,
  ): Promise<MonthOfMoney[]> {
    const load = ({ from, amounts: [sum, beforeVat], condition }: Omit<Source, 'name'>) =>
      eachPeriod(this, monthsOfYear(date), {
        columns: { sum: total(sum), beforeVat: total(beforeVat) },
        from,
        where: `${IS_DONE} AND ${condition('?2', '?3')}`,
        values: [chosen(vehicleIds), chosen(teacherIds)],
      });
    const sold = await Promise.all(sources(isExempt).map(load));
    const bought = await load({
      from: EXPENSES_WITH_DOCUMENT,
      amounts: BOUGHT,
      condition: (...marks) => `${ofThese(...marks)} AND ${isPurchase(isExempt)}`,
    });
    const earned = (month: number, column: 'sum' | 'beforeVat') =>
      sold.reduce((cents, months) => cents + toCents(months[month]![column]), 0) / 100;
    return bought.map(({ sum, beforeVat }, month) => ({
      income: earned(month, 'sum'),
      incomeBeforeVat: earned(month, 'beforeVat'),
      expenses: sum,
      expensesBeforeVat: beforeVat,
    }));
  },
};
