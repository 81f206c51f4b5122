import type { CalendarItem } from '../../model/kinds/CalendarItem';

/** A span of a day in minutes since its midnight. */
export interface Span {
  start: number;
  finish: number;
}

/** A day in minutes. */
export const DAY = 24 * 60;

/** When an item begins and ends on its day, at the latest at midnight. */
export function spanOf(item: CalendarItem): Span {
  const entry = item.getEntry();
  const start = entry.getStartInMinutesSinceMidnight();
  const finish = entry.getFinishInMinutesSinceMidnight();
  return { start, finish: finish < start ? DAY : finish };
}

/** The times at which rows of the week can begin: the working day's grid, carried on to both ends of the day. */
export function getGridHours(interval: number, startOfWork: number): number[] {
  const first = startOfWork % interval || Math.min(startOfWork, interval);
  return Array.from({ length: Math.ceil((DAY - first) / interval) }, (_, index) => first + index * interval);
}

/** The hours of the rows that working day and entries take up: one unbroken run. */
export function getShownHours(hours: readonly number[], interval: number, spans: readonly Span[]): number[] {
  const start = Math.min(...spans.map((span) => span.start));
  const finish = Math.max(...spans.map((span) => span.finish));
  return hours.filter((hour) => hour + interval > start && hour < finish);
}

/** The column of each entry, given in order of their start: the first one that is free again by then. */
export function getColumns(entries: readonly Span[]): number[] {
  const finishes: number[] = [];
  return entries.map(({ start, finish }) => {
    const free = finishes.findIndex((end) => end <= start);
    const column = free < 0 ? finishes.length : free;
    finishes[column] = finish;
    return column;
  });
}

export interface Tile {
  top: number;
  height: number;
  width: number;
  /** From the day's right edge. */
  right: number;
  /** The narrower one lies over the wider. */
  layer: number;
}

/**
 * Where the entries of a day stand, in per cent of the day's column. Each lies over those that it overlaps, and leaves
 * them in sight at its right. One that ends before the first row stands at its top, as long as it lasts.
 */
export function placeEntries(entries: readonly Span[], { start: from, finish: to }: Span): Tile[] {
  const percent = (minutes: number) => (minutes / (to - from)) * 100;
  const columns = getColumns(entries);
  return entries.map(({ start, finish }, index) => {
    const top = Math.max(start, from);
    const length = finish > from ? finish - top : finish - start;
    const layer = columns[index]!;
    const width = 100 / (layer + 1);
    return { top: percent(top - from), height: percent(length), width, right: layer * width, layer };
  });
}

export interface Neighbours<T> {
  previous: T | undefined;
  /** Those that start within the slot. */
  intersecting: T[];
  next: T | undefined;
}

/** What lies around a slot of a day, whose entries are given in order of their start. */
export function getNeighbours<T>(entries: readonly T[], startOf: (entry: T) => number, slot: Span): Neighbours<T> {
  return {
    previous: entries.findLast((entry) => startOf(entry) < slot.start),
    intersecting: entries.filter((entry) => startOf(entry) >= slot.start && startOf(entry) < slot.finish),
    next: entries.find((entry) => startOf(entry) >= slot.finish),
  };
}
