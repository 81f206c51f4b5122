import { settingsManager } from '../../managers/SettingsManager';
import type { CalendarItem } from '../../model/kinds/CalendarItem';
import { spanOf } from '../weekly/weekGrid';

/** The grid of a day, all in minutes; `start` and `finish` count from midnight. */
export interface DayGrid {
  interval: number;
  start: number;
  finish: number;
  /** The least free time before an entry that is worth a row. */
  shortestSlot: number;
  /** Kept free after an entry. */
  pause: number;
}

export interface DayRow {
  minutes: number;
  /** Absent in a free row. */
  item?: CalendarItem;
  /** Free, but too short for an entry. */
  noRoom?: true;
  /** Shares its time, and its vehicle, student or teacher, with another entry. */
  conflicted?: true;
}

/** The working day as the user has set it. */
export function getGrid(): DayGrid {
  return {
    interval: settingsManager.getUserSetting('calendarDefaultRowInterval'),
    start: settingsManager.getUserSetting('startHour'),
    finish: settingsManager.getUserSetting('finishHour'),
    shortestSlot: settingsManager.getUserSetting('dailyHideSlotsShorterThan'),
    pause: settingsManager.getUserSetting('calendarMinutesIntervalAfterEntry'),
  };
}

/** The rows of a day: its entries, ascending by their start, with the free times between them. */
export function getDayRows(items: readonly CalendarItem[], grid: DayGrid): DayRow[] {
  const rows: DayRow[] = [];
  const startOf = (item: CalendarItem) => spanOf(item).start;
  const conflicted = findConflicts(items);
  let time = Math.min(grid.start, ...items.slice(0, 1).map(startOf));

  for (const [index, item] of items.entries()) {
    const { start, finish } = spanOf(item);
    // What takes no time takes none away either.
    const next = items.slice(index).find((one) => one.doesHaveDuration());
    const freeUntil = next ? startOf(next) : Number.POSITIVE_INFINITY;
    for (; time < start; time += grid.interval) {
      if (freeUntil - time >= grid.shortestSlot) rows.push({ minutes: time });
    }
    const free = rows.at(-1);
    if (free && !free.item && item.doesHaveDuration() && start - free.minutes < grid.interval) free.noRoom = true;
    rows.push({ minutes: start, item, ...(conflicted.has(item) && { conflicted: true }) });

    if (item.doesHaveDuration()) {
      time = Math.max(time, finish + grid.pause);
    } else if (time < grid.start) {
      // A mere moment before the day's work opens no free times there.
      time = Math.min(grid.start, ...items.slice(index + 1, index + 2).map(startOf));
    }
  }
  for (; time < grid.finish; time += grid.interval) rows.push({ minutes: time });
  return rows;
}

function findConflicts(items: readonly CalendarItem[]): Set<CalendarItem> {
  const found = new Set<CalendarItem>();
  const lasting = items.filter((item) => item.doesHaveDuration());
  for (const [index, item] of lasting.entries()) {
    const { finish } = item.getEntry();
    for (const other of lasting.slice(index + 1)) {
      if (other.getEntry().start >= finish) break;
      if (doOverlap(item, other) && doShare(item, other)) found.add(item).add(other);
    }
  }
  return found;
}

function doOverlap(a: CalendarItem, b: CalendarItem): boolean {
  return a.getEntry().start < b.getEntry().finish && b.getEntry().start < a.getEntry().finish;
}

/** Whether two items need the same vehicle, student or teacher. An id that an item lacks is shared with nobody. */
export function doShare(a: CalendarItem, b: CalendarItem): boolean {
  const ids = (item: CalendarItem) => [item.getVehicleId?.(), item.getStudentId?.(), item.getTeacherId?.()];
  const others = ids(b);
  return ids(a).some((id, kind) => id && id === others[kind]);
}
