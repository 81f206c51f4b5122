/*
 * Keeps one shared store of the active students with their persons, files, teachers and vehicles,
 * and passes other questions about students on to the database. Preparing fills the store and then
 * subscribes to the events that can make it stale. Changes are written to the database first;
 * afterwards one student is read again, or the whole store where many may be affected. Event
 * handlers do not wait for that reading and log its failure. For counts of entries, the methods
 * choose the statuses from their arguments and a user setting before they ask the database.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import { dataEvents } from '../core/events/dataEvents';
import { managerEvents } from '../core/events/managerEvents';
import { provide } from '../core/services';
import type { LoadConfig } from '../data/loadConfig';
import type { Model } from '../data/Model';
import type { Database } from '../database/Database';
import type { SortKey } from '../database/figures/studentReports';
import type { StudentCounts } from '../database/students/studentCounts';
import { Entry } from '../model/Entry';
import type { Student } from '../model/Student';
import type { StudentFile } from '../model/StudentFile';
import type { StudentsForRecords } from '../model/services';
import type { Test } from '../model/Test';
import { RecordStore } from '../platform/RecordStore';
import { documentThresholds } from './documentThresholds';
import { forwarding } from './forwarding';
import { Manager } from './Manager';
import { patchStore } from './patchStore';
import { settingsManager } from './SettingsManager';

/** A file stays in the list when its teacher or vehicle is gone. */
const CACHED: LoadConfig<typeof Student> = {
  associations: {
    person: {},
    studentFile: {
      associations: { teacher: { optional: true, associations: { person: {} } }, vehicle: { optional: true } },
    },
  },
};

/** What a student must fulfil to be put up for the driving test. */
export interface TestCandidacy {
  isActive: boolean;
  age: boolean;
  waitingDays: boolean;
  /** True while no test is passed or reserved. */
  hasTest: boolean;
  internalTest: boolean;
  expiredDate: boolean;
}

