/*
 * Ties meetings to the common entry handling of `EntryManager`: it names the model and supplies
 * the write and the event, and `saveMeeting` goes through the inherited `save`. The weekly view is
 * read straight from the database.
 */
import { provide } from '../core/services';
import type { WeeklySchedulingRequest } from '../database/calendar/entries';
import { Meeting } from '../model/Meeting';
import type { SaveOptions } from '../model/services';
import type { RecordStore } from '../platform/RecordStore';
import { EntryManager } from './EntryManager';

export class MeetingsManager extends EntryManager<typeof Meeting> {
  protected readonly model = Meeting;

  protected store(meeting: Meeting, db = this.db): Promise<Meeting> {
    return db.saveMeeting(meeting);
  }

  /**
   * Listeners hear of the meeting only after the saving caller's next lines have run.
   */
  protected announce(meeting: Meeting, isNew: boolean): void {
    this.postManagerEvent(isNew ? 'MeetingCreated' : 'MeetingEdited', { meetingId: meeting.id, meeting });
  }

  saveMeeting(meeting: Meeting, options?: SaveOptions): Promise<Meeting> {
    return this.save(meeting, options);
  }

  loadEntriesForWeeklySchedulingView(request: WeeklySchedulingRequest<typeof Meeting>): Promise<RecordStore<Meeting>> {
    return this.db.loadMeetingsForWeeklySchedulingView(request);
  }
}

export const meetingsManager = provide('MeetingsManager', new MeetingsManager());
