import { addDays, fromSeconds, toSeconds } from '../platform/DateUtils';

/** Local midnight of the day in which a time lies, both in whole seconds. */
export function startOfDay(seconds: number): number {
  return toSeconds(addDays(fromSeconds(seconds), 0));
}
