import { Manager } from './Manager';

export class TheorysManager extends Manager {}

export const theorysManager = new TheorysManager();
