/*
 * Ties lectures to the shared entry handling: it supplies the model, the database write and the
 * event, while saving itself runs through the inherited `save`. Three further methods are taken
 * over by name through `forwarding`, and the weekly view is read straight from the database.
 */
import { provide } from '../core/services';
import type { WeeklySchedulingRequest } from '../database/calendar/entries';
import { Lecture } from '../model/Lecture';
import type { ItemManager, SaveOptions } from '../model/services';
import type { RecordStore } from '../platform/RecordStore';
import { EntryManager } from './EntryManager';
import { forwarding } from './forwarding';

export class LecturesManager
  extends forwarding(
    EntryManager<typeof Lecture>,
    'checkingIfIncomeIsLecture',
    'loadLecturesByClientUpToDate',
    'saveLectures',
  )
  implements ItemManager<Lecture>
{
  protected readonly model = Lecture;

  protected store(lecture: Lecture, db = this.db): Promise<Lecture> {
    return db.saveLecture(lecture);
  }

  /**
   * Posted and not fired at once, so the caller's next lines run before listeners hear of the
   * lecture.
   */
  protected announce(lecture: Lecture, isNew: boolean): void {
    this.postManagerEvent(isNew ? 'LectureCreated' : 'LectureEdited', { lectureId: lecture.id, lecture });
  }

  saveLecture(lecture: Lecture, options?: SaveOptions): Promise<Lecture> {
    return this.save(lecture, options);
  }

  loadEntriesForWeeklySchedulingView(request: WeeklySchedulingRequest<typeof Lecture>): Promise<RecordStore<Lecture>> {
    return this.db.loadLecturesForWeeklySchedulingView(request);
  }
}

export const lecturesManager = provide('LecturesManager', new LecturesManager());
