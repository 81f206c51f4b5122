import { hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { Person } from './Person';

export class Client extends record('Client', 'clients', {
  personId: int(),
  isActive: int(1),
  exemptFromVat: int(),
  isDeleted: int(),
}) {
  static readonly associations = {
    person: hasOne(() => Person, 'personId'),
  };
  declare person?: Person;
}
