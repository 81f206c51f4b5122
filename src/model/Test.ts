import { belongsTo, hasMany, hasOne } from '../data/associations';
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import type { RecordStore } from '../platform/RecordStore';
import { Professional } from './Professional';
import { StudentEntry } from './StudentEntry';
import { Tester } from './Tester';
import { TestFailureReason } from './TestFailureReason';

/** A driving test before the licensing office's examiner, or an internal one that the school gives. */
export class Test extends record('Test', 'tests', {
  studentEntryId: int(),
  testerId: int(),
  licenseCategory: int(),
  teacherTesterId: int(),
  testerComments: text(),
  isInternal: int(),
  passed: int(2),
  extraStatus: int(),
  extraTeacherId: int(),
  teacherTesterSettlingMethod: int(),
  teacherTesterSum: int(),
  isVehicleOccupied: int(1),
}) {
  static readonly associations = {
    tester: belongsTo(() => Tester, 'testerId'),
    professional: belongsTo(() => Professional, 'teacherTesterId'),
    studentEntry: hasOne(() => StudentEntry, 'studentEntryId'),
    testFailureReason: hasMany(() => TestFailureReason, 'testId', { property: 'failureReasons' }),
  };
  declare tester?: Tester;
  declare professional?: Professional;
  declare studentEntry?: StudentEntry;
  declare failureReasons: RecordStore<TestFailureReason>;
}
