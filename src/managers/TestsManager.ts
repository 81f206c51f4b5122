/*
 * Books, prices, completes and edits driving tests and internal tests, which share one model and
 * differ by its isInternal flag. A new test is built by newTest around a reserved student entry
 * and then goes through the inherited save, with store and announce supplied here for the writing
 * and the event. Booking for a student file checks the age and the price first, whereas
 * createEntry reserves slots without a student. Preparation loads the failure reasons, waits for
 * the settings and then starts the automatic completion.
 */
import { developerFlags } from '../core/developerFlags';
import type { SelectOption } from '../core/selectOptions';
import { provide } from '../core/services';
import type { LoadConfig } from '../data/loadConfig';
import type { WeeklySchedulingRequest } from '../database/calendar/entries';
import type { Database } from '../database/Database';
import { AgreementDateRange } from '../model/AgreementDateRange';
import { learningAge, practicalTestAge } from '../model/ages';
import type { FailureReason } from '../model/FailureReason';
import type { License } from '../model/License';
import type { StandardTestTime } from '../model/StandardTestTime';
import type { Student } from '../model/Student';
import type { StudentEntry } from '../model/StudentEntry';
import type { StudentFile } from '../model/StudentFile';
import type { ItemManager, SaveOptions } from '../model/services';
import { Test } from '../model/Test';
import { TestFailureReason } from '../model/TestFailureReason';
import { RecordStore } from '../platform/RecordStore';
import { chooseFromList } from '../platform/ui/pickers/chooseOption';
import { AutomaticCompletion } from './AutomaticCompletion';
import type { Creation } from './Creation';
import { forwarding } from './forwarding';
import type { Joining } from './Manager';
import { isOldEnough, licenseOf, refusalByAge } from './minimumAge';
import { settingsManager } from './SettingsManager';
import { reserve, reservedBetween, StudentEntriesManager } from './StudentEntriesManager';
import { candidateSortKeys, failureReasonSeverities, licensingOfficeSortKeys, testResults } from './testOptions';

/**
 * Choices for a test that is about to be created; whatever is left out gets a default. newTest
 * doesn't read teacherId: createNextApplicableEntryForStudent passes it on with the data of the
 * student entry.
 */
export interface TestOptions {
  isInternal?: boolean;
  /** In minutes. */
  duration?: number;
  comment?: string;
  /** Of a driving test; an internal one has none. */
  licenseCategory?: number;
  teacherId?: number;
}

/** An internal test to book in a student file; teacher and vehicle are the file's own where none is given. */
export interface InternalTestRequest {
  studentFileId: number;
  teacherId?: number;
  vehicleId?: number;
  dateTime: Date;
}

/**
 * Minutes reserved for a test when no duration, or a duration of 0, is given.
 */
const DURATION = 30;

