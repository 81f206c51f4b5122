import type { TimeSpan } from '../../core/TimeSpan';
import type { Client } from '../../model/Client';
import type { Expense } from '../../model/Expense';
import type { ExpenseType } from '../../model/ExpenseType';
import type { Income } from '../../model/Income';
import type { Supplier } from '../../model/Supplier';
import { notYet } from './notYet';

/** The rows as the card shows them, and its period; null where it shows all. */
interface Card<R> {
  period: TimeSpan | null;
  rows: Iterable<R>;
}

export const cardFiles = {
  sendIncomesByClient: notYet<[card: Card<Income> & { client: Client; balance: number }], boolean>(),
  sendExpensesForExpenseType: notYet<[card: Card<Expense> & { expenseType: ExpenseType }], boolean>(),
  sendExpensesForSupplier: notYet<[card: Card<Expense> & { supplier: Supplier }], boolean>(),
};
