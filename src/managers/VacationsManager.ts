import { Manager } from './Manager';

export class VacationsManager extends Manager {}

export const vacationsManager = new VacationsManager();
