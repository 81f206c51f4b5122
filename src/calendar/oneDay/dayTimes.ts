import type { CalendarItem } from '../../model/kinds/CalendarItem';
import type { DayGrid } from '../daily/dayRows';
import { DAY, type Span, spanOf } from '../weekly/weekGrid';

/** What is drawn of an item, in minutes: enough to read and tap it, however short it is. */
const SHORTEST = 20;
const LAST_MINUTE = DAY - 1;

/** The part of the day that the tile of an item covers. */
export function getDrawnSpan(item: CalendarItem): Span {
  const { start, finish } = spanOf(item);
  return { start, finish: Math.min(Math.max(finish, start + SHORTEST), LAST_MINUTE) };
}

/**
 * The times at which the rows of a day begin, in minutes since midnight; the last one only ends the last row. What lies
 * outside the working day adds a row at that end.
 */
export function getDayTimes(
  { start, finish, interval }: Pick<DayGrid, 'start' | 'finish' | 'interval'>,
  spans: readonly Span[],
): number[] {
  const times: number[] = [];
  for (let time = start; time < finish; time += interval) times.push(time);
  const earliest = Math.min(start, ...spans.map((span) => span.start));
  const latest = Math.max(finish, ...spans.map((span) => span.finish));
  return [...(earliest < start ? [earliest] : []), ...times, finish, ...(latest > finish ? [latest] : [])];
}
