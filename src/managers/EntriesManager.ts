/*
 * Offers two forwarded calls about entries through one shared instance.
 */
import { forwarding } from './forwarding';
import { Manager } from './Manager';

export class EntriesManager extends forwarding(Manager, 'getDateForEntry', 'saveHealthSignature') {}

export const entriesManager = new EntriesManager();
