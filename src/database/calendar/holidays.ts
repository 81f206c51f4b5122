/*
 * Replaces the stored holidays as a whole and finds those that touch a range of dates, adding its
 * conditions to the caller's config.
 */
import type { LoadConfig } from '../../data/loadConfig';
import { Holiday } from '../../model/Holiday';
import type { RecordStore } from '../../platform/RecordStore';
import type { Database } from '../Database';
import { narrow } from '../loads';

/**
 * The insert reads these property names out of JSON, so one renamed here alone would come out as
 * NULL.
 */
export interface HolidayData {
  name: string;
  start: number;
  finish: number;
  type: number;
}

export const holidays = {
  /** The holidays of these types that touch the range. */
  loadHolidays(
    this: Database,
    first: Date,
    last: Date,
    types: readonly number[],
    config: LoadConfig<typeof Holiday> = {},
  ): Promise<RecordStore<Holiday>> {
    // The start may equal the last moment, but the finish must lie after the first; -Infinity
    // leaves the start open downwards.
    const touching = narrow(config, {
      start: { between: [-Infinity, last] },
      finish: { larger: first },
      type: { containedIn: types },
    });
    return this.loadRecordsByConfig(Holiday, touching);
  },

  /** Puts these holidays in the place of the stored ones. */
  reloadHolidays(this: Database, holidays: readonly HolidayData[]): Promise<void> {
    // The list travels as one JSON value, whatever its length; an empty list leaves the table
    // empty.
    return this.run([
      'DELETE FROM holidays',
      {
        query: `INSERT INTO holidays (name, start, finish, type)
          SELECT value ->> 'name', value ->> 'start', value ->> 'finish', value ->> 'type' FROM json_each(?)`,
        values: [JSON.stringify(holidays)],
      },
    ]);
  },
};
