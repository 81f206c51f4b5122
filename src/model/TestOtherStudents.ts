import { belongsTo, hasMany, hasOne } from '../data/associations';
import { float, int, text } from '../data/fields';
import { record } from '../data/Model';
import type { RecordStore } from '../platform/RecordStore';
import { Entry } from './Entry';
import { OtherStudent } from './OtherStudent';
import { Place } from './Place';
import { Professional } from './Professional';
import { TestFailureReason } from './TestFailureReason';

/** An internal test that the school gives to a student of another school. */
export class TestOtherStudents extends record('TestOtherStudents', 'testsOtherStudents', {
  entryId: int(),
  passed: int(2),
  teacherOtherStudentId: int(),
  otherStudentId: int(),
  testerComments: text(),
  price: float(),
  pickupPlaceId: int(),
  isPaid: int(),
  coronaSignature: text('', { heavy: true }),
}) {
  static readonly associations = {
    professional: belongsTo(() => Professional, 'teacherOtherStudentId'),
    otherStudent: belongsTo(() => OtherStudent, 'otherStudentId'),
    entry: hasOne(() => Entry, 'entryId'),
    place: hasOne(() => Place, 'pickupPlaceId', { shared: true }),
    testFailureReason: hasMany(() => TestFailureReason, 'testOtherStudentsId', { property: 'failureReasons' }),
  };
  declare professional?: Professional;
  declare otherStudent?: OtherStudent;
  declare entry?: Entry;
  declare place?: Place;
  declare failureReasons: RecordStore<TestFailureReason>;
}
