import { Manager } from './Manager';

export class StudentListColorRulesManager extends Manager {}

export const studentListColorRulesManager = new StudentListColorRulesManager();
