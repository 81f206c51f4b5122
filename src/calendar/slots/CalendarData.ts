import type { CalendarItem } from '../../model/kinds/CalendarItem';

/** What the days of one layout share. */
export interface CalendarData {
  /**
   * The start times of all days in minutes since midnight, ascending; a time stands here as often as any day has
   * entries at it.
   */
  hours: number[];
  /** The entries of all days, ascending by their start. */
  entries: readonly CalendarItem[];
  /** By a day's midnight in whole seconds: where its entries begin and end in `entries`. */
  entriesOfDay: ReadonlyMap<number, readonly [first: number, end: number]>;
}
