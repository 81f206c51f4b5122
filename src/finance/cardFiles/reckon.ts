import { toCents } from '../../core/money';
import type { Expense } from '../../model/Expense';
import type { Income } from '../../model/Income';
import { Invoice } from '../../model/Invoice';

export type CardItem = Income | Expense;

export interface CardRow<R> {
  item: R;
  /** What the partner had or owed right after it. */
  balance: number;
}

export const amountOf = (item: CardItem): number => item.findDocument()?.getSum() ?? 0;

/** An invoice that nobody has paid with it. */
export function isOwed(item: CardItem): boolean {
  const document = item.findDocument();
  return document instanceof Invoice && !document.isInvoiceAndReceipt();
}

/** By how many cents it changed the balance. An invoice-receipt bills and is paid at once. */
export function effectOf(item: CardItem): number {
  if (item.findDocument() instanceof Invoice) return isOwed(item) ? -toCents(amountOf(item)) : 0;
  return toCents(amountOf(item));
}

/** What was paid, with receipts and with invoice-receipts. */
export const sumPaid = (items: readonly CardItem[]): number =>
  items.reduce((cents, item) => cents + (isOwed(item) ? 0 : toCents(amountOf(item))), 0) / 100;

/** Reckons the balances backwards from the last one, newest first, and answers what there was before them all. */
export function reckonBalances<R>(
  items: readonly R[],
  last: number,
  effectOf: (item: R) => number,
): { rows: CardRow<R>[]; opening: number } {
  let cents = toCents(last);
  const rows = items.map((item) => {
    const row = { item, balance: cents / 100 };
    cents -= effectOf(item);
    return row;
  });
  return { rows, opening: cents / 100 };
}
