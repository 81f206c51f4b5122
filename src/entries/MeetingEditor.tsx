import { meetingsManager } from '../managers/MeetingsManager';
import { settingsManager } from '../managers/SettingsManager';
import { Entry } from '../model/Entry';
import { Meeting } from '../model/Meeting';
import { create, FieldSet, TextField } from '../platform/ui';
import { EntryEditor } from './EntryEditor';
import { TeacherAndVehicle } from './TeacherAndVehicle';

/** A time slot of a teacher without a student. Its subject is the entry's comment. */
export class MeetingEditor extends EntryEditor<Meeting> {
  static override readonly tag: string = 'meeting-editor';

  protected override readonly hasTabs = false;
  protected override readonly comment = create(TextField, { name: 'comment', label: 'נושא' });
  readonly #teacher = create(TeacherAndVehicle, { hasVehicle: false });

  protected override build(): void {
    this.title = 'פגישה';
    this.duration ||= settingsManager.getUserSetting('calendarDefaultRowInterval');
    this.times.finishEditable = true;
    super.build();
  }

  protected override buildFields() {
    return (
      <>
        <FieldSet>{this.comment}</FieldSet>
        {this.#teacher}
        {this.times}
      </>
    );
  }

  protected override load() {
    if (this.recordId) return meetingsManager.loadEntryById(this.recordId, { associations: { entry: {} } });
    const meeting = new Meeting({ teacherId: settingsManager.getUserSetting('defaultTeacherForEditMeetingView') });
    meeting.entry = new Entry({ status: Entry.STATUS_RESERVATION });
    return meeting;
  }

  protected override async fill(meeting: Meeting): Promise<void> {
    super.fill(meeting);
    await this.#teacher.assign({ teacherId: meeting.teacherId, vehicleId: 0 });
  }

  protected override validate() {
    return this.lacks('comment', 'יש להזין נושא');
  }

  protected override read(meeting: Meeting): void {
    super.read(meeting);
    meeting.teacherId = this.#teacher.teacherId;
  }

  protected override save(meeting: Meeting) {
    return meetingsManager.saveMeeting(meeting);
  }
}
