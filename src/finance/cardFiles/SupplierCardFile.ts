/*
 * Shows the expenses of one supplier with a running balance, which the base reckons back from the
 * balance at the end of the period. The vehicle and VAT cells are shared with the card of expense
 * types; the name of the expense type is added here.
 */
import type { TimeSpan } from '../../core/TimeSpan';
import { reportsManager } from '../../managers/ReportsManager';
import { suppliersManager } from '../../managers/SuppliersManager';
import type { Expense } from '../../model/Expense';
import type { Supplier } from '../../model/Supplier';
import { CardFile, expenseCells } from './CardFile';
import { loadExpenses } from './loadExpenses';

/** What a supplier has billed the school and was paid. */
export class SupplierCardFile extends CardFile<Supplier, Expense> {
  static override readonly tag: string = 'supplier-card-file';

  supplierId = 0;

  protected override readonly columns = {
    date: 130,
    type: 70,
    expense: 130,
    vehicle: 130,
    vat: 65,
    price: 65,
    balance: 50,
  };
  protected override readonly paidText = 'סך הכל תשלום לספק';

  protected override loadParty() {
    return suppliersManager.loadSupplierByIdAndConfig(this.supplierId, { associations: { person: {} } });
  }

  protected override titleOf(supplier: Supplier) {
    return `כרטסת לספק: ${supplier.getFormattedName()}`;
  }

  /**
   * The balance is asked for by date, apart from the rows, so movements before the period still
   * count: they turn up in the opening row.
   */
  protected override loadBalance(date: Date | undefined) {
    return suppliersManager.loadBalanceByDate(this.supplierId, date);
  }

  protected override loadItems(span: TimeSpan | undefined) {
    return loadExpenses({ supplierId: this.supplierId }, span);
  }

  protected override cellsOf(expense: Expense) {
    return { ...expenseCells(expense), expense: expense.expenseType?.name };
  }

  protected override send(supplier: Supplier, period: TimeSpan | null) {
    return reportsManager.sendExpensesForSupplier({ period, rows: this.items, supplier });
  }
}
