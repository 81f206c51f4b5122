import { Manager } from './Manager';

export class BanksManager extends Manager {}

export const banksManager = new BanksManager();
