import { Manager } from './Manager';

export class SponsorsManager extends Manager {}

export const sponsorsManager = new SponsorsManager();
