import type { StudentFile } from '../model/StudentFile';

/** Whom the teacher schedules at the moment, and with what. Never changed in place: each change makes a new one. */
export class SchedulingParameters {
  readonly studentId: number | null = null;
  readonly studentFileId: number | null = null;
  readonly teacherId: number | null = null;
  readonly vehicleId: number | null = null;
  /** They serve one entry, at the time that was chosen before the student, and are withdrawn right after it. */
  readonly willBeNullSoon: boolean = true;
  readonly studentFile: StudentFile | null = null;

  constructor(values: Partial<SchedulingParameters> = {}) {
    Object.assign(this, values);
  }
}
