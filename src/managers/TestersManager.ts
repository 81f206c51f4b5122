import { Manager } from './Manager';

export class TestersManager extends Manager {}

export const testersManager = new TestersManager();
