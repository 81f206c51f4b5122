import { hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { StudentEntry } from './StudentEntry';

export class Lesson extends record('Lesson', 'lessons', { studentEntryId: int() }) {
  static readonly associations = { studentEntry: hasOne(() => StudentEntry, 'studentEntryId') };
  declare studentEntry?: StudentEntry;
}
