import { writeAmount } from '../core/money';

/** An amount keeps its minus on its left in a Hebrew line. */
export const drawAmount = (amount: number): Node => <bdi dir="ltr">{writeAmount(amount)}</bdi>;

/** The style of a balance: what is owed stands out, and so does what is left. */
export const balanceClass = (balance: number): string => (balance < 0 ? 'debt' : balance > 0 ? 'credit' : '');
