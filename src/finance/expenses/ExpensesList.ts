/*
 * Shows the expenses of one month as rows, newest first, and offers what can be done with each.
 * The rows come from load, which takes the bounds of the month from MonthList, and the columns
 * draw them. Editing, adding and the supplier's card open other screens by way of events, while
 * deletion uses the same definition as the editor.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { expensesManager } from '../../managers/ExpensesManager';
import type { Expense } from '../../model/Expense';
import type { Column } from '../../platform/ui';
import { kindColumn, MonthList, momentColumn, sumColumn } from '../partners/MonthList';
import { nameOfVehicle } from '../partners/nameOfVehicle';
import { newestFirst } from '../partners/newestFirst';
import { expenseDeletion } from './expenseDeletion';

const { ExpenseCreationRequested, ExpenseEditionRequested, SupplierCardFileRequested } = controllerEvents;

/** What the school paid its suppliers, or was billed by them, in a month. */
export class ExpensesList extends MonthList<Expense> {
  static override readonly tag: string = 'expenses-list';

  /**
   * Supplier and type are loaded as optional, so their renderers must cope with an expense that
   * lacks them and then show an empty cell.
   */
  protected override readonly columns: readonly Column<Expense>[] = [
    momentColumn,
    { title: 'ספק', width: '18%', main: true, renderer: ({ supplier }) => supplier?.getFormattedName() },
    { title: 'כמות', width: '5%', field: 'amount' },
    { title: 'סוג הוצאה', width: '12%', renderer: ({ expenseType }) => expenseType?.name },
    {
      title: 'מהות',
      width: '7%',
      field: 'expenseEssence',
      // The editor stores 1 for equipment and 0 for regular.
      renderer: ({ expenseEssence }) => (expenseEssence ? 'ציוד' : 'רגיל'),
    },
    { title: 'רכב', width: '12%', renderer: nameOfVehicle },
    sumColumn('12%'),
    kindColumn('סוג מסמך'),
  ];

  protected override build(): void {
    this.title = 'הוצאות';
    super.build();
  }

  /**
   * The month is a condition on the entry, because the start is kept there and not in the expense.
   * Both document links are requested, as an expense has either an invoice or a receipt.
   */
  protected override load() {
    return expensesManager.loadEntries({
      associations: {
        entry: { fields: { conditions: { start: { between: this.seconds } }, order: newestFirst } },
        supplier: { optional: true, associations: { person: {} } },
        expenseType: { optional: true },
        vehicle: { optional: true },
        expenseInvoice: { associations: { invoice: {} } },
        expenseReceipt: { associations: { receipt: {} } },
      },
    });
  }

  protected override actions(expense: Expense) {
    // The card needs just the id, which the expense holds itself, whereas the contact actions need
    // the loaded supplier.
    const { id: expenseId, supplier, supplierId } = expense;
    return [
      { text: 'עריכה', icon: 'Pencil', tap: () => this.edit(new ExpenseEditionRequested({ expenseId })) },
      { text: 'מחיקה', icon: 'trash', tap: () => this.delete(expense) },
      ...this.contacts(supplier, ['חייג לספק', 'שלח מסרון לספק']),
      { text: 'כרטסת ספק', icon: 'Bill', tap: () => this.fire(new SupplierCardFileRequested({ supplierId })) },
    ];
  }

  protected override readonly deletion = expenseDeletion;

  protected override addItem() {
    return this.edit(new ExpenseCreationRequested());
  }
}
