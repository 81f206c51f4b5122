import { Manager } from './Manager';

export class ProfessionalManager extends Manager {}

export const professionalManager = new ProfessionalManager();
