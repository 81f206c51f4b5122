import { notYet } from './notYet';
import type { Selection } from './selection';
import type { Progress, ReportResult } from './send';

export interface MovementsRequest {
  /** 1 lessons, 2 tests, 3 internal tests, 4 theory lessons, 5 money. */
  movementTypes: readonly number[];
  /** As `Entry` numbers them. */
  statuses: readonly number[];
  from: Date;
  /** The first moment that no longer counts. */
  to: Date;
  showPrice: boolean;
}

export const movements = {
  createStudentMovementsReport: notYet<
    [request: MovementsRequest & { studentId: number; fromStudentScreen?: boolean }],
    ReportResult
  >(),
  createStudentsMovementsExcelReport: notYet<
    [request: MovementsRequest & Selection & { sendToSchool?: boolean; maxLessons: number }, onProgress?: Progress],
    ReportResult
  >(),
};
