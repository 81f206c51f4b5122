import { Manager } from './Manager';

export class HolidaysManager extends Manager {}

export const holidaysManager = new HolidaysManager();
