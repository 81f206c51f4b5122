import { Manager } from './Manager';

export class VehiclesManager extends Manager {}

export const vehiclesManager = new VehiclesManager();
