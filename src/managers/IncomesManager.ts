import { Manager } from './Manager';

export class IncomesManager extends Manager {}

export const incomesManager = new IncomesManager();
