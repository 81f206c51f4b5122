import { OPEN_END } from '../../model/periods';
import type { Database } from '../Database';
import { chosen, fullName, IN_PERIOD, IS_DONE } from '../fragments';
import { documentsOf, issuedIn, OF_CHOSEN } from './documents';

/** The rate at a time: the last one that has begun, and before all periods the first. */
export const vatAt = (time: string) => `coalesce(
  (SELECT vat FROM vats WHERE start <= ${time} ORDER BY start DESC LIMIT 1),
  (SELECT vat FROM vats ORDER BY start LIMIT 1), 0)`;

/** The rate of an invoice: none where it says so. */
export const VAT = `iif(invoices.isZeroVat = 1, 0, ${vatAt('entries.start')})`;

/** An invoice of the school, the one it is for, and what it says. */
const sales = (source: string, party: string, partyId: string, subject: string, condition = '') => `
  SELECT entries.start AS date, invoices.sum AS sum, ${VAT} AS vat, invoices.isZeroVat = 1 AS isZeroVat,
    ${fullName()} AS name, ${subject} AS description
  ${issuedIn(source, party, partyId)} ${condition}`;

/** Those of chosen vehicles and teachers, or of all where the choice is left out. */
const SALES = [
  sales(documentsOf.student.invoices, 'students', 'studentId', 'invoices.description', OF_CHOSEN),
  sales(documentsOf.sponsor.invoices, 'sponsors', 'sponsorId', 'invoices.description'),
  sales(documentsOf.income.invoices, 'clients', 'clientId', 'owner.description', OF_CHOSEN),
  sales(documentsOf.client.invoices, 'clients', 'clientId', 'invoices.description'),
].join(' UNION ALL ');

/** The share of an expense's VAT that may be claimed on its date. */
export const CLAIMED_SHARE = `coalesce((
  SELECT percentage FROM expenseTypesVats AS shares
  WHERE shares.expenseTypeId = owner.expenseTypeId AND shares.isDeleted IS NOT 1
    AND coalesce(shares.start, 0) <= entries.start AND entries.start <= coalesce(shares.finish, ${OPEN_END})
  ORDER BY shares.start DESC LIMIT 1), 0)`;

/**
 * Expenses that came with an invoice; a receipt alone carries no VAT to claim. Whether any can be claimed is up to the type
 * as it is now: the invoice only repeats what the type was like when it was entered.
 */
const EXPENSES = `
  SELECT entries.start, ${fullName()},
    ${CLAIMED_SHARE},
    coalesce(invoices.sum, receipts.readonly_sum, 0), ${vatAt('entries.start')}
  FROM ${documentsOf.expense.invoices}
  LEFT JOIN receipts ON receipts.rowid = invoices.receiptId
  LEFT JOIN supplier ON supplier.rowid = owner.supplierId
  LEFT JOIN people ON people.rowid = supplier.personId
  WHERE ${IN_PERIOD} AND ${IS_DONE} ${OF_CHOSEN} AND coalesce(owner.expenseEssence, 0) = ?5
  ORDER BY entries.start`;

export interface TaxedExpense {
  date: number;
  /** The supplier's name. */
  name: string;
  /** The share of the VAT that may be claimed. */
  percentage: number;
  amount: number;
  vat: number;
}

export interface TaxedSale {
  date: number;
  name: string;
  description: string;
  sum: number;
  vat: number;
}

type Ids = readonly number[];

/** What an expense was for: equipment and fixed assets, or anything else. */
export const EQUIPMENT = 1;
export const OTHER = 0;

async function recognizedVat(
  db: Database,
  ...of: Parameters<typeof vat.loadExpensesForExpenseEssence>
): Promise<number> {
  const expenses = await db.loadExpensesForExpenseEssence(...of);
  return expenses.reduce((sum, { amount, vat, percentage }) => sum + (amount - amount / (1 + vat)) * percentage, 0);
}

/** Value-added tax; times are whole seconds, and both ends belong to a period. */
export const vat = {
  /** The rate in force, as a fraction. */
  loadVatForDate(this: Database, time: number): Promise<number> {
    return this.number(`SELECT ${vatAt('?1')}`, [time]);
  },

  /** What the school sold without VAT. */
  getVatExemptOrZeroRate(this: Database, from: number, to: number): Promise<number> {
    return this.number(`SELECT sum(round(sum * 100)) / 100 FROM (${SALES}) WHERE isZeroVat`, [from, to]);
  },

  /** What the school, or some of its vehicles and teachers, sold with VAT: the whole, and the same without its VAT. */
  async transactionsMustSum(
    this: Database,
    from: number,
    to: number,
    vehicleIds: Ids = [0],
    teacherIds: Ids = [0],
  ): Promise<{ total: number; beforeVat: number }> {
    const { rows } = await this.query(
      `SELECT sum(round(sum * 100)) / 100, sum(sum / (1 + vat)) FROM (${SALES})
       WHERE NOT coalesce(isZeroVat, 0)`,
      [from, to, chosen(vehicleIds), chosen(teacherIds)],
    );
    return { total: Number(rows[0]?.[0]) || 0, beforeVat: Number(rows[0]?.[1]) || 0 };
  },

  async loadTransactionsMust(this: Database, from: number, to: number): Promise<TaxedSale[]> {
    const { rows } = await this.executeQuery(
      `SELECT date, name, coalesce(description, '') AS description, sum, vat FROM (${SALES})
       WHERE NOT coalesce(isZeroVat, 0) ORDER BY date`,
      [from, to],
    );
    return rows as unknown as TaxedSale[];
  },

  inputTaxForEquipmentAndFixedAssets(
    this: Database,
    from: number,
    to: number,
    vehicleIds?: Ids,
    teacherIds?: Ids,
  ): Promise<number> {
    return recognizedVat(this, from, to, EQUIPMENT, vehicleIds, teacherIds);
  },

  taxOnOtherInputs(this: Database, from: number, to: number, vehicleIds?: Ids, teacherIds?: Ids): Promise<number> {
    return recognizedVat(this, from, to, OTHER, vehicleIds, teacherIds);
  },

  async loadExpensesForExpenseEssence(
    this: Database,
    from: number,
    to: number,
    essence: number,
    vehicleIds: Ids = [0],
    teacherIds: Ids = [0],
  ): Promise<TaxedExpense[]> {
    const { rows } = await this.query(EXPENSES, [from, to, chosen(vehicleIds), chosen(teacherIds), essence]);
    return rows.map(([date, name, percentage, amount, rate]) => ({
      date: Number(date),
      name: String(name),
      percentage: Number(percentage),
      amount: Number(amount),
      vat: Number(rate),
    }));
  },
};
