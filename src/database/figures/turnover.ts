import { toCents } from '../../core/money';
import type { Database } from '../Database';
import { chosen, IN_PERIOD, IS_DONE, isChosen } from '../fragments';
import { documentsOf, EXPENSES_WITH_DOCUMENT } from '../money/documents';
import { CLAIMED_SHARE, VAT } from '../money/vat';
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

const IN_ORDER = 'PARTITION BY supplierId ORDER BY date, expenseId';
/**
 * What each receipt alone pays beyond the invoices that its supplier had sent: what was bought by invoice isn't bought
 * again when it is paid. Who sends none, as the tax offices, is paid by receipts alone.
 */
const BEYOND_INVOICES = `
  SELECT expenseId, max(0, paid - max(0, coalesce(
    max(paid) OVER (${IN_ORDER} ROWS BETWEEN UNBOUNDED PRECEDING AND 1 PRECEDING), 0))) AS sum
  FROM (SELECT *, sum(change) OVER (${IN_ORDER}) AS paid FROM (
    SELECT owner.rowid AS expenseId, supplierId, entries.start AS date, iif(invoices.rowid IS NULL,
      max(0, receipts.readonly_sum), iif(invoices.receiptId > 0, 0, -invoices.sum)) AS change
    FROM ${EXPENSES_WITH_DOCUMENT} WHERE ${IS_DONE}))`;
const BOUGHT_FROM = `${EXPENSES_WITH_DOCUMENT} LEFT JOIN (${BEYOND_INVOICES}) AS beyond ON beyond.expenseId = owner.rowid`;

const SPENT = 'coalesce(invoices.sum, iif(receipts.readonly_sum > 0, beyond.sum, receipts.readonly_sum), 0)';
/** A receipt alone names no VAT; of an invoice's, only the claimed share comes back. */
const BOUGHT = [
  SPENT,
  `${SPENT} - coalesce(invoices.sum - invoices.sum / (1 + ${VAT}), 0) * ${CLAIMED_SHARE}`,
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
      SELECT 'הוצאות', coalesce(expenseTypes.name, ''), ${totals(BOUGHT)} FROM ${BOUGHT_FROM}
      LEFT JOIN expenseTypes ON expenseTypes.rowid = owner.expenseTypeId
      WHERE ${IN_PERIOD} AND ${IS_DONE} AND ${ofThese('?3', '?4')}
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
    const bought = await load({ from: BOUGHT_FROM, amounts: BOUGHT, condition: ofThese });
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
