/*
 * Supplies what is particular to meetings on top of the teacher slot editor: a required subject, a
 * finish time that can be edited, and the record to show. A stored meeting is loaded with its
 * entry, while a new one starts as a reservation for the user's usual teacher.
 */
import { meetingsManager } from '../managers/MeetingsManager';
import { settingsManager } from '../managers/SettingsManager';
import { teachersManager } from '../managers/TeachersManager';
import { Entry } from '../model/Entry';
import { Meeting } from '../model/Meeting';
import { create, FieldSet, TextField } from '../platform/ui';
import { TeacherSlotEditor } from './TeacherSlotEditor';
import { TimeFields } from './TimeFields';

/** The subject of a meeting is the entry's comment. */
export class MeetingEditor extends TeacherSlotEditor<Meeting> {
  static override readonly tag: string = 'meeting-editor';

  protected override readonly times = create(TimeFields, { finishEditable: true });
  protected override readonly comment = create(TextField, { name: 'comment', label: 'נושא' });

  protected override build(): void {
    this.title = 'פגישה';
    super.build();
  }

  protected override buildFields() {
    return (
      <>
        <FieldSet>{this.comment}</FieldSet>
        {this.teacher}
        {this.times}
      </>
    );
  }

  protected override load() {
    if (this.recordId) return meetingsManager.loadEntryById(this.recordId, { associations: { entry: {} } });
    // The setting may name nobody who is still active; the meeting then gets teacherId 0, which
    // means all teachers.
    const usual = teachersManager.loadActiveTeacherById(
      settingsManager.getUserSetting('defaultTeacherForEditMeetingView'),
    );
    const meeting = new Meeting({ teacherId: usual?.id ?? 0 });
    meeting.entry = new Entry({ status: Entry.STATUS_RESERVATION });
    return meeting;
  }

  /**
   * An empty subject holds back the confirmation with this message.
   */
  protected override validate() {
    return this.lacks('comment', 'יש להזין נושא');
  }
}
