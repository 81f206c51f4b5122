import { Manager } from './Manager';

export class EntriesManager extends Manager {}

export const entriesManager = new EntriesManager();
