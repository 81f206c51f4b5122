import type { CalendarColorRule } from '../model/CalendarColorRule';
import type { CalendarItem } from '../model/CalendarItem';
import { RecordStore } from '../platform/RecordStore';
import { type Colors, findColors } from './colors';
import { Manager } from './Manager';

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
  async saveCalendarColorRules(rules: Iterable<CalendarColorRule>): Promise<void> {
    await this.db.saveCalendarColorRules([...rules]);
    this.#rules = await this.loadAllCalendarColorRules();
  }

  /** A rule for the item's own kind goes before one for all kinds. */
  getRuleForEntry(item: CalendarItem): Colors | undefined {
    const vehicleId = item.getVehicleId?.() ?? 0;
    const status = item.getStatus();
    const isFor = (entryType: string) => (rule: CalendarColorRule) =>
      rule.vehicleId === vehicleId && rule.status === status && rule.entryType === entryType;
    return findColors(this.#rules.records, isFor(item.getEntryTypeForColorRule()), isFor(''));
  }
}

export const calendarColorRulesManager = new CalendarColorRulesManager();
