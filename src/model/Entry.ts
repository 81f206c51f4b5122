import { int, text } from '../data/fields';
import { record } from '../data/Model';

/** The time, the comment and the status of one calendar item. */
export class Entry extends record('Entry', 'entries', {
  start: int(),
  finish: int(9999999999),
  comment: text(),
  status: int(),
  isDeleted: int(),
}) {}
