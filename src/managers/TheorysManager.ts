/*
 * Books, prices and automatically completes theory lessons. Booking asks for the price, reserves
 * the time in a student entry, attaches the student file and then uses the inherited save, with
 * store and announce supplied here. Preparation waits for the settings before it starts the timer
 * that completes lessons.
 */
import { provide } from '../core/services';
import type { LoadConfig } from '../data/loadConfig';
import type { WeeklySchedulingRequest } from '../database/calendar/entries';
import { AgreementDateRange } from '../model/AgreementDateRange';
import type { StudentFile } from '../model/StudentFile';
import type { ItemManager, SaveOptions } from '../model/services';
import { Theory } from '../model/Theory';
import type { RecordStore } from '../platform/RecordStore';
import { AutomaticCompletion } from './AutomaticCompletion';
import type { Creation } from './Creation';
import { forwarding } from './forwarding';
import { settingsManager } from './SettingsManager';
import { reserve, reservedBetween, StudentEntriesManager } from './StudentEntriesManager';

/**
 * Minutes reserved when no duration, or a duration of 0, is given.
 */
const DURATION = 40;

export class TheorysManager
  extends forwarding(StudentEntriesManager<typeof Theory>, 'countingTheoriesByTimeSpanAndVehicles')
  implements ItemManager<Theory>
{
  protected readonly model = Theory;

  readonly autoDoneTimer = new AutomaticCompletion([
    {
      minutes: 'numOfMinutesForAutoDoneTheories',
      // Only the time span limits the search, so lessons are completed whether or not a student
      // file is set.
      complete: (from, to) => this.completeAll({ associations: { studentEntry: reservedBetween(from, to) } }),
    },
  ]);

  protected override async prepare(): Promise<void> {
    // The timer takes its minutes from a setting, so it must not start before the settings are
    // ready.
    await settingsManager.whenReady();
    this.autoDoneTimer.start();
  }

  protected store(theory: Theory, db = this.db): Promise<Theory> {
    return db.saveTheory(theory);
  }

  protected announce(theory: Theory, isNew: boolean): void {
    this.postManagerEvent(isNew ? 'TheoryCreated' : 'TheoryEdited', { theoryId: theory.id, theory });
  }

  protected override announceSettled(theory: Theory): void {
    // This event carries no theoryId, unlike the one from announce, so a listener to TheoryEdited
    // should read the id from the theory.
    this.postManagerEvent('TheoryEdited', { theory });
  }

  saveTheory(theory: Theory, options?: SaveOptions): Promise<Theory> {
    return this.save(theory, options);
  }

  loadEntriesByStudentId(studentId: number, config?: LoadConfig<typeof Theory>): Promise<RecordStore<Theory>> {
    return this.db.loadTheoriesByStudentId(studentId, config);
  }

  loadEntriesForWeeklySchedulingView(request: WeeklySchedulingRequest<typeof Theory>): Promise<RecordStore<Theory>> {
    return this.db.loadTheoriesForWeeklySchedulingView(request);
  }

  /** The price of the file's next theory lesson under its agreement; null where that sets none. */
  getNextPriceForEntry(studentFileId: number, date: Date | number): Promise<number | null> {
    return this.db.getNextPriceForEntry(AgreementDateRange.TYPE_THEORY, studentFileId, date);
  }

  /**
   * Makes no age check, so the status is 'created' whenever the promise resolves; a failed save
   * rejects instead.
   */
  async createNextApplicableEntryForStudent(
    studentFile: StudentFile,
    start: Date,
    { duration, teacherId = 1 }: { duration?: number; teacherId?: number } = {},
  ): Promise<Creation<Theory>> {
    const price = await this.getNextPriceForEntry(studentFile.id, start);
    const theory = new Theory();
    // A lesson at 10:00 without a duration is reserved for 40 minutes, until 10:40. Where the
    // agreement sets no price, 0 is stored.
    theory.studentEntry = reserve(start, duration || DURATION, { teacherId, price: price ?? 0 });
    // Attached before the save, so that the entry is stored for this student.
    theory.studentEntry.studentFile = studentFile;
    return { status: 'created', entries: [await this.save(theory)] };
  }
}

export const theorysManager = provide('TheorysManager', new TheorysManager());
