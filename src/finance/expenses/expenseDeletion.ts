import { controllerEvents } from '../../core/events/controllerEvents';
import { expensesManager } from '../../managers/ExpensesManager';
import type { Expense } from '../../model/Expense';

/** How an expense is deleted, from the list as from the editor. */
export const expenseDeletion = (expense: Expense) => ({
  delete: () => expensesManager.deleteEntry(expense),
  event: new controllerEvents.ExpenseEdited({ expenseId: 0 }),
});
