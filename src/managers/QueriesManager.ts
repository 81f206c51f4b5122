import { Manager } from './Manager';

export class QueriesManager extends Manager {}

export const queriesManager = new QueriesManager();
