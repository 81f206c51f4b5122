import { int, text } from '../data/fields';
import { record } from '../data/Model';

export class Place extends record('Place', 'places', {
  name: text(),
  address: text(),
  isDeleted: int(),
}) {}
