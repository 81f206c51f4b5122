import type { TimeSpan } from '../core/TimeSpan';
import { addDays, toSeconds } from '../platform/DateUtils';
import type { Binding } from '../platform/sqlite/protocol';
import type { Database } from './Database';

/** From the first second to the first one after the end. */
export type Period = readonly [from: number, to: number];

function steps(count: number, start: (step: number) => Date): Period[] {
  return Array.from({ length: count }, (_, step) => [toSeconds(start(step)), toSeconds(start(step + 1))]);
}

export function monthsOfYear(date: Date): Period[] {
  return steps(12, (month) => new Date(date.getFullYear(), month, 1));
}

export function daysOfMonth(date: Date): Period[] {
  const [year, month] = [date.getFullYear(), date.getMonth()];
  return steps(new Date(year, month + 1, 0).getDate(), (day) => new Date(year, month, 1 + day));
}

/** Every day that has begun before the span ends. */
export function daysOfSpan({ start, finish }: TimeSpan): Period[] {
  let count = 0;
  while (addDays(start, count) < finish) count++;
  return steps(count, (day) => addDays(start, day));
}

/** The day of a date. */
export function dayOf(date: Date): Period {
  return [toSeconds(addDays(date, 0)), toSeconds(addDays(date, 1))];
}

export const secondsOf = ({ start, finish }: TimeSpan): Period => [toSeconds(start), toSeconds(finish)];

interface Series<K extends string> {
  /** Aggregates by the name that each has in the answer. */
  columns: Record<K, string>;
  /** The tables to read, joined. */
  from: string;
  /** The column that says when; the entry's start if not given. */
  date?: string;
  where: string;
  /** For the marks ?2, ?3 and so on. */
  values?: readonly Binding[];
}

/** One row for each period in their order, from one statement; where a period has nothing, all is 0. */
export async function eachPeriod<K extends string>(
  db: Database,
  periods: readonly Period[],
  { columns, from, date = 'entries.start', where, values = [] }: Series<K>,
): Promise<Record<K, number>[]> {
  const names = Object.keys(columns) as K[];
  const { rows } = await db.query(
    `SELECT period.key, ${names.map((name) => columns[name]).join(', ')}
     FROM json_each(?1) AS period CROSS JOIN ${from}
     WHERE ${date} >= period.value ->> 0 AND ${date} < period.value ->> 1 AND ${where}
     GROUP BY period.key`,
    [JSON.stringify(periods), ...values],
  );
  const found = new Map(rows.map(([period, ...cells]) => [period, cells]));
  return periods.map((_, period) => {
    const cells = found.get(period);
    return Object.fromEntries(names.map((name, i) => [name, Number(cells?.[i]) || 0])) as Record<K, number>;
  });
}
