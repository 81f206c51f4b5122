/*
 * Stores a text with its orderIndex and two flags; a new one starts active, with orderIndex -1,
 * and no field may be missing.
 */
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import { flag, presence } from '../data/validation';

export class InstantText extends record('InstantText', 'instantText', {
  text: text(),
  isDeleted: int(),
  isActive: int(1),
  orderIndex: int(-1),
}) {
  static readonly validations = [
    presence('id'),
    presence('text'),
    presence('isDeleted'),
    presence('isActive'),
    presence('orderIndex'),
    flag('isDeleted'),
    flag('isActive'),
  ];
}
