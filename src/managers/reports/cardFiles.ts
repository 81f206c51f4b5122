/*
 * Sends the card of a client, an expense type or a supplier. Each method takes the party out of
 * its argument and hands the rest, period and rows, to contentOf, which turns them into plain
 * data. Nothing is loaded here: the report shows the rows that the caller passes in.
 */
import type { TimeSpan } from '../../core/TimeSpan';
import type { Model } from '../../data/Model';
import type { Client } from '../../model/Client';
import type { Expense } from '../../model/Expense';
import type { ExpenseType } from '../../model/ExpenseType';
import type { Income } from '../../model/Income';
import type { Supplier } from '../../model/Supplier';
import { spanCaption } from './captions';
import { allDataOf, dataOf } from './gathering';
import { isSent } from './send';

/** The rows as the card shows them, and its period; null where it shows all. */
interface Card<R> {
  period: TimeSpan | null;
  rows: Iterable<R>;
}

const contentOf = ({ period, rows }: Card<Model>, party: Model) => ({
  caption: period ? spanCaption(period) : 'כל התנועות',
  rows: allDataOf(rows),
  party: dataOf(party),
});

export const cardFiles = {
  /** `balance` is the one that the card shows. */
  sendIncomesByClient({ client, balance, ...card }: Card<Income> & { client: Client; balance: number }) {
    // The balance is passed on as given and not added up from the rows, which may cover just a
    // part of the client's movements.
    return isSent('clientCard', () => ({ ...contentOf(card, client), balance }));
  },

  sendExpensesForExpenseType({ expenseType, ...card }: Card<Expense> & { expenseType: ExpenseType }) {
    return isSent('expenseTypeCard', () => contentOf(card, expenseType));
  },

  sendExpensesForSupplier({ supplier, ...card }: Card<Expense> & { supplier: Supplier }) {
    return isSent('supplierCard', () => contentOf(card, supplier));
  },
};
