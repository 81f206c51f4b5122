import { Manager } from './Manager';

export class CalendarColorRulesManager extends Manager {}

export const calendarColorRulesManager = new CalendarColorRulesManager();
