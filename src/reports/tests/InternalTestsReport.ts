/*
 * A variant of the tests report that inherits its choices and the request built from them, and
 * changes only the tag, heading, sent event and the manager call in `send`.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import { TestsReport } from './TestsReport';

export class InternalTestsReport extends TestsReport {
  static override readonly tag: string = 'internal-tests-report';
  protected override readonly heading = 'דוח מבחנים פנימיים';
  protected override readonly sent = controllerEvents.InternalTestsReportSent;

  protected override send() {
    return reportsManager.internalTestsReport(this.request);
  }
}
