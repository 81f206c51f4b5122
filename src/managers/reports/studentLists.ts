import type { TimeSpan } from '../../core/TimeSpan';
import type { AssignedStudent } from '../../database/sponsors';
import type { Sponsor } from '../../model/Sponsor';
import { notYet } from './notYet';
import type { Ids, Selection } from './selection';
import type { ReportResult } from './send';

export interface BalancesRequest {
  teacherIds: Ids;
  date: Date;
  sortBy: 'firstName' | 'lastName' | 'balance';
  showCredit: boolean;
  showZero: boolean;
  includeActive: boolean;
  includeInactive: boolean;
}

export interface StudentsListRequest {
  /** 0 for all. */
  vehicleId: number;
  teacherIds: Ids;
  /** 0 all, 1 those who are learning, 2 those who have stopped or passed. */
  students: number;
  showAddress: boolean;
  showPhone: boolean;
  /** 1 last name, 2 first name, 3 last event, 4 opening date. */
  sort: number;
  /** When the student was opened; null is whenever. */
  openingDates: TimeSpan | null;
}

export interface DataConcentrationRequest extends Selection {
  /** 0 all, 1 inactive, 2 active, 3 active who haven't passed. */
  students: number;
  /** 0 last name, 1 first name. */
  sort: number;
  /** 0 a document, 1 a spreadsheet. */
  format: number;
}

export interface SponsorStudentsRequest {
  sponsor: Sponsor;
  students: readonly AssignedStudent[];
  /** Which of them these are: 0 all, 1 the active ones, 2 the others. */
  choice: number;
}

export const studentLists = {
  sendStudentsNegBalanceReport: notYet<[request: BalancesRequest], ReportResult>(),
  studentsListReport: notYet<[request: StudentsListRequest], ReportResult>(),
  studentsForBroshReport: notYet<[request: { teacherIds: Ids; openingDates: TimeSpan | null }], ReportResult>(),
  studentDataConcentrationReport: notYet<[request: DataConcentrationRequest], ReportResult>(),
  /** `students` here and below: 0 the active ones, 1 the others, 2 all. */
  studentsWithoutEvent: notYet<[request: { days: number; students: number }], ReportResult>(),
  sendStudentsExpiredDateReport: notYet<
    [request: { students: number; sortBy: 'firstName' | 'lastName' }],
    ReportResult
  >(),
  /** So many days before and after today. */
  sendBirthDayReport: notYet<[days: number], ReportResult>(),
  sendStudentsForSponsor: notYet<[request: SponsorStudentsRequest], boolean>(),
};
