/*
 * Sends the daily journal for chosen teachers, vehicles, days and kinds of record. Unlike a screen
 * that only passes its choices on, it first loads the records itself with `loadJournalRecords` and
 * then hands them to the manager. The switches are read from a user setting when the screen is
 * made and written back through `remembered` before sending.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import type { JournalChoice } from '../../managers/reports/diaryReports';
import { settingsManager } from '../../managers/SettingsManager';
import { create } from '../../platform/ui/Component';
import { DateRangeFieldSet } from '../../ui/DateRangeFieldSet';
import { pickTeachers, pickVehicles } from '../choices/pickers';
import { TogglesFieldSet } from '../choices/TogglesFieldSet';
import { ReportScreen } from '../ReportScreen';
import { loadJournalRecords } from './journalRecords';

/**
 * The switches stand in the order of these keys. The type demands a text for every key of
 * `JournalChoice`, so a new one can't be forgotten.
 */
const labels: Record<keyof JournalChoice, string> = {
  includeEmptyLines: 'הצג שורות ריקות',
  includeAddress: 'הצג כתובת',
  includePhoneNumber: 'הצג מספר טלפון',
  includeMileageEntries: 'הצג רשומות מד אוץ',
  includeCancelledEntries: 'הצג רשומות מבוטלות',
  includeIncomes: 'הצג הכנסות',
  includeExpenses: 'הצג הוצאות',
  includeFinancicalDocument: 'הצג מסמכים כספיים',
  includeMeetings: 'הצג פגישות',
  includeLectures: 'הצג הרצאות',
  includeTheories: 'הצג תאוריות',
  includeEmptyTests: 'הצג טסטים ללא תלמיד',
  includeLessons: 'הצג מספר שיעורים',
  includeTests: 'הצג מספר טסטים',
  includeInternalTests: 'הצג מספר מ.פ',
};

export class DailyJournalReport extends ReportScreen {
  static override readonly tag: string = 'daily-journal-report';
  protected override readonly heading = 'דו"ח יומן יומי';
  protected override readonly sent = controllerEvents.DailyJournalReportSent;
  /**
   * With this text the base class shows a message to confirm instead of a passing toast.
   */
  protected override readonly confirmation = 'דו"ח נשלח';

  protected override readonly choices = {
    teachers: pickTeachers({ setting: 'dailyJournalTeachersFilter' }),
    dates: create(DateRangeFieldSet, { title: 'תאריכים', from: new Date(), keepsOrder: true }),
    vehicles: pickVehicles({ setting: 'dailyJournalVehiclesFilter', showsSingle: true }),
    include: create(TogglesFieldSet<keyof JournalChoice>, {
      title: 'רשומות',
      labels,
      value: JSON.parse(settingsManager.getUserSetting('dailyJournalIncludeEntriesFilter')),
    }),
  };

  /**
   * The pickers with a `setting` are stored by the base class; the switches have none and are
   * added here, as the JSON that `choices` parses.
   */
  protected override remembered() {
    return { dailyJournalIncludeEntriesFilter: JSON.stringify(this.choices.include.value) };
  }

  protected override async send() {
    const { teachers, dates, vehicles, include } = this.choices;
    // The same ids limit the loading and go along with the request, so the report and its records
    // rest on one choice.
    const chosen = { teacherIds: teachers.ids, vehicleIds: vehicles.ids };
    const stores = await loadJournalRecords(dates.span, include.value, chosen);
    return reportsManager.sendDailyJournalReport({ period: dates.span, stores, include: include.value, ...chosen });
  }
}
