import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import { addDays, today } from '../../platform/DateUtils';
import { dayField } from '../choices/dates';
import { ReportScreen } from '../ReportScreen';

export class CreateReservedEntriesReport extends ReportScreen {
  static override readonly tag: string = 'reserved-entries-report';
  protected override readonly heading = 'דו"ח ארועים בסטטוס הזמנה';
  protected override readonly sent = controllerEvents.ReservedEntriesReportSent;

  protected override readonly choices = { until: dayField('עד לתאריך', addDays(today(), -1)) };

  protected override send() {
    return reportsManager.sendReservedEntries(this.choices.until.date);
  }
}
