import { int, text } from '../data/fields';
import { record } from '../data/Model';

export class IncomeDescription extends record('IncomeDescription', 'incomeDescription', {
  description: text(),
  orderIndex: int(-1),
}) {}
