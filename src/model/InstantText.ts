import { int, text } from '../data/fields';
import { record } from '../data/Model';

export class InstantText extends record('InstantText', 'instantText', {
  text: text(),
  isDeleted: int(),
  isActive: int(1),
  orderIndex: int(-1),
}) {}
