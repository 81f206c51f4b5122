/*
 * Requests the report of students who have had no event for a number of days, limited by student
 * status. The number starts at 14 and has a minimum of 0.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import { create } from '../../platform/ui/Component';
import { SpinnerField } from '../../platform/ui/fields/NumberField';
import { ReportScreen } from '../ReportScreen';
import { pickStudentStatus } from './studentStatus';

export class CreateStudentsWithoutEvent extends ReportScreen {
  static override readonly tag: string = 'students-without-event';
  protected override readonly heading = 'תלמידים ללא אירוע';
  protected override readonly sent = controllerEvents.StudentsWithoutEventSent;
  protected override readonly confirmation = 'דו"ח תלמידים ללא אירוע נשלח';

  protected override readonly choices = {
    days: create(SpinnerField, { label: 'מספר ימים', minValue: 0, value: 14 }),
    status: pickStudentStatus(),
  };

  /**
   * Passes the day count itself rather than a date, so no cut-off day is computed on this side.
   */
  protected override send() {
    const { days, status } = this.choices;
    return reportsManager.studentsWithoutEvent({ days: days.value, students: status.value });
  }
}
