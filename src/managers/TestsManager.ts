import { Manager } from './Manager';

export class TestsManager extends Manager {}

export const testsManager = new TestsManager();
