/*
 * Reports the income tax advances of a month, two months or a year. The period's field set is
 * typed by the request's own periodType, so a type that the request doesn't know can't be offered
 * here.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import type { IrsTaxRequest } from '../../managers/reports/moneyReports';
import { create } from '../../platform/ui/Component';
import { TaxPeriodFieldSet } from '../choices/TaxPeriodFieldSet';
import { ReportScreen } from '../ReportScreen';

export class CreateIrsTaxReport extends ReportScreen {
  static override readonly tag: string = 'irs-tax-report';
  protected override readonly heading = 'דו"ח מס הכנסה';
  protected override readonly sent = controllerEvents.IrsTaxReportSent;

  protected override readonly choices = {
    period: create(TaxPeriodFieldSet<IrsTaxRequest['periodType']>, { types: ['monthly', 'biMonthly', 'annual'] }),
  };

  protected override send() {
    // Only the start goes along with the type; the two together tell the period, so no end is
    // sent.
    const { value: periodType, start } = this.choices.period;
    return reportsManager.sendIrsTaxReport({ periodType, start });
  }
}
