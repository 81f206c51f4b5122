import { belongsTo } from '../data/associations';
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import { FailureReasonCategory } from './FailureReasonCategory';

/** An item of the examiner's checklist; one without a name is out of use. */
export class FailureReason extends record('FailureReason', 'failureReasons', { categoryId: int(), name: text() }) {
  static readonly associations = { failureReasonCategory: belongsTo(() => FailureReasonCategory, 'categoryId') };
  declare failureReasonCategory?: FailureReasonCategory;
}
