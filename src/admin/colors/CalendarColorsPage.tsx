import type { Database } from '../../database/Database';
import { calendarColorRulesManager } from '../../managers/CalendarColorRulesManager';
import { findCalendarColors } from '../../managers/colors';
import { vehiclesManager } from '../../managers/VehiclesManager';
import { CalendarColorRule } from '../../model/CalendarColorRule';
import { Entry } from '../../model/Entry';
import { create } from '../../platform/ui';
import { SettingsPage } from '../settings/SettingsPage';
import { ColorRules } from './ColorRules';
import { vehicleOptions } from './vehicleOptions';

/** How the calendar colours its items. */
export class CalendarColorsPage extends SettingsPage {
  static override readonly tag: string = 'calendar-colors-page';

  protected override async makeFields() {
    // As they are stored: what the calendar uses now must not change before the settings are confirmed.
    const rules = await calendarColorRulesManager.loadAllCalendarColorRules();
    const vehicles = await vehiclesManager.loadVehiclesByConfig();
    return create(ColorRules<CalendarColorRule>, {
      heading: 'כל הרכבים, כל האירועים, כל הסטטוסים',
      choices: [
        { name: 'vehicleId', label: 'רכב', options: [{ text: 'ללא', value: 0 }, ...vehicleOptions(vehicles)] },
        { name: 'entryType', label: 'אירוע', options: Entry.ENTRY_TYPES },
        { name: 'status', label: 'סטטוס', options: Entry.ENTRY_STATUSES },
      ],
      rules: [...rules],
      ruleClass: CalendarColorRule,
      findColors: findCalendarColors,
    });
  }

  /**
   * Black on white for everything else comes only with another rule, and goes with the last one: it would take away the
   * colours that the calendar has of its own.
   */
  override save(db: Database): Promise<void> {
    const { rules } = this.get(ColorRules<CalendarColorRule>);
    const [general, ...others] = rules.filter(({ isDeleted }) => !isDeleted);
    const isPlain = general?.background === 'FFFFFF' && general.font === '000000';
    if (general && isPlain && !others.length && (general.phantom || rules.length > 1)) {
      general.isDeleted = 1;
      db.onUndo(() => {
        general.isDeleted = 0;
      });
    }
    const known = rules.filter(({ phantom, isDeleted }) => !(phantom && isDeleted));
    return calendarColorRulesManager.saveCalendarColorRules(known, { db });
  }
}