export class TestsManager
  extends forwarding(
    StudentEntriesManager<typeof Test>,
    'assignTestToStudentFile',
    'countingAllPassedStatusMonthlyTestsByYear',
    'countingAllStatusMonthlyInternalTestsByYearFilterVehicle',
    'countingAllStatusMonthlyTestsByYearFilterVehicle',
    'countingDailyInternalTestsByMonthFilterVehicle',
    'countingDailyTestsByMonthFilterVehicle',
    'countingInternalTestsByTimeSpanAndVehicles',
    'countingMonthlyTestsByYear',
    'countingTestsByTimeSpanAndVehicles',
    'countingTestsForAge',
    'countingTestsForFullHours',
    'countingTestsForGender',
    'countingTestsForNumTest',
    'countingTestsForTeachers',
    'countingTestsForTesters',
    'countingTestsForVehicles',
    'getStartDateTimeForTest',
    'loadInternalTestsForReport',
    'loadLastInternalTestIdByStudentFileId',
    'loadTestsByConfig',
    'loadTestsForReport',
    'loadTestsWithoutStudents',
    'testAgeForTest',
  )
  implements ItemManager<Test>
{
  protected readonly model = Test;
  #failureReasons = new RecordStore<FailureReason>();

  /**
   * Driving and internal tests are completed under separate settings, so each kind can have its
   * own delay. The developer flag is read inside a function, so its value is taken when that
   * function is called and not when the manager is built.
   */
  readonly autoDoneTimer = new AutomaticCompletion(
    [
      {
        minutes: 'numOfMinutesForAutoDoneTests',
        // An empty slot waits for its student.
        complete: (from, to) => this.#completeBetween(from, to, 0, { studentFileId: { larger: 0 } }),
      },
      {
        minutes: 'numOfMinutesForAutoDoneInternalTests',
        // No condition on the student file is passed here, so internal tests in the time span are
        // completed whether or not they have one.
        complete: (from, to) => this.#completeBetween(from, to, 1),
      },
    ],
    () => !developerFlags.disableAutoDone,
  );

  protected override async prepare(): Promise<void> {
    const reasons = await this.db.loadFailureReasons({ associations: { failureReasonCategory: {} } });
    // Reasons with an empty or missing name are dropped here, so getFailureReasons doesn't offer
    // them.
    this.#failureReasons = new RecordStore([...reasons].filter(({ name }) => name));
    // The completion rules name their minutes by settings, so the settings must be ready before
    // the first pass runs. That pass is awaited, which makes it part of the preparation.
    await settingsManager.whenReady();
    await this.autoDoneTimer.startWithPass();
  }

  /**
   * Splits the search in two: isInternal is a condition on the test itself, while the time span
   * and the extra conditions apply to its student entry. Extra conditions therefore have to name
   * fields of StudentEntry, not of Test.
   */
  #completeBetween(
    from: Date,
    to: Date,
    isInternal: 0 | 1,
    conditions?: NonNullable<LoadConfig<typeof StudentEntry>['fields']>['conditions'],
  ): Promise<void> {
    return this.completeAll({
      fields: { conditions: { isInternal: { equals: isInternal } } },
      associations: {
        studentEntry: { ...reservedBetween(from, to), fields: { conditions } },
      },
    });
  }

  /**
   * Writes through the database it is given, so that a save inside a transaction stays inside it.
   */
  protected store(test: Test, db = this.db): Promise<Test> {
    return db.saveTest(test);
  }

  protected announce(test: Test, isNew: boolean): void {
    this.postManagerEvent(isNew ? 'TestCreated' : 'TestEdited', { testId: test.id, test });
  }

  /** What the examiner found wrong. */
  protected override async passOn({ id }: Test, successor: Test, db: Database): Promise<void> {
    // The reasons are copied, not moved. If test 5 has two reasons and its successor is test 8,
    // two further records with testId 8 are stored and those of test 5 stay. The id of 0 must come
    // after the spread data, or each copy would carry the id of its original and overwrite it.
    const ofTest = { fields: { conditions: { testId: { equals: id } } } };
    const reasons = await db.loadRecordsByConfig(TestFailureReason, ofTest);
    await db.saveStore(
      [...reasons].map((reason) => new TestFailureReason({ ...reason.getData(), id: 0, testId: successor.id })),
    );
  }

  saveTest(test: Test, options?: SaveOptions): Promise<Test> {
    return this.save(test, options);
  }

  loadEntriesByStudentId(studentId: number, config?: LoadConfig<typeof Test>): Promise<RecordStore<Test>> {
    return this.db.loadTestsByStudentId(studentId, config);
  }

  loadEntriesForWeeklySchedulingView(request: WeeklySchedulingRequest<typeof Test>): Promise<RecordStore<Test>> {
    return this.db.loadTestsForWeeklySchedulingView(request);
  }

  getEntryTypeTextForUser(isInternal = false): string {
    return isInternal ? 'מ.פ' : 'טסט';
  }

  /** The price of the file's next test under its agreement; null where that sets none. */
  getNextPriceForEntry(studentFileId: number, date: Date | number, isInternal = false): Promise<number | null> {
    // The flag chooses the type under which the agreement is asked, so the two kinds of test are
    // priced separately.
    const type = isInternal ? AgreementDateRange.TYPE_INTERNAL_TEST : AgreementDateRange.TYPE_TEST;
    return this.db.getNextPriceForEntry(type, studentFileId, date);
  }

  /** Everything that speaks against an internal test. */
  prescheduleCheck({ studentFileId, teacherId, vehicleId, dateTime }: InternalTestRequest) {
    return this.db.internalTestPrescheduleCheck(studentFileId, teacherId, vehicleId, dateTime);
  }

  /** Books an internal test and tells no one; answers its id. */
  scheduleEntryInStudentFile(request: InternalTestRequest): Promise<number> {
    // This goes straight to the database and not through save, which is why no event is posted
    // from here.
    const { studentFileId, teacherId, vehicleId, dateTime } = request;
    return this.db.scheduleInternalTestInStudentFile(studentFileId, teacherId, vehicleId, dateTime);
  }

  isStudentOldEnoughForTest(license: License, student: Student, date: Date): boolean {
    return isOldEnough(student, practicalTestAge(license), date);
  }

  /** Why the student may not have a driving test yet, if so. */
  testAgeStudentForTest(license: License, student: Student, time: Date | number): string | undefined {
    return refusalByAge(student, practicalTestAge(license), time, 'אינך רשאי לשבצו לטסט.');
  }

  /**
   * Internal tests are measured by the learning age and driving tests by the practical test age,
   * so one student can be old enough for the first and not for the second on the same day.
   */
  isStudentOldEnoughForInternalTest(license: License, student: Student, date: Date): boolean {
    return isOldEnough(student, learningAge(license), date);
  }

  /** Why the student may not have an internal test yet, if so. */
  testAgeStudentForInternalTest(license: License, student: Student, time: Date | number): string | undefined {
    return refusalByAge(student, learningAge(license), time, 'אינך רשאי לשבצו למ.פ.');
  }

  /**
   * Checks the age, asks for the price, reserves the time and saves, in that order. A refusal
   * returns before anything is written and carries the message for the user with an empty list of
   * entries.
   */
  async createNextApplicableEntryForStudent(
    studentFile: StudentFile,
    start: Date,
    options: TestOptions = {},
  ): Promise<Creation<Test>> {
    const { isInternal = false, teacherId = 1 } = options;
    const license = await licenseOf(studentFile);
    const student = await studentFile.fetch('student');
    // The age is only checked when both the licence and the student are known. If either is
    // missing, the value is falsy and the booking goes on.
    const refusal =
      license &&
      student &&
      (isInternal
        ? this.testAgeStudentForInternalTest(license, student, start)
        : this.testAgeStudentForTest(license, student, start));
    if (refusal) return { status: 'refused', message: refusal, entries: [] };

    // The price is asked for the day of the test, not for today. Where the agreement sets none,
    // the null becomes a price of 0 below.
    const price = await this.getNextPriceForEntry(studentFile.id, start, isInternal);
    const test = newTest(start, options, {
      vehicleId: studentFile.defaultVehicleId,
      teacherId,
      price: price ?? 0,
      pickupPlaceId: student?.pickupPlaceId ?? 0,
    });
    // The file has to be attached before the save, since the entry built by newTest belongs to no
    // student yet.
    test.getStudentEntry().studentFile = studentFile;
    return { status: 'created', entries: [await this.save(test)] };
  }

  /** Creates tests whose students are chosen later, one after another; answers the last one. */
  createEntry(start: Date, { count = 1, ...options }: TestOptions & { count?: number } = {}): Promise<Test> {
    // All the tests are saved in one transaction, so a failure at the third also undoes the first
    // two.
    return this.db.transaction(async (db) => {
      // The first test is saved outside the loop, so a count of 0 still creates one.
      let test = await this.save(newTest(start, options), { db });
      // Each test starts when the one before it finishes. With a count of 3, a start at 8:00 and
      // no duration, they begin at 8:00, 8:30 and 9:00, and the one at 9:00 is returned.
      for (let i = 1; i < count; i++) test = await this.save(newTest(test.getFinishDate(), options), { db });
      return test;
    });
  }

  getFailureReasons(): RecordStore<FailureReason> {
    return this.#failureReasons;
  }

  getFailureReasonSeveritiesForPicker(): SelectOption[] {
    return failureReasonSeverities;
  }

  /**
   * Pass db to store the reasons in the same transaction as other changes.
   */
  saveTestFailureReasons(reasons: readonly TestFailureReason[], { db = this.db }: Joining = {}): Promise<void> {
    return db.saveStore(reasons);
  }

  loadStandardTestHours(): Promise<RecordStore<StandardTestTime>> {
    return this.db.loadStandardTestHours();
  }

  /** These become the school's test hours: stored ones that are not among them go. */
  saveStandardTestHours(hours: readonly StandardTestTime[], { db = this.db }: Joining = {}): Promise<void> {
    // Deleting and saving share a transaction, so a failure can't leave the school with half of
    // its hours.
    return db.transaction(async (inside) => {
      // Leftovers are found by id and erased before anything is saved, so an hour that is new in
      // this call can't be mistaken for one. An empty list erases all the stored hours.
      for (const stored of await inside.loadStandardTestHours()) {
        if (!hours.some(({ id }) => id === stored.id)) await stored.erase(inside);
      }
      for (const hour of hours) await hour.save(inside);
    });
  }

  getResultOptionForTest(): SelectOption[] {
    return testResults;
  }

  /** Resolves when the teacher has chosen a result and it is stored, or has chosen none. */
  async promptUserToChangeTestResult(test: Test): Promise<void> {
    const passed = await chooseFromList(testResults, { title: 'בחר תוצאה', closable: false });
    // Comparing with undefined, and not testing for a falsy value, lets a result of 0 count as a
    // choice.
    if (passed === undefined) return;
    // The test is changed before it is saved, so the old result is kept and put back if the save
    // fails. Otherwise the object would show a result that was never stored. The error is thrown
    // on for the caller to handle.
    const before = test.passed;
    test.passed = passed;
    await this.save(test).catch((error) => {
      test.passed = before;
      throw error;
    });
  }

  getSortingTestCandidatesStudentsList(): SelectOption[] {
    return candidateSortKeys;
  }

  getSortingStudentsListForBrosh(): SelectOption[] {
    return licensingOfficeSortKeys;
  }
}

/**
 * Builds a test without saving it. The data goes to the student entry, not to the test.
 */
export function newTest(
  start: Date,
  { isInternal, duration, comment, licenseCategory = 0 }: TestOptions,
  data?: ConstructorParameters<typeof StudentEntry>[0],
): Test {
  // The licence category is forced to 0 for an internal test, even if the options carry one.
  const test = new Test({ isInternal: isInternal ? 1 : 0, licenseCategory: isInternal ? 0 : licenseCategory });
  test.studentEntry = reserve(start, duration || DURATION, data, comment);
  return test;
}

export const testsManager = provide('TestsManager', new TestsManager());
