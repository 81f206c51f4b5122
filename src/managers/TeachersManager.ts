import { Manager } from './Manager';

export class TeachersManager extends Manager {}

export const teachersManager = new TeachersManager();
