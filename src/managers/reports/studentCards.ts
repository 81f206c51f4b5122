import { notYet } from './notYet';
import type { Progress, ReportResult } from './send';

export const studentCards = {
  createStudentCardReport: notYet<[studentId: number, options?: { sendToStudent?: boolean }], boolean>(),
  createStudentCardForAllStudentsCardsReport: notYet<
    [studentIds: readonly number[], onProgress?: Progress],
    ReportResult
  >(),
};
