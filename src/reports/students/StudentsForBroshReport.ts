/*
 * Requests a student list for chosen teachers and an opening period. The period field starts with
 * its "all" option on, although it is also given a start and an end date.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import { today } from '../../platform/DateUtils';
import { create } from '../../platform/ui/Component';
import { thisDayIn } from '../choices/dates';
import { OptionalPeriodFieldSet } from '../choices/OptionalPeriodFieldSet';
import { pickTeachers } from '../choices/pickers';
import { ReportScreen } from '../ReportScreen';

export class StudentsForBroshReport extends ReportScreen {
  static override readonly tag: string = 'students-for-brosh-report';
  protected override readonly heading = 'תלמידים לברוש';
  protected override readonly sent = controllerEvents.StudentsForBroshReportSent;

  protected override readonly choices = {
    teachers: pickTeachers(),
    opened: create(OptionalPeriodFieldSet, { title: 'תאריך פתיחה', isAll: true, from: thisDayIn(-1), to: today() }),
  };

  /**
   * Takes the period as the field reports it, so whether the dates apply is settled by that field
   * and not here.
   */
  protected override send() {
    const { teachers, opened } = this.choices;
    return reportsManager.studentsForBroshReport({ teacherIds: teachers.ids, openingDates: opened.period });
  }
}
