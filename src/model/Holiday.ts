import { int, text } from '../data/fields';
import { record } from '../data/Model';

/** A named day or span above the calendar's days. */
export class Holiday extends record('Holiday', 'holidays', {
  name: text(),
  start: int(),
  finish: int(9999999999),
  type: int(),
}) {}
