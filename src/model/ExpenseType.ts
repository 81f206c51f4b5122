import { hasMany } from '../data/associations';
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import type { RecordStore } from '../platform/RecordStore';
import { ExpenseTypeVat } from './ExpenseTypeVat';

export class ExpenseType extends record('ExpenseType', 'expenseTypes', {
  isActive: int(1),
  name: text(),
  allowNameChange: int(),
  allowActiveChange: int(),
  allowVatChange: int(),
  isDeleted: int(),
  orderIndex: int(-1),
}) {
  static readonly associations = {
    expenseTypeVat: hasMany(() => ExpenseTypeVat, 'expenseTypeId', { property: 'expenseTypeVats' }),
  };
  declare expenseTypeVats: RecordStore<ExpenseTypeVat>;
}
