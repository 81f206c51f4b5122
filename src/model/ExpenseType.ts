/*
 * Describes a kind of expense and finds how much of its VAT is recognised now. The shares are kept
 * as separate periods in expenseTypeVats, and the lookup picks one of them.
 */
import { hasMany } from '../data/associations';
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import { flag, presence } from '../data/validation';
import { today, toSeconds } from '../platform/DateUtils';
import type { RecordStore } from '../platform/RecordStore';
import { ExpenseTypeVat } from './ExpenseTypeVat';

export class ExpenseType extends record('ExpenseType', 'expenseTypes', {
  isActive: int(1),
  name: text(),
  allowNameChange: int(),
  allowActiveChange: int(),
  allowVatChange: int(),
  isDeleted: int(),
  orderIndex: int(-1),
}) {
  static readonly validations = [
    presence('id'),
    presence('name', 'נדרש שם לסוג הוצאה'),
    presence('isActive'),
    flag('isActive'),
  ];

  static readonly associations = {
    expenseTypeVat: hasMany(() => ExpenseTypeVat, 'expenseTypeId', { property: 'expenseTypeVats' }),
  };
  declare expenseTypeVats: RecordStore<ExpenseTypeVat>;

  /** The recognised share of the VAT today: the first period that holds today, else the last one. */
  getCurrentExpenseTypeVat(): ExpenseTypeVat | undefined {
    const periods = this.expenseTypeVats.records;
    // Only logs: with no periods, both the search and the fallback below give undefined, so
    // callers must handle that.
    if (!periods.length) console.error(`Expense type ${this.id} has no VAT share`);
    const now = toSeconds(today());
    // The start belongs to the period and the finish does not, so touching periods never both
    // match: with 100 to 200 and 200 to 300, a now of 200 picks the second. The fallback is last
    // in store order, not by date.
    return periods.find(({ start, finish }) => start <= now && finish > now) ?? periods.at(-1);
  }
}
