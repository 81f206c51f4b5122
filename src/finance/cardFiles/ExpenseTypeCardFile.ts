/*
 * Lists the expenses of one type over the chosen period, each with its supplier, vehicle and
 * recognised VAT. It defines no loadBalance, so the base leaves out the summary, the opening row
 * and the colours that go by balance. Loading, drawing and the choice of period all come from the
 * base, which calls the methods here.
 */
import type { TimeSpan } from '../../core/TimeSpan';
import { expensesManager } from '../../managers/ExpensesManager';
import { reportsManager } from '../../managers/ReportsManager';
import type { Expense } from '../../model/Expense';
import type { ExpenseType } from '../../model/ExpenseType';
import { CardFile, expenseCells } from './CardFile';
import { loadExpenses } from './loadExpenses';

/** All expenses of one type. */
export class ExpenseTypeCardFile extends CardFile<ExpenseType, Expense> {
  static override readonly tag: string = 'expense-type-card-file';

  expenseTypeId = 0;

  protected override readonly columns = { date: 130, type: 70, supplier: 130, vehicle: 130, vat: 65, price: 65 };

  protected override loadParty() {
    return expensesManager.loadExpenseTypeByIdAndConfig(this.expenseTypeId, {});
  }

  protected override titleOf({ name }: ExpenseType) {
    return `כרטסת לסוג הוצאה: ${name}`;
  }

  protected override loadItems(span: TimeSpan | undefined) {
    return loadExpenses({ expenseTypeId: this.expenseTypeId }, span);
  }

  /**
   * An expense without a supplier leaves that cell undefined instead of failing.
   */
  protected override cellsOf(expense: Expense) {
    return { ...expenseCells(expense), supplier: expense.supplier?.getFormattedName() };
  }

  protected override send(expenseType: ExpenseType, period: TimeSpan | null) {
    return reportsManager.sendExpensesForExpenseType({ period, rows: this.items, expenseType });
  }
}
