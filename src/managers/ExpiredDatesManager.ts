import { Manager } from './Manager';

export class ExpiredDatesManager extends Manager {}

export const expiredDatesManager = new ExpiredDatesManager();
