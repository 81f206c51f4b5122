import type { Expense } from '../../model/Expense';
import type { Income } from '../../model/Income';

type MoneyItem = Income | Expense;

/** Expenses of one day mostly have one hour: what was entered later is the newer. */
export const newestFirst = (a: MoneyItem, b: MoneyItem): number =>
  b.getEntry().start - a.getEntry().start || b.id - a.id;
