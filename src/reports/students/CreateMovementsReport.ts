/*
 * Requests a detailed list of one student's movements over a range of dates, filtered by type and
 * status, with or without prices. The student is either chosen on the screen or fixed beforehand
 * through studentId and studentName, which build copies into the student field. That same
 * studentId later decides in send whether the student gets the report too.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import { addDays } from '../../platform/DateUtils';
import { create } from '../../platform/ui/Component';
import { ToggleField } from '../../platform/ui/fields/ToggleField';
import { DateRangeFieldSet } from '../../ui/DateRangeFieldSet';
import { thisDayIn } from '../choices/dates';
import { pickMovementTypes, pickStatuses } from '../choices/movements';
import { StudentChoiceField } from '../choices/StudentChoiceField';
import { ReportScreen } from '../ReportScreen';

export class CreateMovementsReport extends ReportScreen {
  static override readonly tag: string = 'movements-report';
  protected override readonly heading = 'פירוט תנועות';
  protected override readonly sent = controllerEvents.MovementsReportSent;

  /** Whom the report is about, where that is settled already; it then goes to the student too. */
  studentId = 0;
  /**
   * Matters only together with a non-zero studentId; on its own it is ignored.
   */
  studentName = '';

  protected override readonly choices = {
    student: create(StudentChoiceField),
    dates: create(DateRangeFieldSet, { title: 'תאריכים', from: new Date(), to: thisDayIn(1) }),
    types: pickMovementTypes([1, 2, 3, 4]),
    statuses: pickStatuses([1]),
    showPrice: create(ToggleField, { label: 'הצג מחירים' }),
  };

  protected override build(): void {
    const { student } = this.choices;
    // Zero means nobody is settled, and the field stays open for choosing. Otherwise the field is
    // filled and locked, so studentId and studentName have to be set before build runs.
    if (this.studentId) {
      student.value = { id: this.studentId, name: this.studentName };
      student.disabled = true;
    }
    super.build();
  }

  protected override send() {
    // A student must be chosen by now: the `!` on student.value below checks nothing at run time.
    const { student, dates, types, statuses, showPrice } = this.choices;
    // The end passed on is the day after the chosen finish: a range of 1 to 10 March goes out with
    // `to` as 11 March.
    const { start: from, finish } = dates.span;
    return reportsManager.createStudentMovementsReport({
      studentId: student.value!.id,
      sendToStudent: this.studentId > 0,
      movementTypes: types.kinds,
      statuses: statuses.kinds,
      from,
      to: addDays(finish, 1),
      showPrice: showPrice.value === 1,
    });
  }
}
