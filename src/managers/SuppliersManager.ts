import { Manager } from './Manager';

export class SuppliersManager extends Manager {}

export const suppliersManager = new SuppliersManager();
