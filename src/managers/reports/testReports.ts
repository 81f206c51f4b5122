import type { TimeSpan } from '../../core/TimeSpan';
import type { TestCandidate } from '../../database/testCandidates';
import type { Teacher } from '../../model/Teacher';
import type { Test } from '../../model/Test';
import type { TestFailureReason } from '../../model/TestFailureReason';
import type { TestOtherStudents } from '../../model/TestOtherStudents';
import { notYet } from './notYet';
import type { Ids, Selection } from './selection';
import type { ReportResult } from './send';

export interface TestForm {
  /** Made from the editor, with all that the form shows. */
  test: Test;
  failureReasons: Iterable<TestFailureReason>;
  sendToStudent?: boolean;
}

export interface TestOtherStudentsForm {
  test: TestOtherStudents;
  /** The school's teacher who gives these tests. */
  teacher: Teacher;
  failureReasons: Iterable<TestFailureReason>;
  sendToTeacher?: boolean;
  sendToStudent?: boolean;
  sendToSchool?: boolean;
}

export interface TestsRequest extends Selection {
  /** Null is all time. */
  period: TimeSpan | null;
  columns: {
    includeNumOfLesson: boolean;
    includePrice: boolean;
    includeBalance: boolean;
    includeReservationBalance: boolean;
  };
}

export interface TestsOtherStudentsRequest {
  licenseIds: Ids;
  professionalIds: Ids;
  period: TimeSpan | null;
  sortBy: 'date' | 'teacher';
}

export interface TestCandidatesRequest {
  date: Date;
  vehicleIds: Ids;
  agreementIds: Ids;
  /** As `loadTestCandidatesStudents` answered them for the same choices. */
  students: readonly TestCandidate[];
}

export const testReports = {
  sendTestForm: notYet<[form: TestForm], boolean>(),
  sendTestOtherStudentsForm: notYet<[form: TestOtherStudentsForm], boolean>(),
  /** A notice to each student who is tested on the day; then the user is told how many went out. */
  sendTestMessages: notYet<[day: Date], void>(),
  testsReport: notYet<[request: TestsRequest], ReportResult>(),
  internalTestsReport: notYet<[request: TestsRequest], ReportResult>(),
  testsOtherStudentsReport: notYet<[request: TestsOtherStudentsRequest], ReportResult>(),
  sendTestCandidatesStudents: notYet<[request: TestCandidatesRequest], ReportResult>(),
};
