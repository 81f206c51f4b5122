import { Manager } from './Manager';

export class PlacesManager extends Manager {}

export const placesManager = new PlacesManager();
