/*
 * Saves internal tests for students of other schools and loads them for the weekly view. The
 * saving itself is inherited from EntryManager; this class supplies the model, the database call
 * and the event. A single manager is created and registered under its name.
 */
import { provide } from '../core/services';
import type { WeeklySchedulingRequest } from '../database/calendar/entries';
import type { SaveOptions } from '../model/services';
import { TestOtherStudents } from '../model/TestOtherStudents';
import type { RecordStore } from '../platform/RecordStore';
import { EntryManager } from './EntryManager';

/** The internal tests that the school gives to students of other schools. */
export class TestsOtherStudentsManager extends EntryManager<typeof TestOtherStudents> {
  protected readonly model = TestOtherStudents;

  protected store(test: TestOtherStudents, db = this.db): Promise<TestOtherStudents> {
    // Uses the database passed in, so a save can take part in a running transaction.
    return db.saveTestOtherStudents(test);
  }

  protected announce(test: TestOtherStudents, isNew: boolean): void {
    // Created and edited tests are told apart only by the event's name; both events carry the same
    // data.
    this.postManagerEvent(isNew ? 'TestOtherStudentsCreated' : 'TestOtherStudentsEdited', {
      testOtherStudentsId: test.id,
      testOtherStudents: test,
    });
  }

  saveTestOtherStudents(test: TestOtherStudents, options?: SaveOptions): Promise<TestOtherStudents> {
    return this.save(test, options);
  }

  loadEntriesForWeeklySchedulingView(
    request: WeeklySchedulingRequest<typeof TestOtherStudents>,
  ): Promise<RecordStore<TestOtherStudents>> {
    return this.db.loadTestsOtherStudentsForWeeklySchedulingView(request);
  }
}

export const testsOtherStudentsManager = provide('TestsOtherStudentsManager', new TestsOtherStudentsManager());
