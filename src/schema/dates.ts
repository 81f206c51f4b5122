import { fromSeconds, setTimeToMidnight, toSeconds } from '../core/DateUtils';

/** Local midnight of the day in which a time lies, both in whole seconds. */
export function startOfDay(seconds: number): number {
  const date = fromSeconds(seconds);
  setTimeToMidnight(date);
  return toSeconds(date);
}
