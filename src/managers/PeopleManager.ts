import { forwarding } from './forwarding';
import { Manager } from './Manager';

/** Finds people whatever their role: two never share an identity number. */
export class PeopleManager extends forwarding(Manager, 'doesPersonExist') {}

export const peopleManager = new PeopleManager();
