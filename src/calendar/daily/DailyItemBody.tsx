import type { UserSettingKey } from '../../core/userSettings';
import { professionalManager } from '../../managers/ProfessionalManager';
import { settingsManager } from '../../managers/SettingsManager';
import type { CalendarItem } from '../../model/CalendarItem';
import { StudentEntry } from '../../model/StudentEntry';
import { endOfDay, getTimeInMinutesSinceMidnight, isSameDay } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import { create } from '../../platform/ui/Component';
import { alert, confirm } from '../../platform/ui/messageBox';
import { CarouselItemBody, type EntryLoadOptions } from '../CarouselItemBody';
import { CarouselItemBodyRow } from '../CarouselItemBodyRow';
import { type EntryKind, type EntryKindName, entryKinds } from '../entryKinds';
import { needsStudent } from '../newEntryTypes';
import { isDateInWorkWeek } from '../week';
import type { DailyItem } from './DailyItem';
import { type DayGrid, getDayRows } from './dayRows';

const ALWAYS_SHOWN: readonly EntryKindName[] = [
  'lessons',
  'tests',
  'testsOtherStudents',
  'meetings',
  'lectures',
  'theories',
];

/** What the user can hide, by the setting that does. */
const HIDEABLE: readonly [UserSettingKey, ...EntryKindName[]][] = [
  ['dailyHideReceiptsInvoices', 'studentInvoices', 'studentReceipts'],
  ['dailyHideDiscountsDebits', 'charges'],
  ['dailyHideExpenses', 'expenses'],
  ['dailyHideIncomes', 'incomes'],
];

function getGrid(): DayGrid {
  return {
    interval: settingsManager.getUserSetting('calendarDefaultRowInterval'),
    start: settingsManager.getUserSetting('startHour'),
    finish: settingsManager.getUserSetting('finishHour'),
    shortestSlot: settingsManager.getUserSetting('dailyHideSlotsShorterThan'),
    pause: settingsManager.getUserSetting('calendarMinutesIntervalAfterEntry'),
  };
}

/** An invoice-receipt that an entry was paid with shows on that entry. */
function withoutInvoicesOfEntries(items: readonly CalendarItem[]): CalendarItem[] {
  const ids = new Set(items.map((item) => item.getStudentEntry?.().studentInvoiceId));
  return items.filter((item) => item.getModelName() !== 'StudentInvoice' || !ids.has(item.id));
}

/** The scrolling list of one day: a row for each entry, and free rows between them. */
export class DailyItemBody extends CarouselItemBody {
  static override readonly tag: string = 'calendar-daily-dailyitembody';

  protected readonly view = 'daily';
  item!: DailyItem;
  /** Rows are kept and used again; those behind the day's last one are hidden. */
  readonly #rows: CarouselItemBodyRow[] = [];

  protected getLoadOptions(): EntryLoadOptions {
    const shown = HIDEABLE.filter(([setting]) => settingsManager.getUserSetting(setting) !== 1);
    return {
      entryTypes: [...ALWAYS_SHOWN, ...shown.flatMap(([, ...kinds]) => kinds)],
      hideCancelledEntries: settingsManager.getUserSetting('hideCancelledEntries') === 1,
      start: this.item.date,
      finish: endOfDay(this.item.date),
      selectedTeacherIds: this.calendar.teacherFilter,
      selectedVehicleIds: this.calendar.vehicleFilter,
    };
  }

  /** Tests have a setting of their own besides the one for all. */
  protected override hidesCancelled(kind: EntryKind): boolean {
    const hidesTests = settingsManager.getUserSetting('hideCancelledTests') === 1;
    return super.hidesCancelled(kind) || (hidesTests && kind === entryKinds.tests);
  }

  protected showEntries(entries: readonly CalendarItem[], changed?: CalendarItem): void {
    const rows = getDayRows(withoutInvoicesOfEntries(entries), getGrid());
    while (this.#rows.length < rows.length) this.#addRow();
    for (const [index, row] of this.#rows.entries()) {
      const shown = rows[index];
      row.hidden = !shown;
      if (!shown) {
        row.entry = null;
        continue;
      }
      row.hour = shown.minutes;
      row.entry = shown.item ?? null;
      if (changed && changed === shown.item) row.entryContainer.refresh();
      row.classList.toggle('noroom', shown.noRoom === true);
      row.classList.toggle('conflicted', shown.conflicted === true);
    }
    this.#markPreselected();
  }

  #addRow(): void {
    const row = create(CarouselItemBodyRow, { daily: true, onTap: (minutes) => void this.onRowTapped(minutes) });
    row.entryContainer.on('entryTapped', (item) => void this.onEntryTapped(item));
    row.entryContainer.on('entryActionTapped', (item) => void this.onEntryActionTapped(item));
    row.entryContainer.on('entryFieldTapped', (_field, item) => void this.onEntryTapped(item));
    this.#rows.push(row);
    this.append(row);
  }

  /** The invoice of an entry that is shown no more gets a row of its own. */
  protected override onEntryCancelled(item: CalendarItem): void {
    super.onEntryCancelled(item);
    const invoiceId = StudentEntry.isStudentEntry(item) ? item.getStudentEntry().studentInvoiceId : 0;
    if (invoiceId) this.follow(() => this.onEntryCreatedById(entryKinds.studentInvoices, invoiceId));
  }

  async onRowTapped(minutes: number): Promise<void> {
    const { entryTypeForNewEntries: type, schedulingParameters, preselectedDateTime } = this.calendar.values;
    const dateTime = new Date(this.item.date);
    dateTime.setHours(0, minutes);
    if (type === 'testOtherStudents' && !professionalManager.getNumberOfTeachersOtherStudent()) {
      await alert('יש להקים מורים לתלמידים לא שלי');
    } else if (schedulingParameters || !needsStudent(type)) {
      await this.onSlotTapped(dateTime);
    } else if (preselectedDateTime?.getTime() === dateTime.getTime()) {
      this.calendar.set({ preselectedDateTime: null });
    } else if (await confirm('', `${this.getConfirmScheduleMessage(dateTime)} תידרש לבחור כעת תלמיד לרשומה החדשה`)) {
      this.calendar.set({ preselectedDateTime: dateTime });
    }
  }

  protected getConfirmScheduleMessage(dateTime: Date): string {
    const warning = isDateInWorkWeek(dateTime) ? '' : ' שים לב! זהו אינו יום עבודה!';
    return `האם לקבוע רשומה חדשה ב-${formatDate(dateTime, 'H:i')}?${warning}`;
  }

  #markPreselected(): void {
    const { preselectedDateTime: time } = this.calendar.values;
    const isHere = time && isSameDay(time, this.item.date);
    const row =
      isHere && this.#rows.find(({ hidden, hour }) => !hidden && hour === getTimeInMinutesSinceMidnight(time));
    for (const other of this.#rows) other.classList.toggle('preselected', other === row);
  }

  protected override initialize(): void {
    super.initialize();
    this.whenDestroyed(this.calendar.watch(['preselectedDateTime'], () => this.#markPreselected()));
  }
}
