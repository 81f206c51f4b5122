/*
 * Reports VAT for a period, as sums or as the documents behind them. One flag, isReportDetails,
 * switches the heading, the event and the request together, while the choice of period is the
 * same.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import { create } from '../../platform/ui/Component';
import { TaxPeriodFieldSet } from '../choices/TaxPeriodFieldSet';
import { ReportScreen } from '../ReportScreen';

export class CreateVatReport extends ReportScreen {
  static override readonly tag: string = 'vat-report';

  /** Lists the documents behind the sums. */
  isReportDetails = false;

  /**
   * A getter, as sent is: a field would be fixed during construction, when isReportDetails is
   * still false, and the details would carry the wrong heading.
   */
  protected override get heading() {
    return this.isReportDetails ? 'פרטי דו"ח מע"מ' : 'דו"ח מע"מ';
  }
  protected override get sent() {
    return this.isReportDetails ? controllerEvents.VatReportDetailsSent : controllerEvents.VatReportSent;
  }

  protected override readonly choices = {
    period: create(TaxPeriodFieldSet, { types: ['monthly', 'biMonthly', 'annual', 'Periodical'] }),
  };

  protected override send() {
    const { value: periodType, period } = this.choices.period;
    const request = { periodType, period };
    return this.isReportDetails ? reportsManager.sendVatReportDetails(request) : reportsManager.sendVatReport(request);
  }
}
