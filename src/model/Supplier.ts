import { hasOne } from '../data/associations';
import { float, int, text } from '../data/fields';
import { record } from '../data/Model';
import { Person } from './Person';

export class Supplier extends record('Supplier', 'supplier', {
  personId: int(),
  isActive: int(1),
  existingBalance: float(),
  contactPerson: text(),
  isDeleted: int(),
  orderIndex: int(-1),
}) {
  static readonly associations = {
    person: hasOne(() => Person, 'personId'),
  };
  declare person?: Person;
}
