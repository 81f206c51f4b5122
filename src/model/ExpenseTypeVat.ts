/*
 * Holds the recognised share of VAT for one expense type over one period. A new period starts with
 * a share of 1 and the finish OPEN_END, and ExpenseType chooses among the periods by start and
 * finish.
 */
import { belongsTo } from '../data/associations';
import { float, int } from '../data/fields';
import { record } from '../data/Model';
import { percentage } from '../data/validation';
import { ExpenseType } from './ExpenseType';
import { OPEN_END } from './periods';

export class ExpenseTypeVat extends record('ExpenseTypeVat', 'expenseTypesVats', {
  expenseTypeId: int(),
  start: int(),
  finish: int(OPEN_END),
  percentage: float(1),
  isDeleted: int(),
}) {
  static readonly validations = [percentage('percentage')];

  static readonly associations = {
    expenseType: belongsTo(() => ExpenseType, 'expenseTypeId', { dataName: 'expenseType' }),
  };
  declare expenseType?: ExpenseType;
}
