import { int } from '../data/fields';
import { record } from '../data/Model';

/** A failure reason as recorded on one test: of the school's own student, or of another school's. */
export class TestFailureReason extends record('TestFailureReason', 'testFailureReasons', {
  testId: int(),
  failureReasonId: int(),
  severity: int(),
  testOtherStudentsId: int(),
}) {}
