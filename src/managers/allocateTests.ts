import { UserError } from '../core/UserError';
import { type Database, database } from '../database/Database';
import { AgreementDateRange } from '../model/AgreementDateRange';
import { Entry } from '../model/Entry';
import type { StudentFile } from '../model/StudentFile';
import { Test } from '../model/Test';
import { formatDate } from '../platform/formatDate';
import { newTest, type TestOptions, testsManager } from './TestsManager';

/** What is to become of a place in a school's driving tests. */
export interface TestPlace extends TestOptions {
  start: Date;
  /** The test that has the place; without one, a new test gets it. */
  testId?: number;
  /** The study file that had that test when it was shown; 0 for none. */
  heldBy?: number;
  /** Its status at that time. */
  status?: number;
  /** Who gets it: a study file with its student. A test that has the place already is cancelled where nobody does. */
  file?: StudentFile | undefined;
}

const WITH_ENTRY = { associations: { studentEntry: { associations: { entry: {}, studentFile: { optional: true } } } } };

async function giveTo(file: StudentFile, test: Test, db: Database): Promise<void> {
  const studentEntry = test.getStudentEntry();
  const price = await db.getNextPriceForEntry(AgreementDateRange.TYPE_TEST, file.id, test.getStartDate());
  // The place that a test without a student has is the teacher's choice.
  const chosenPlaceId = studentEntry.studentFileId ? 0 : studentEntry.pickupPlaceId;
  studentEntry.giveTo(file);
  studentEntry.setData({
    vehicleId: file.defaultVehicleId,
    teacherId: file.defaultTeacherId,
    pickupPlaceId: file.student?.pickupPlaceId || chosenPlaceId,
    price: price ?? 0,
  });
}

/** The test that has the place, if it still is as it was shown. */
async function findShown({ testId = 0, heldBy, status }: TestPlace, db: Database): Promise<Test | undefined> {
  const test = await db.loadRecordByIdAndConfig(testId, Test, WITH_ENTRY);
  return test?.getEntry().status === status && test?.getStudentEntry().studentFileId === heldBy ? test : undefined;
}

async function allocate(place: TestPlace, db: Database): Promise<Test> {
  const { start, testId, file } = place;
  const test = testId ? await findShown(place, db) : newTest(start, place);
  if (!test) {
    throw new UserError(`הטסט ב-${formatDate(start, 'd/m/Y H:i')} השתנה בינתיים. יש לחזור ולפתוח את החודש מחדש`);
  }
  if (file) await giveTo(file, test, db);
  else if (testId) test.setStatus(Entry.STATUS_CANCELLED);
  return testsManager.save(test, { db });
}

/** Stores all places or none, and answers their tests. */
export function allocateTests(places: readonly TestPlace[]): Promise<Test[]> {
  return database.transaction(async (db) => {
    const tests: Test[] = [];
    for (const place of places) tests.push(await allocate(place, db));
    return tests;
  });
}
