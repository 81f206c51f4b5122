/*
 * Loads expenses through `expensesManager`, filtered by one owner and, through `during`, by an
 * optional period, newest first. The associations fetch the documents along with their entries, so
 * a caller gets them in one load.
 */
import type { TimeSpan } from '../../core/TimeSpan';
import { expensesManager } from '../../managers/ExpensesManager';
import type { Expense } from '../../model/Expense';
import { during } from './during';

/** The expenses of a supplier or of a type, with what their cards show. */
export async function loadExpenses(
  owner: { supplierId: number } | { expenseTypeId: number },
  span: TimeSpan | undefined,
): Promise<readonly Expense[]> {
  // Takes the owner's single key as the column to filter by: `{ supplierId: 5 }` becomes the
  // condition `supplierId` equals 5.
  const [[name, id]] = Object.entries(owner) as [[string, number]];
  const expenses = await expensesManager.loadEntries({
    associations: {
      entry: during(span),
      vehicle: { optional: true },
      supplier: { optional: true, associations: { person: {} } },
      expenseType: { optional: true, associations: { expenseTypeVat: {} } },
      expenseInvoice: { associations: { invoice: { associations: { entry: {} }, custom: { loadVat: true } } } },
      expenseReceipt: { associations: { receipt: { associations: { entry: {} } } } },
    },
    fields: { conditions: { [name]: { equals: id } } },
  });
  return expenses.records;
}
