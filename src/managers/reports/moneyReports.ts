import type { TimeSpan } from '../../core/TimeSpan';
import { notYet } from './notYet';
import type { Ids, Selection } from './selection';
import type { ReportResult } from './send';

export interface InvoicesRequest extends Selection {
  includeSponsorDocuments: boolean;
  /** The first moment of the first day. */
  from: Date;
  /** The last moment of the last day. */
  to: Date;
}

export interface VatRequest {
  periodType: 'monthly' | 'biMonthly' | 'annual' | 'Periodical';
  period: TimeSpan;
}

export interface IrsTaxRequest {
  periodType: 'monthly' | 'biMonthly' | 'annual';
  /** A day of the first month, or of the year. */
  start: Date;
}

export interface PaymentsRequest extends Selection {
  from: Date;
  /** A moment of the last day, which counts whole. */
  to: Date;
  /** By date: 0 up, 1 down. */
  order: number;
}

export interface PeriodicBalanceRequest {
  from: Date;
  to: Date;
  includeVat: boolean;
  vehicleIds: Ids;
}

export interface MonthlySummaryRequest extends Selection {
  /** A day of the year. */
  year: Date;
  includeVat: boolean;
}

/** What the files of the open format hold. Times in whole seconds. */
export interface OpenFormatSummary {
  teacher: { Person: { idNum: number; firstName: string; lastName: string } };
  dateFrom: number;
  dateTo: number;
  /** How many records of each type, and when the files were made. */
  inf: { B110: number; C100: number; D110: number; D120: number; M100: number; date: number };
}

export const moneyReports = {
  sendInvoicesReport: notYet<[request: InvoicesRequest], ReportResult>(),
  sendInvoicesExcelReport: notYet<[request: InvoicesRequest], ReportResult>(),
  /** To the setting `accountantEmail`. */
  sendInvoicesReportToAccountant: notYet<[request: InvoicesRequest & { isDetailed: boolean }], ReportResult>(),
  sendVatReport: notYet<[request: VatRequest], ReportResult>(),
  sendVatReportDetails: notYet<[request: VatRequest], ReportResult>(),
  sendIrsTaxReport: notYet<[request: IrsTaxRequest], ReportResult>(),
  /** False where no files were made, null where they were and no summary came. */
  createOpenFormat: notYet<[from: Date, to: Date], OpenFormatSummary | false | null>(),
  sendChequePaymentsReceivedReport: notYet<[request: PaymentsRequest], ReportResult>(),
  sendCreditPaymentsReceivedReport: notYet<[request: PaymentsRequest], ReportResult>(),
  sendAppPaymentsReceivedReport: notYet<[request: PaymentsRequest], ReportResult>(),
  sendPeriodicBalance: notYet<[request: PeriodicBalanceRequest], ReportResult>(),
  sendExpenseByExpenseType: notYet<[request: { vehicleIds: Ids; from: Date; to: Date }], ReportResult>(),
  monthlySummaryByYear: notYet<[request: MonthlySummaryRequest], ReportResult>(),
};
