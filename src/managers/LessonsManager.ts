import { Manager } from './Manager';

export class LessonsManager extends Manager {}

export const lessonsManager = new LessonsManager();
