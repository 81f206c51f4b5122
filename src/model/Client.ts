/*
 * Gives a person the role of client; the person's own details stay in the Person record that
 * personId points to.
 */
import { hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { flag, presence } from '../data/validation';
import { PersonRole } from './kinds/PersonRole';
import { Person } from './Person';

export class Client extends record(
  'Client',
  'clients',
  {
    personId: int(),
    isActive: int(1),
    exemptFromVat: int(),
    isDeleted: int(),
  },
  PersonRole,
) {
  /**
   * isActive must be present and a flag, and starts as 1; exemptFromVat only goes through the flag
   * check.
   */
  static readonly validations = [
    presence('id'),
    presence('personId'),
    presence('isActive'),
    flag('exemptFromVat'),
    flag('isActive'),
  ];

  static readonly associations = {
    person: hasOne(() => Person, 'personId'),
  };
}
