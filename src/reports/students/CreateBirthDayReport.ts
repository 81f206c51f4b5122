/*
 * Asks for a number of days, 14 unless changed and with a minimum of 0, and requests the birthday
 * report for it. The label presents the number as a span both before and after, yet send passes it
 * once, as a single value, without working out any dates here.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import { create } from '../../platform/ui/Component';
import { SpinnerField } from '../../platform/ui/fields/NumberField';
import { ReportScreen } from '../ReportScreen';

export class CreateBirthDayReport extends ReportScreen {
  static override readonly tag: string = 'birth-day-report';
  protected override readonly heading = 'דו"ח ימי הולדת';
  protected override readonly sent = controllerEvents.BirthDayReportSent;
  protected override readonly confirmation = 'דו"ח ימי הולדת נשלח';

  protected override readonly choices = {
    days: create(SpinnerField, { label: 'מספר הימים בטווח לפני ואחרי', minValue: 0, value: 14 }),
  };

  protected override send() {
    return reportsManager.sendBirthDayReport(this.choices.days.value);
  }
}
