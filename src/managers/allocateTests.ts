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
  /** Who gets it: a study file with its student. A test that has the place already is cancelled where nobody does. */
  file?: StudentFile | undefined;
}

const WITH_ENTRY = { associations: { studentEntry: { associations: { entry: {}, studentFile: { optional: true } } } } };

async function giveTo(file: StudentFile, test: Test, db: Database): Promise<void> {
  const studentEntry = test.getStudentEntry();
  const price = await db.getNextPriceForEntry(AgreementDateRange.TYPE_TEST, file.id, test.getStartDate());
  studentEntry.giveTo(file);
  studentEntry.setData({
    vehicleId: file.defaultVehicleId,
    teacherId: file.defaultTeacherId,
    pickupPlaceId: file.student?.pickupPlaceId,
    price: price ?? 0,
  });
}

/** The test, if it is still booked as it was shown. */
async function findBooked(testId: number, heldBy: number | undefined, db: Database): Promise<Test | undefined> {
  const test = await db.loadRecordByIdAndConfig(testId, Test, WITH_ENTRY);
  return test?.getEntry().isReservation() && test.getStudentEntry().studentFileId === heldBy ? test : undefined;
}

async function allocate({ start, testId, heldBy, file, ...options }: TestPlace, db: Database): Promise<Test> {
  const test = testId ? await findBooked(testId, heldBy, db) : newTest(start, options);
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