/** Keeps the active students at hand: the calendar and the lists never wait for the database to show them. */
export class StudentsManager
  extends forwarding(
    Manager,
    'assignStudentsFileToAgreement',
    'calculatingRetroactiveForStudent',
    'countingMonthlyNewStudentsByYear',
    'countingMonthlyPassedTestStudentsByYear',
    'doesStudentEntryBelongToInvoice',
    'getMessageLanguageAndIsSendSmsByStudentFileId',
    'getNextPriceForEntry',
    'getStudentEmailByStudentId',
    'getStudentNameById',
    'getStudentNameByStudentFileId',
    'isStudentPassedTest',
    'loadActiveAndWithoutPassedTestSuccesfulyStudentsCount',
    'loadBirthdays',
    'loadDataStudentsNegBalance',
    'loadInActiveStudentsAndActiceWithPassedTestSuccesfulyStudentsCount',
    'loadInactiveStudentsByConfig',
    'loadPassedTestSuccesfulyStudentsCount',
    'loadReservationBalance',
    'loadStudentAssignedToAgreement',
    'loadStudentAssignedToSponsor',
    'loadStudentByIdAndConfig',
    'loadStudentDataConcentrationForReport',
    'loadStudentEmailByStudentFileId',
    'loadStudentEntryByConfig',
    'loadStudentFileByIdAndConfig',
    'loadStudentFileSignatureByStudentFileId',
    'loadStudentFileSignaturesByConfig',
    'loadStudentFilesAssignedToVehicle',
    'loadStudentFilesByConfig',
    'loadStudentsAssignedToAgreementForForceRetroactiveCalculature',
    'loadStudentsBirthDate',
    'loadStudentsByConfig',
    'loadStudentsFileWithoutAgreement',
    'loadStudentsForBroshReport',
    'loadStudentsListForReport',
    'loadStudentsWithoutEvent',
    'loadStudentsWithoutEventQuery',
    'loadStudentsWithoutLessonQuery',
    'retroactiveCalculatureForStudentFileId',
    'saveStudentEntry',
    'saveStudentFileSignature',
    'sumStudentInvoicesByTimeSpanAndVehicles',
    'sumStudentReceiptsByTimeSpanAndVehicles',
    'updateCreationDate',
  )
  implements StudentsForRecords
{
  /**
   * Empty until prepare has run. The store itself is never replaced, only what is in it, so a
   * reference from getActiveStudents stays valid across reloads.
   */
  readonly #activeStudents = new RecordStore<Student>();

  protected override async prepare(): Promise<void> {
    this.logger.measure('studentsManager.init.loadActiveStudentsByConfig');
    await this.#reload();
    this.logger.measure('studentsManager.init.loadActiveStudentsByConfig');
    // Preparing a manager that is already ready only reads the students again. Without this return
    // each handler would be registered a second time and do its work twice per event.
    if (this.isReady) return;
    const { eventCentral } = this;
    eventCentral.listen(dataEvents.StudentChangedActiveState, this.onStudentChangedActiveState, this);
    eventCentral.listen(controllerEvents.VehicleEdited, this.onReloadedActiveStudentsRequested, this);
    eventCentral.listen(controllerEvents.TeacherEdited, this.onReloadedActiveStudentsRequested, this);
    eventCentral.listen(controllerEvents.StudentDeleted, this.onDeletingStudent, this);
    eventCentral.listen(managerEvents.TestCreated, this.onTestSaved, this);
    eventCentral.listen(managerEvents.TestEdited, this.onTestSaved, this);
  }

  /** The one store that all screens share, with no filter left on it. */
  getActiveStudents(): RecordStore<Student> {
    // This also takes away a filter that another screen has set, since all of them hold the same
    // store.
    this.#activeStudents.clearFilter();
    return this.#activeStudents;
  }

  /**
   * Every start waits for this. All is asked for at once, and the few teachers and vehicles that serve the files are
   * read once instead of with each.
   */
  async #reload(): Promise<void> {
    // The ids come first because the queries for students and for files are both limited by them;
    // the four loads after that do not depend on each other.
    const ids = await this.db.loadActiveStudentIds();
    const [students, files, teachers, vehicles] = await Promise.all([
      this.db.loadStudentsByConfig({
        associations: { person: {} },
        fields: { conditions: { id: { containedIn: ids } } },
      }),
      this.db.loadStudentFilesByConfig({ fields: { conditions: { studentId: { containedIn: ids } } } }),
      this.db.loadTeachersByConfig({ associations: { person: {} } }),
      this.db.loadVehiclesByConfig(),
    ]);
    // The files come without teacher and vehicle and are linked here in memory. Files with the
    // same teacher share one record: 300 files served by 5 teachers need only 5 teacher records.
    for (const file of files) {
      file.attach('teacher', teachers.getById(file.defaultTeacherId));
      file.attach('vehicle', vehicles.getById(file.defaultVehicleId));
    }
    // Files of the students 7, 9 and 7 become two groups: two files under 7 and one under 9. A
    // student without files has no group and gets an empty store.
    const filesOf = Map.groupBy(files, ({ studentId }) => studentId);
    for (const student of students) student.attach('files', new RecordStore<Model>(filesOf.get(student.id)));
    // Comes last, so that the shared store never shows students whose files are not attached yet.
    // If one of the loads fails, this is not reached and the previous students stay.
    this.#activeStudents.setRecords(students);
  }

  /** Brings the shared store in step with one student. Screens that hold the student's record see the new values. */
  async reloadStudentByIdForActiveStudentsStore(studentId: number): Promise<void> {
    // Looked up as an active student, so one who has become inactive or was deleted is not found.
    // From here to the end nothing is awaited, so no other reload can step in between the changes.
    const stored = await this.db.loadActiveStudentById(studentId, CACHED);
    const known = this.#activeStudents.getById(studentId);
    // Covers the cases where only one side has the student: one newly active is put into the
    // store, and one no longer found is taken out, since `stored` is then undefined.
    if (!stored || !known) return patchStore(this.#activeStudents, studentId, stored);
    // The known record takes over the values instead of being exchanged, which is what keeps open
    // screens current. The person is a record of its own and has to learn separately.
    known.learn(stored.getData());
    if (known.person && stored.person) known.person.learn(stored.person.getData());
    // The student's store of files stays, but the file records in it are exchanged: a screen that
    // holds a single file does not get its new values this way.
    known.files.setRecords(stored.files);
    // The changes above were made to the records, not through the store, so it is refreshed once
    // they are all done.
    this.#activeStudents.refresh();
  }

  async saveStudent(student: Student): Promise<Student> {
    const saved = await this.db.saveStudent(student);
    // Reads the student again instead of storing `saved`, because the shared store needs the
    // person, files, teacher and vehicle that CACHED names, and no inactive students.
    await this.reloadStudentByIdForActiveStudentsStore(saved.id);
    return saved;
  }

  async saveStudentWithoutStudentFiles(student: Student): Promise<Student> {
    const saved = await this.db.saveStudentWithoutStudentFiles(student);
    await this.reloadStudentByIdForActiveStudentsStore(student.id);
    return saved;
  }

  /** Stores the file, and in the same transaction what `alongside` stores. */
  async saveStudentFile(file: StudentFile, alongside?: (db: Database) => Promise<void>): Promise<StudentFile> {
    // If `alongside` rejects, so does the transaction, and the reload below is not reached. What
    // `alongside` writes must go through the `db` it is given to belong to the same transaction.
    const saved = await this.db.transaction(async (db) => {
      await db.saveStudentFile(file);
      await alongside?.(db);
      return file;
    });
    // Runs after the transaction has ended, so the store takes over only what was really stored.
    await this.reloadStudentByIdForActiveStudentsStore(file.studentId);
    return saved;
  }

  async saveStudents(students: RecordStore<Student>): Promise<RecordStore<Student>> {
    const saved = await this.db.saveStudents(students);
    // The save is complete by now. If one of these reloads fails, the method rejects although the
    // students are stored.
    await Promise.all([...saved].map(({ id }) => this.reloadStudentByIdForActiveStudentsStore(id)));
    return saved;
  }

  /** Why an entry stays with its student, if so. */
  async testEntryForOtherStudent(studentEntryId: number): Promise<string | undefined> {
    const isInvoiced = await this.doesStudentEntryBelongToInvoice(studentEntryId);
    return isInvoiced ? 'הרשומה מופיעה בחשבונית ולא ניתן להעביר אותה לתלמיד אחר' : undefined;
  }

  async hasEntries(studentId: number): Promise<boolean> {
    return !(await this.db.doesStudentHaveEntries(studentId));
  }

  async isInUse(studentId: number): Promise<boolean> {
    return (await this.db.ifCanDeleteStudent(studentId)) !== 1;
  }

  async isFileInUse(studentFileId: number): Promise<boolean> {
    return (await this.db.ifCanDeleteStudentFile(studentFileId)) > 0;
  }

  async deletingStudent(studentId: number): Promise<void> {
    await this.db.deletingStudent(studentId);
    // Asks the database again instead of simply removing the student, so the store follows what
    // the deletion really left behind.
    await this.reloadStudentByIdForActiveStudentsStore(studentId);
  }

  async deletingStudentFile(studentFileId: number): Promise<void> {
    await this.db.deletingStudentFile(studentFileId);
    // Only the database has changed so far, so the cached files still contain the deleted one and
    // lead to its owner. An owner who is not active is not found, and then there is nothing to
    // bring up to date.
    const owner = this.#activeStudents.allRecords.find(({ files }) => files.getById(studentFileId));
    if (owner) await this.reloadStudentByIdForActiveStudentsStore(owner.id);
  }

  /** Gives student files another vehicle. */
  async transferStudents(studentFileIds: readonly number[], vehicleId: number): Promise<void> {
    await this.db.transferStudents(studentFileIds, vehicleId);
    // The ids are those of files and may belong to many students, so everything is read again at
    // once instead of student by student.
    await this.#reload();
  }

  onStudentChangedActiveState(_: unknown, { studentId }: { studentId: number }): void {
    // An id of 0 or below is ignored and causes no query.
    if (studentId > 0) this.#follow(this.reloadStudentByIdForActiveStudentsStore(studentId));
  }

  /** Every student at hand brings a teacher and a vehicle along. */
  onReloadedActiveStudentsRequested(): void {
    this.#follow(this.#reload());
  }

  onDeletingStudent(_: unknown, { studentId }: { studentId: number }): void {
    // The event already tells that the student is gone, so no query is needed.
    patchStore(this.#activeStudents, studentId, undefined);
  }

  /** A study file notes whether its internal test was passed. */
  onTestSaved(_: unknown, { test }: { test?: Test }): void {
    // An event without a test, or with one that is not internal, leaves this undefined, and
    // nothing is reloaded.
    const studentId = test?.isInternal ? test.getStudentId() : undefined;
    if (studentId) this.#follow(this.reloadStudentByIdForActiveStudentsStore(studentId));
  }

  /**
   * For handlers of events, which return nothing that a caller could wait for. Without the catch,
   * a failed reload would end as an unhandled rejection.
   */
  #follow(reloading: Promise<void>): void {
    reloading.catch((error) => this.logger.error('The active students were not brought up to date', error));
  }

  /** The time is in seconds. */
  async isStudentFileIdCandidateTest(studentFileId: number, time: number): Promise<TestCandidacy> {
    // A file that is not found gives `isActive` false instead of an error. The age counts only if
    // a moment is known from which the student is old enough, and that moment itself suffices:
    // with 1000 as the moment, 1000 passes and 999 does not. The answer for `hasTest` is turned
    // round, so a test that is found makes it false.
    const file = await this.loadStudentFileByIdAndConfig(studentFileId);
    const oldEnoughFrom = await this.db.testAgeForTest(studentFileId);
    return {
      isActive: file?.active === 1,
      age: !!oldEnoughFrom && time >= oldEnoughFrom,
      waitingDays: !!(await this.db.checkWaitingDaysForTest(time, studentFileId)),
      internalTest: !!(await this.db.checkInternalTestForTest(time, studentFileId)),
      expiredDate: !!(await this.db.testExpiredDatesForStudentTestCandidate(time, studentFileId)),
      hasTest: !(await this.db.checkHasTestForTest(studentFileId)),
    };
  }

  /** The students with a document that has expired or soon will. */
  loadStudentsExpiredDate(mode: number, order: string) {
    return this.db.loadStudentsExpiredDate(mode, order, documentThresholds());
  }

  loadTestCandidatesStudents(
    date: Date,
    licenseCategory: number | null,
    vehicleIds: readonly number[],
    agreementIds: readonly number[],
  ) {
    // The setting holds the sort keys as JSON text. Text that cannot be parsed throws right here,
    // before there is a promise, so a `catch` on the result would not see it.
    const sortKeys: SortKey[] = JSON.parse(settingsManager.getUserSetting('sortingTestCandidatesStudentsList'));
    return this.db.loadTestCandidatesStudents(date, licenseCategory, sortKeys, vehicleIds, agreementIds);
  }

  /** The setting's name is misleading: when it is on, entries that were cancelled and charged count. */
  get #countsCancelledAndCharged(): boolean {
    return settingsManager.getUserSetting('studentCardHideCancelledAndChargedEntries') === 1;
  }

  /**
   * Completed entries are in every list. With reservations asked for and the setting at 1, the
   * list is complete, reservation, cancelled and charged; with neither, it is complete alone.
   */
  #countedStatuses(includeReservations: boolean): number[] {
    const statuses = [Entry.STATUS_COMPLETE];
    if (includeReservations) statuses.push(Entry.STATUS_RESERVATION);
    if (this.#countsCancelledAndCharged) statuses.push(Entry.STATUS_CANCELLED_CHARGED);
    return statuses;
  }

  /** Lessons that were cancelled and charged never count here. */
  loadNumberOfLessonsForStudent(studentId: number, includeReservations = false): Promise<number> {
    // Does not use #countedStatuses, since that would let the user setting bring in cancelled and
    // charged lessons.
    const reserved = includeReservations ? [Entry.STATUS_RESERVATION] : [];
    return this.db.loadStudentLessonCount([Entry.STATUS_COMPLETE, ...reserved], studentId);
  }

  loadNumberOfTheoriesForStudent(studentId: number, includeReservations: boolean): Promise<number> {
    return this.db.loadStudentTheoryCount(this.#countedStatuses(includeReservations), studentId);
  }

  loadNumberOfTestsForStudent(studentId: number, includeReservations: boolean, isInternal: boolean): Promise<number> {
    const statuses = this.#countedStatuses(includeReservations);
    return isInternal
      ? this.db.loadStudentInternalTestCount(statuses, studentId)
      : this.db.loadStudentTestCount(statuses, studentId);
  }

  /** The counts of the students' cards. */
  loadCountsOfStudents(studentIds: readonly number[]): Promise<StudentCounts[]> {
    // Reservations are left out; cancelled and charged entries follow the user setting.
    return this.db.loadCountsOfStudents(studentIds, this.#countedStatuses(false));
  }

  async loadNumberOfLessonsAndTestsAndInternalTestsForStudent(studentId: number): Promise<StudentCounts> {
    // Asks for a list of one student and takes its only element. This relies on the database
    // answering for every id asked for, also when the student has no entries.
    const [counts] = await this.loadCountsOfStudents([studentId]);
    return counts!;
  }

  /** The lessons of each study file, by its id. */
  loadLessonCountsOfFiles(studentFileIds: readonly number[]): Promise<Map<number, number>> {
    return this.db.loadLessonCountsOfFiles(studentFileIds, this.#countedStatuses(false));
  }

  loadNumberOfLessonsForStudentFile(studentFileId: number): Promise<number> {
    // Here the database receives the setting itself rather than a list of statuses, and so it does
    // for the minutes below.
    return this.db.loadNumberOfLessonsForStudentFile(studentFileId, this.#countsCancelledAndCharged);
  }

  loadNumberOfLessonMinutesForStudent(studentId: number): Promise<number> {
    return this.db.loadNumberOfLessonMinutesForStudent(studentId, this.#countsCancelledAndCharged);
  }

  /** Worked out afresh, at a date if one is given. */
  async loadBalance(studentId: number, date?: Date): Promise<number> {
    // A student for whom the database gives no balance counts as 0.
    return (await this.db.getStudentBalanceNoCache(studentId, date)) ?? 0;
  }

  /**
   * The parameters are taken from the database's method, so a change there reaches the callers of
   * this one as a type error.
   */
  getDataForStudentsNegBalanceReport(...values: Parameters<typeof this.db.loadStudentsForNegBalanceReport>) {
    return this.db.loadStudentsForNegBalanceReport(...values);
  }
}

export const studentsManager = provide('StudentsManager', new StudentsManager());
