/*
 * Stores an examiner as a role of a person: the row keeps only a person id and a deletion mark.
 */
import { hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { PersonRole } from './kinds/PersonRole';
import { Person } from './Person';

/** An examiner of the licensing office. */
export class Tester extends record('Tester', 'testers', { personId: int(), isDeleted: int() }, PersonRole) {
  static readonly associations = { person: hasOne(() => Person, 'personId') };
}
