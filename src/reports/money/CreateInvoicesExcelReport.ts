/*
 * Sends the invoices and receipts that the user picks as a spreadsheet. It shares its fields and
 * their translation into a request, pickDocuments and requestOf, with CreateInvoicesReport, so a
 * change to either affects both screens.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import { pickDocuments, requestOf } from '../choices/documents';
import { ReportScreen } from '../ReportScreen';

export class CreateInvoicesExcelReport extends ReportScreen {
  static override readonly tag: string = 'invoices-excel-report';
  protected override readonly heading = 'יצוא חשבוניות/קבלות לאקסל';
  protected override readonly sent = controllerEvents.InvoicesExcelReportSent;
  protected override readonly choices = pickDocuments();

  protected override send() {
    return reportsManager.sendInvoicesExcelReport(requestOf(this.choices));
  }
}
