/*
 * Stores a VAT rate for a period, open-ended unless finish is given.
 */
import { float, int } from '../data/fields';
import { record } from '../data/Model';
import { OPEN_END } from './periods';

export class Vat extends record('Vat', 'vats', {
  start: int(),
  finish: int(OPEN_END),
  vat: float(-1),
}) {}
