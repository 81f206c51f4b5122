/*
 * Models a teacher's meeting as a calendar item without client or price: there is just a time slot
 * and the text of its entry. Two panels describe it, one starting with status and duration, the
 * other with the time. Their rows name members of the record instead of holding values, so the
 * names in the rows and the getters must stay in step.
 */
import { service } from '../core/services';
import { hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { teacherDetails } from './activeTeachers';
import { Entry } from './Entry';
import type { CalendarItem, IconDetailField, TapObject } from './kinds/CalendarItem';
import { TeacherSlot } from './kinds/TeacherSlot';

const ICON = 'Tie';

/** A time slot of a teacher; its subject is the entry's comment. */
export class Meeting
  extends record('Meeting', 'meetings', { entryId: int(), teacherId: int() }, TeacherSlot)
  implements CalendarItem
{
  static readonly associations = { entry: hasOne(() => Entry, 'entryId') };

  static getManager() {
    return service('MeetingsManager');
  }

  getManager() {
    return Meeting.getManager();
  }

  getEntryTypeForColorRule() {
    return 'meeting' as const;
  }

  getEntryTypeString(): string {
    return 'פגישה';
  }

  getIconForCalendar(): string {
    return ICON;
  }

  getMeetingTextForCalendar(): string {
    return this.getEntry().comment;
  }

  getFieldsForNewIconDetailPanel(): IconDetailField[] {
    return [
      this.getStatusDetail(),
      this.getDurationDetail(),
      { icon: ICON, modelField: 'meetingTextForCalendar' },
      ...teacherDetails(),
    ];
  }

  getFieldsForIconDetailPanel(): IconDetailField[] {
    return [
      {
        icon: ICON,
        label: 'זמן',
        modelField: 'timeTextForCalendar',
        modelFuncName: 'getObjectToFireForMeetingTap',
      },
      { icon: 'Administrator', label: 'שם', modelField: 'meetingTextForCalendar' },
    ];
  }

  /**
   * The time row above refers to this method by its name as a string, so a rename has to reach
   * that string too.
   */
  getObjectToFireForMeetingTap(): TapObject {
    return { event: 'meetingTapped', recordId: this.id };
  }
}
