/*
 * Replaces the stored holidays with the server's list, but only when the whole list is usable.
 * Each obstacle, from being offline to a failed write, ends in `false` instead of an exception.
 */
import { getJson } from '../core/http';
import { isNumeric } from '../core/isNumeric';
import type { HolidayData } from '../database/calendar/holidays';
import { forwarding } from './forwarding';
import { Manager } from './Manager';
import { networkManager } from './NetworkManager';

/**
 * The optional chaining lets a null item fail the test instead of throwing.
 */
const isHoliday = (item: HolidayData | null) =>
  typeof item?.name === 'string' && [item.start, item.finish, item.type].every(isNumeric);

/** Holidays, festivals and school vacations. */
export class HolidaysManager extends forwarding(Manager, 'loadHolidays') {
  /** Fetches the server's list in place of the stored one; answers whether that went well. */
  async reloadHolidays(): Promise<boolean> {
    if (!networkManager.isOnline()) return false;
    try {
      const holidays = await getJson<HolidayData[]>('data/clients/getHolidays.php');
      // The length is checked apart, because `every` is true for an empty list, which would then
      // replace the stored holidays.
      if (!Array.isArray(holidays) || !holidays.length || !holidays.every(isHoliday)) return false;
      await this.db.reloadHolidays(holidays);
      return true;
    } catch (error) {
      this.logger.error('The holidays were not refreshed', error, 'HolidaysManager');
      return false;
    }
  }
}

export const holidaysManager = new HolidaysManager();
