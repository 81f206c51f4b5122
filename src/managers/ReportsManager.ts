import { Manager } from './Manager';

export class ReportsManager extends Manager {}

export const reportsManager = new ReportsManager();
