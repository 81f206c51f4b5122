import type { UserSettingKey } from '../../core/userSettings';
import { settingsManager } from '../../managers/SettingsManager';
import type { CalendarItem } from '../../model/kinds/CalendarItem';
import { StudentEntry } from '../../model/StudentEntry';
import { endOfDay } from '../../platform/DateUtils';
import { CarouselItemBody, type EntryLoadOptions } from '../CarouselItemBody';
import { type EntryKind, type EntryKindName, entryKinds, LASTING } from '../entryKinds';
import type { DailyItem } from './DailyItem';

/** What the user can hide, by the setting that does. */
const HIDEABLE: readonly [UserSettingKey, ...EntryKindName[]][] = [
  ['dailyHideReceiptsInvoices', 'studentInvoices', 'studentReceipts'],
  ['dailyHideDiscountsDebits', 'charges'],
  ['dailyHideExpenses', 'expenses'],
  ['dailyHideIncomes', 'incomes'],
];

/** Whether a day hides what was cancelled of a kind. Tests have a setting of their own besides the one for all. */
export const hidesCancelled = (kind: EntryKind): boolean =>
  settingsManager.getUserSetting('hideCancelledEntries') === 1 ||
  (kind === entryKinds.tests && settingsManager.getUserSetting('hideCancelledTests') === 1);

/** An invoice-receipt that an entry was paid with shows on that entry. */
export function withoutInvoicesOfEntries(items: readonly CalendarItem[]): CalendarItem[] {
  const ids = new Set(items.map((item) => item.getStudentEntry?.().studentInvoiceId));
  return items.filter((item) => item.getModelName() !== 'StudentInvoice' || !ids.has(item.id));
}

/** The base of whatever shows one day: it says which of its items are seen. */
export abstract class DayBody extends CarouselItemBody {
  static override readonly tag: string = 'calendar-daily-daybody';

  protected readonly view = 'daily';
  item!: DailyItem;

  protected getLoadOptions(): EntryLoadOptions {
    const shown = HIDEABLE.filter(([setting]) => settingsManager.getUserSetting(setting) !== 1);
    return {
      entryTypes: [...LASTING, ...shown.flatMap(([, ...kinds]) => kinds)],
      hideCancelledEntries: settingsManager.getUserSetting('hideCancelledEntries') === 1,
      start: this.item.date,
      finish: endOfDay(this.item.date),
      selectedTeacherIds: this.calendar.teacherFilter,
      selectedVehicleIds: this.calendar.vehicleFilter,
    };
  }

  protected override hidesCancelled(kind: EntryKind): boolean {
    return hidesCancelled(kind);
  }

  /** The invoice of an entry that is shown no more gets a row of its own. */
  protected override onEntryCancelled(item: CalendarItem): void {
    super.onEntryCancelled(item);
    const invoiceId = StudentEntry.isStudentEntry(item) ? item.getStudentEntry().studentInvoiceId : 0;
    if (invoiceId) this.follow(() => this.onEntryCreatedById(entryKinds.studentInvoices, invoiceId));
  }
}
