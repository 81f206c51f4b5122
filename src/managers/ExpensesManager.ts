import { Manager } from './Manager';

export class ExpensesManager extends Manager {}

export const expensesManager = new ExpensesManager();
