import { hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { Entry } from './Entry';

/** A time slot of a teacher; its subject is the entry's comment. */
export class Meeting extends record('Meeting', 'meetings', { entryId: int(), teacherId: int() }) {
  static readonly associations = { entry: hasOne(() => Entry, 'entryId') };
  declare entry?: Entry;
}
