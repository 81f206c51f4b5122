/*
 * Stores a description text and its orderIndex, which starts as -1; both must be present, as must
 * the id.
 */
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import { presence } from '../data/validation';

export class IncomeDescription extends record('IncomeDescription', 'incomeDescription', {
  description: text(),
  orderIndex: int(-1),
}) {
  static readonly validations = [presence('id'), presence('description'), presence('orderIndex')];
}
