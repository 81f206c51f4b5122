import type { TimeSpan } from '../../core/TimeSpan';
import type { Model } from '../../data/Model';
import { notYet } from './notYet';
import type { Ids, Selection } from './selection';
import type { ReportResult } from './send';

/** What the daily journal may hold, as the screen keeps the choice. */
export type JournalChoice = Record<
  | 'includeEmptyLines'
  | 'includeAddress'
  | 'includePhoneNumber'
  | 'includeCancelledEntries'
  | 'includeMileageEntries'
  | 'includeIncomes'
  | 'includeExpenses'
  | 'includeFinancicalDocument'
  | 'includeMeetings'
  | 'includeLectures'
  | 'includeTheories'
  | 'includeEmptyTests'
  | 'includeLessons'
  | 'includeTests'
  | 'includeInternalTests',
  boolean
>;

export type JournalKey =
  | 'lessons'
  | 'tests'
  | 'incomes'
  | 'expenses'
  | 'lectures'
  | 'meetings'
  | 'theories'
  | 'studentInvoices'
  | 'studentReceipts'
  | 'charges'
  | 'sponsorInvoices'
  | 'sponsorReceipts';

export interface DailyJournalRequest extends Selection {
  period: TimeSpan;
  /** The records of the period, loaded by the screen, with their associations. */
  stores: { readonly [K in JournalKey]?: Iterable<Model> };
  include: JournalChoice;
}

export const diaryReports = {
  sendDailyJournalReport: notYet<[request: DailyJournalRequest], ReportResult>(),
  /** One report for each vehicle, for the month of the date. */
  monthlyMileageEntries: notYet<[month: Date, vehicleIds: Ids], ReportResult>(),
  /** What is still reserved up to the end of a day. */
  sendReservedEntries: notYet<[until: Date], ReportResult>(),
};
