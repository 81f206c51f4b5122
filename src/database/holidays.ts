import type { LoadConfig } from '../data/loadConfig';
import { Holiday } from '../model/Holiday';
import { toSeconds } from '../platform/DateUtils';
import type { RecordStore } from '../platform/RecordStore';
import type { Database } from './Database';
import { among } from './loads';

export const holidays = {
  /** The holidays of these types that touch the range. */
  async loadHolidays(
    this: Database,
    first: Date,
    last: Date,
    types: readonly number[],
    config: LoadConfig<typeof Holiday> = {},
  ): Promise<RecordStore<Holiday>> {
    const ids = await this.values(
      `SELECT rowid FROM holidays
       WHERE start <= ? AND finish > ? AND type IN (SELECT value FROM json_each(?))`,
      [toSeconds(last), toSeconds(first), types],
    );
    return this.loadRecordsByConfig(Holiday, among(config, ids));
  },
};
