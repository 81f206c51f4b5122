import { Manager } from './Manager';

export class OtherStudentsManager extends Manager {}

export const otherStudentsManager = new OtherStudentsManager();
