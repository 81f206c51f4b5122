/*
 * Stores a supplier as a role of a Person, reached through personId, and adds a balance, a contact
 * and a place in the order. A new supplier starts as active with an orderIndex of -1.
 */
import { hasOne } from '../data/associations';
import { float, int, text } from '../data/fields';
import { record } from '../data/Model';
import { flag, presence } from '../data/validation';
import { PersonRole } from './kinds/PersonRole';
import { Person } from './Person';

export class Supplier extends record(
  'Supplier',
  'supplier',
  {
    personId: int(),
    isActive: int(1),
    existingBalance: float(),
    contactPerson: text(),
    isDeleted: int(),
    orderIndex: int(-1),
  },
  PersonRole,
) {
  static readonly validations = [presence('id'), presence('personId'), presence('isActive'), flag('isActive')];

  static readonly associations = {
    person: hasOne(() => Person, 'personId'),
  };
}
