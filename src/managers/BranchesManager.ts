import { Manager } from './Manager';

export class BranchesManager extends Manager {}

export const branchesManager = new BranchesManager();
