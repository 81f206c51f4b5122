import { Manager } from './Manager';

export class LicensesManager extends Manager {}

export const licensesManager = new LicensesManager();
