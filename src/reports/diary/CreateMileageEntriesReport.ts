/*
 * Asks for a month and vehicles and sends the mileage report on them. Checking, progress and
 * closing are left to `ReportScreen`, which calls `send` once the choices pass.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import { monthField, startOfLastMonth } from '../choices/dates';
import { pickVehicles } from '../choices/pickers';
import { ReportScreen } from '../ReportScreen';

export class CreateMileageEntriesReport extends ReportScreen {
  static override readonly tag: string = 'mileage-entries-report';
  protected override readonly heading = 'דו"ח מד אוץ';
  protected override readonly sent = controllerEvents.MileageEntriesSent;

  /**
   * The month starts as the last one, since the current month isn't over yet.
   */
  protected override readonly choices = {
    month: monthField('דוח לחודש', startOfLastMonth()),
    vehicles: pickVehicles({ showsSingle: true }),
  };

  protected override send() {
    const { month, vehicles } = this.choices;
    return reportsManager.monthlyMileageEntries(month.date, vehicles.ids);
  }
}
