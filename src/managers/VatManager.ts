import { EQUIPMENT, OTHER, type TaxedExpense } from '../database/money/vat';
import type { VatRange } from '../database/settings';
import { toSeconds } from '../platform/DateUtils';
import { forwarding } from './forwarding';
import { Manager } from './Manager';

/** Value-added tax: its rates, and what a period owes. Times of periods are whole seconds. */
export class VatManager extends forwarding(
  Manager,
  'getVatExemptOrZeroRate',
  'inputTaxForEquipmentAndFixedAssets',
  'loadTransactionsMust',
  'taxOnOtherInputs',
  'transactionsMustSum',
) {
  /** The rate in force, as a fraction. */
  getVatForDate(date: Date): Promise<number> {
    return this.db.loadVatForDate(toSeconds(date));
  }

  getVatForNow(): Promise<number> {
    return this.getVatForDate(new Date());
  }

  /** Puts these rates in the place of the stored ones, of which there must always be one. */
  async createTableVats(ranges: readonly VatRange[]): Promise<void> {
    if (!ranges.length) throw new Error('There are no VAT rates');
    await this.db.replaceVats(ranges);
  }

  loadExpensesForEquipmentAndFixedAssets(from: number, to: number): Promise<TaxedExpense[]> {
    return this.db.loadExpensesForExpenseEssence(from, to, EQUIPMENT);
  }

  loadExpensesForOther(from: number, to: number): Promise<TaxedExpense[]> {
    return this.db.loadExpensesForExpenseEssence(from, to, OTHER);
  }
}

export const vatManager = new VatManager();
