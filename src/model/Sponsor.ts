/*
 * Defines a sponsor as a role of a person, with a balance, a reference number and a contact; the
 * name and phone numbers live on the linked person.
 */
import { hasOne } from '../data/associations';
import { float, int, text } from '../data/fields';
import { record } from '../data/Model';
import { PersonRole } from './kinds/PersonRole';
import { Person } from './Person';

export class Sponsor extends record(
  'Sponsor',
  'sponsors',
  {
    personId: int(),
    existingBalance: float(),
    referenceNumber: text(),
    contactPerson: text(),
    isDeleted: int(),
  },
  PersonRole,
) {
  static readonly associations = {
    person: hasOne(() => Person, 'personId'),
  };
}
