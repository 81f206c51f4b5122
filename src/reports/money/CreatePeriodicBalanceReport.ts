/*
 * Reports the balance of a period, with or without VAT, for the vehicles that are ticked. The
 * range of dates is created without a config, so it starts with the field set's own dates, and
 * send puts the three choices into one request.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import { create } from '../../platform/ui/Component';
import { DateRangeFieldSet } from '../../ui/DateRangeFieldSet';
import { pickSomeVehicles } from '../choices/pickers';
import { VatChoice } from '../choices/VatChoice';
import { ReportScreen } from '../ReportScreen';

export class CreatePeriodicBalanceReport extends ReportScreen {
  static override readonly tag: string = 'periodic-balance-report';
  protected override readonly heading = 'דו"ח מאזן תקופתי';
  protected override readonly sent = controllerEvents.PeriodicBalanceReportSent;

  protected override readonly choices = {
    dates: create(DateRangeFieldSet),
    vat: create(VatChoice),
    vehicles: pickSomeVehicles(),
  };

  protected override send() {
    const { dates, vat, vehicles } = this.choices;
    // Renamed to fit the request, which calls the ends of the period from and to.
    const { start: from, finish: to } = dates.span;
    return reportsManager.sendPeriodicBalance({ from, to, includeVat: vat.includeVat, vehicleIds: vehicles.ids });
  }
}
