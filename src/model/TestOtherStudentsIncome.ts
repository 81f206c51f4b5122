/*
 * Links an income to the test of another school's student that it was received for, holding just
 * the two ids.
 */
import { service } from '../core/services';
import { belongsTo, hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { Income } from './Income';
import { TestOtherStudents } from './TestOtherStudents';

export class TestOtherStudentsIncome extends record('TestOtherStudentsIncome', 'testOtherStudentsIncomes', {
  incomeId: int(),
  testOtherStudentsId: int(),
}) {
  static readonly associations = {
    testOtherStudents: belongsTo(() => TestOtherStudents, 'testOtherStudentsId'),
    income: hasOne(() => Income, 'incomeId', { shared: true }),
  };
  declare testOtherStudents?: TestOtherStudents;
  declare income?: Income;

  /**
   * Returns the manager of incomes, so code that works through this class's manager reaches the
   * service that also serves other income records.
   */
  static getManager() {
    return service('IncomesManager');
  }
}
