import { Manager } from './Manager';

export class StudentsManager extends Manager {}

export const studentsManager = new StudentsManager();
