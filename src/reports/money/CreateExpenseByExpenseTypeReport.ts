/*
 * Reports expenses by their type for a range of dates and the vehicles that are ticked. The class
 * only fills in what ReportScreen leaves open: the heading, the event for a sent report, the
 * fields, and send, which reads those fields when it is called.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import { create } from '../../platform/ui/Component';
import { DateRangeFieldSet } from '../../ui/DateRangeFieldSet';
import { pickSomeVehicles } from '../choices/pickers';
import { ReportScreen } from '../ReportScreen';

export class CreateExpenseByExpenseTypeReport extends ReportScreen {
  static override readonly tag: string = 'expense-by-expense-type-report';
  protected override readonly heading = 'דו"ח הוצאות לפי סוג הוצאה';
  protected override readonly sent = controllerEvents.ExpenseByExpenseTypeReportSent;

  protected override readonly choices = {
    dates: create(DateRangeFieldSet, { instructions: 'אנא הזן את הפרטים לעיל' }),
    vehicles: pickSomeVehicles(),
  };

  protected override send() {
    const { dates, vehicles } = this.choices;
    // The span's start and finish are renamed to the from and to of the request.
    const { start: from, finish: to } = dates.span;
    return reportsManager.sendExpenseByExpenseType({ vehicleIds: vehicles.ids, from, to });
  }
}
