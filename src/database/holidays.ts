/*
 * Loads holidays by overlap with a range, adding the conditions for it to whatever configuration
 * the caller passes.
 */
import type { LoadConfig } from '../data/loadConfig';
import { Holiday } from '../model/Holiday';
import type { RecordStore } from '../platform/RecordStore';
import type { Database } from './Database';
import { narrow } from './loads';

export const holidays = {
  /** The holidays of these types that touch the range. */
  loadHolidays(
    this: Database,
    first: Date,
    last: Date,
    types: readonly number[],
    config: LoadConfig<typeof Holiday> = {},
  ): Promise<RecordStore<Holiday>> {
    // A holiday that began before `first` still counts while its finish lies after it.
    const touching = narrow(config, {
      start: { between: [0, last] },
      finish: { larger: first },
      type: { containedIn: types },
    });
    return this.loadRecordsByConfig(Holiday, touching);
  },
};
