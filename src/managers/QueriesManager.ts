import { toSeconds } from '../platform/DateUtils';
import { Manager } from './Manager';

/** Answers the queries on the screen that no other service does. */
export class QueriesManager extends Manager {
  /** What is still reserved up to a date. */
  loadEventsDataToDateReservationStatus(date: Date) {
    return this.db.loadEventsDataToDateReservationStatus(toSeconds(date));
  }
}

export const queriesManager = new QueriesManager();
