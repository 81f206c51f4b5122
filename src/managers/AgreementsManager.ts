import { Manager } from './Manager';

export class AgreementsManager extends Manager {}

export const agreementsManager = new AgreementsManager();
