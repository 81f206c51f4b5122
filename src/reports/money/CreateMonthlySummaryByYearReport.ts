/*
 * Sums up a year month by month, with or without VAT, for the teachers and vehicles that are
 * ticked. The fields are read when send is called and go out as one request.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import { create } from '../../platform/ui/Component';
import { startOfLastMonth, yearField } from '../choices/dates';
import { pickSomeVehicles, pickTeachers } from '../choices/pickers';
import { VatChoice } from '../choices/VatChoice';
import { ReportScreen } from '../ReportScreen';

export class CreateMonthlySummaryByYearReport extends ReportScreen {
  static override readonly tag: string = 'monthly-summary-by-year-report';
  protected override readonly heading = 'סיכום חודשי לשנה';
  protected override readonly sent = controllerEvents.MonthlySummaryByYeartSent;

  /**
   * The year starts from last month's, not today's: in January 2026 last month is December 2025,
   * so the screen begins with 2025, the year that has just been completed.
   */
  protected override readonly choices = {
    year: yearField('שנת', startOfLastMonth()),
    vat: create(VatChoice),
    teachers: pickTeachers({ showsSingle: true }),
    vehicles: pickSomeVehicles(),
  };

  protected override send() {
    const { year, vat, teachers, vehicles } = this.choices;
    return reportsManager.monthlySummaryByYear({
      year: year.date,
      includeVat: vat.includeVat,
      teacherIds: teachers.ids,
      vehicleIds: vehicles.ids,
    });
  }
}
