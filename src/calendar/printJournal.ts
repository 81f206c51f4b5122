import { serviceIfAny } from '../core/services';
import { settingsManager } from '../managers/SettingsManager';
import type { CalendarItem } from '../model/CalendarItem';
import { addDays, endOfDay } from '../platform/DateUtils';
import { tellNoPrinter } from '../ui/printOrMail';
import type { CalendarState } from './CalendarState';
import { entryKinds } from './entryKinds';

declare module '../core/services' {
  interface Services {
    /** Prints on the receipt printer, after the user has confirmed. */
    DailyJournal: { handlePrintingDailyJournal(entries: readonly CalendarItem[]): Promise<void> };
  }
}

/** Prints the bookings of the day that is seen, as they are stored now. */
export async function printJournal({ values: { day }, teacherFilter, vehicleFilter }: CalendarState): Promise<void> {
  const journal = serviceIfAny('DailyJournal');
  if (!journal) return tellNoPrinter();
  const { lessons, tests, meetings, lectures, testsOtherStudents } = entryKinds;
  const filter = {
    start: addDays(day, 0),
    finish: endOfDay(day),
    hideCancelledEntries: settingsManager.getUserSetting('hideCancelledEntries') === 1,
    selectedTeacherIds: teacherFilter,
    selectedVehicleIds: vehicleFilter,
  };
  const kinds = [lessons, tests, meetings, lectures, testsOtherStudents];
  const loaded = await Promise.all(kinds.map((kind) => kind.load(filter)));
  const entries = loaded.flatMap((items) => [...items]);
  await journal.handlePrintingDailyJournal(entries);
}
