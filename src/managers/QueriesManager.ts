import type { TimeSpan } from '../core/TimeSpan';
import { toSeconds } from '../platform/DateUtils';
import { Manager } from './Manager';
import { loadWorkSummary, type WorkSummary } from './workSummary';

/** Answers the queries on the screen that no other service does. */
export class QueriesManager extends Manager {
  /** What is still reserved up to a date. */
  loadEventsDataToDateReservationStatus(date: Date) {
    return this.db.loadEventsDataToDateReservationStatus(toSeconds(date));
  }

  /** The work of these vehicles and teachers in a time span, and the school's money. */
  loadWorkSummary(
    timeSpan: TimeSpan,
    vehicleIds: readonly number[],
    teacherIds: readonly number[],
  ): Promise<WorkSummary> {
    return loadWorkSummary(this.db, timeSpan, vehicleIds, teacherIds);
  }
}

export const queriesManager = new QueriesManager();
