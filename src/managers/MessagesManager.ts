import { Manager } from './Manager';

export class MessagesManager extends Manager {}

export const messagesManager = new MessagesManager();
