/*
 * Requests the report of students whose validity has expired, narrowed by student status and
 * sorted by first or last name. Both choices go to the manager as the fields hold them, with no
 * conversion in between.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import { create } from '../../platform/ui/Component';
import { RadioFieldSet } from '../../platform/ui/fields/RadioFieldSet';
import { ReportScreen } from '../ReportScreen';
import { pickStudentStatus } from './studentStatus';

export class CreateStudentsExpiredDate extends ReportScreen {
  static override readonly tag: string = 'students-expired-date';
  protected override readonly heading = 'תלמידים פגי תוקף';
  protected override readonly sent = controllerEvents.StudentsExpiredDateSent;
  protected override readonly confirmation = 'דו"ח תלמידים פגי תוקף נשלח';

  /**
   * The sort values are typed as the very strings the manager receives, so renaming one changes
   * the request and not just the screen. Last name is preselected; the status field comes from a
   * helper shared with the report on students without an event.
   */
  protected override readonly choices = {
    sortBy: create(RadioFieldSet<'firstName' | 'lastName'>, {
      title: 'מיין לפי',
      instructions: 'אנא הזן את הפרטים לעיל',
      options: [
        { value: 'firstName', text: 'שם פרטי' },
        { value: 'lastName', text: 'שם משפחה' },
      ],
      value: 'lastName',
    }),
    status: pickStudentStatus(),
  };

  protected override send() {
    const { sortBy, status } = this.choices;
    return reportsManager.sendStudentsExpiredDateReport({ students: status.value, sortBy: sortBy.value });
  }
}
