/*
 * Defines one dated clause of an agreement, found through agreementId. Unless told otherwise it
 * runs to OPEN_END, and its amount and prices start at -1, which keeps a real 0 distinct from a
 * value never set.
 */
import { belongsTo } from '../data/associations';
import { float, int } from '../data/fields';
import { record } from '../data/Model';
import { Agreement } from './Agreement';
import { OPEN_END } from './periods';

export class AgreementDateRange extends record('AgreementDateRange', 'agreementDateRanges', {
  agreementId: int(),
  clauseType: int(),
  start: int(),
  finish: int(OPEN_END),
  amount: int(-1),
  price: float(-1),
  priceAfter: float(-1),
  afterTest: int(-1),
  afterTestLessonPrice: int(-1),
  freeLessonsAfter: int(-1),
  isDeleted: int(),
}) {
  static readonly TYPE_LESSON = 1;
  static readonly TYPE_TEST = 2;
  static readonly TYPE_INTERNAL_TEST = 3;
  static readonly TYPE_THEORY = 4;
  static readonly TYPE_ADDITIVES = 5;

  /**
   * Agreement imports this module too, so the class is named inside a function and looked up only
   * when needed.
   */
  static readonly associations = {
    agreement: belongsTo(() => Agreement, 'agreementId'),
  };
  declare agreement?: Agreement;
}
