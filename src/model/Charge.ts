import { hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { StudentEntry } from './StudentEntry';

export class Charge extends record('Charge', 'charges', { studentEntryId: int() }) {
  static readonly associations = { studentEntry: hasOne(() => StudentEntry, 'studentEntryId') };
  declare studentEntry?: StudentEntry;
}
