import { Manager } from './Manager';

export class TestOtherStudentsIncomesManager extends Manager {}

export const testOtherStudentsIncomesManager = new TestOtherStudentsIncomesManager();
