/*
 * Holds the colour rules in memory, so that an item's colours are found without a query. They are
 * loaded at preparation and read again after each save.
 */
import type { CalendarColorRule } from '../model/CalendarColorRule';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import { RecordStore } from '../platform/RecordStore';
import { type Colors, findCalendarColors } from './colors';
import { type Joining, Manager } from './Manager';

/** How the calendar colours its items. */
export class CalendarColorRulesManager extends Manager {
  #rules = new RecordStore<CalendarColorRule>();

  protected override async prepare(): Promise<void> {
    this.#rules = await this.loadAllCalendarColorRules();
  }

  loadAllCalendarColorRules(): Promise<RecordStore<CalendarColorRule>> {
    return this.db.loadAllCalendarColorRules();
  }

  getAllCalendarColorRules(): RecordStore<CalendarColorRule> {
    return this.#rules;
  }

  /** New rules, changed ones and ones marked as deleted. */
  async saveCalendarColorRules(rules: Iterable<CalendarColorRule>, { db = this.db }: Joining = {}): Promise<void> {
    const before = this.#rules;
    await db.saveCalendarColorRules([...rules]);
    // Read through the same db as the save, so that a caller's open transaction sees its own new
    // rows.
    this.#rules = await db.loadAllCalendarColorRules();
    // If the transaction is undone, memory goes back to the earlier rules along with the table.
    db.onUndo(() => {
      this.#rules = before;
    });
  }

  /**
   * An item without a vehicle is matched as vehicle 0. The answer is undefined when no colours are
   * found.
   */
  getRuleForEntry(item: CalendarItem): Colors | undefined {
    return findCalendarColors(this.#rules.records, {
      vehicleId: item.getVehicleId?.() ?? 0,
      entryType: item.getEntryTypeForColorRule(),
      status: item.getStatus(),
    });
  }
}

export const calendarColorRulesManager = new CalendarColorRulesManager();
