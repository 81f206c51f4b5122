import { Manager } from './Manager';

export class ClientsManager extends Manager {}

export const clientsManager = new ClientsManager();
