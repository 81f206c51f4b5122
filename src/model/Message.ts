import { text } from '../data/fields';
import { record } from '../data/Model';

export class Message extends record('Message', 'messages', {
  key: text(),
  value: text(),
}) {}
