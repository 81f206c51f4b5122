import { Manager } from './Manager';

export class StudentTasksManager extends Manager {}

export const studentTasksManager = new StudentTasksManager();
