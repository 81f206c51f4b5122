import { Manager } from './Manager';

export class ChargesManager extends Manager {}

export const chargesManager = new ChargesManager();
