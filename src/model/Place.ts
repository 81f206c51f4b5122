/*
 * Defines a pickup place; the validation asks for a name, while the address has no such rule.
 */
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import { presence } from '../data/validation';

export class Place extends record('Place', 'places', {
  name: text(),
  address: text(),
  isDeleted: int(),
}) {
  static readonly validations = [presence('name', 'יש להכניס שם למקום האיסוף')];
}
