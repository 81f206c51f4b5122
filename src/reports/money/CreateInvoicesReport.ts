/*
 * Reports invoices and receipts, either in the ordinary way or to the accountant. The same fields
 * serve both; sendInvoicesToAccountant decides which way send takes, and only the accountant's way
 * goes on to mark the documents as printed.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { invoicesManager } from '../../managers/InvoicesManager';
import { reportsManager } from '../../managers/ReportsManager';
import type { InvoicesRequest } from '../../managers/reports/invoices';
import type { ReportResult } from '../../managers/reports/send';
import { create } from '../../platform/ui/Component';
import { ToggleField } from '../../platform/ui/fields/ToggleField';
import { pickDocuments, requestOf } from '../choices/documents';
import { ReportScreen } from '../ReportScreen';

export class CreateInvoicesReport extends ReportScreen {
  static override readonly tag: string = 'invoices-report';
  protected override readonly heading = 'דו"ח חשבוניות/קבלות';
  protected override readonly sent = controllerEvents.InvoicesReportSent;

  protected override readonly choices = {
    detailed: create(ToggleField, { label: 'שליחה מפורטת', disabled: true }),
    ...pickDocuments(),
  };

  /** The report goes to the accountant, who may have the documents with it. */
  get sendInvoicesToAccountant(): boolean {
    // The field's disabled state is the only record of the mode, with no flag beside it. It starts
    // disabled, so a screen on which nobody sets this property sends the ordinary report.
    return !this.choices.detailed.disabled;
  }
  set sendInvoicesToAccountant(isForAccountant: boolean) {
    this.choices.detailed.disabled = !isForAccountant;
  }

  protected override send() {
    const request = requestOf(this.choices);
    return this.sendInvoicesToAccountant ? this.#sendToAccountant(request) : reportsManager.sendInvoicesReport(request);
  }

  /** Only what the accountant has been sent counts as printed. */
  async #sendToAccountant(request: InvoicesRequest): Promise<ReportResult> {
    const isDetailed = this.choices.detailed.value === 1;
    const result = await reportsManager.sendInvoicesReportToAccountant({ ...request, isDetailed });
    const { includeSponsorDocuments, teacherIds, vehicleIds, from, to } = request;
    // Compared with true and not just tested, because a failure can be an object, which is truthy
    // too. The marking uses the same range, teachers and vehicles as the request, so it covers
    // what was asked for.
    if (result === true) {
      await invoicesManager.setInvoicesLikePrinted(includeSponsorDocuments, teacherIds, vehicleIds, from, to);
    }
    return result;
  }
}
