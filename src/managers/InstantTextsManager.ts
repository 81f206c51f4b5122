import { Manager } from './Manager';

export class InstantTextsManager extends Manager {}

export const instantTextsManager = new InstantTextsManager();
