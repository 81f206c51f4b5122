/*
 * Turns the entries of one day into rows, and taps on them into bookings. `showEntries` gets the
 * layout from `getDayRows` and fits it onto a pool of row elements that grows but never shrinks. A
 * tap on a row books at once or, while a student is still needed, stores the time as preselected
 * in the calendar's shared state. The mark on the preselected row is set again after each layout
 * and each change of that time.
 */
import { professionalManager } from '../../managers/ProfessionalManager';
import type { CalendarItem } from '../../model/kinds/CalendarItem';
import { getTimeInMinutesSinceMidnight, isSameDay } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import { create } from '../../platform/ui/Component';
import { alert, confirm } from '../../platform/ui/messageBox';
import { CarouselItemBodyRow } from '../CarouselItemBodyRow';
import { needsStudent } from '../newEntryTypes';
import { isDateInWorkWeek } from '../week';
import { DayBody, withoutInvoicesOfEntries } from './DayBody';
import { getDayRows, getGrid } from './dayRows';

/** The scrolling list of one day: a row for each entry, and free rows between them. */
export class DailyItemBody extends DayBody {
  static override readonly tag: string = 'calendar-daily-dailyitembody';

  /** Rows are kept and used again; those behind the day's last one are hidden. */
  readonly #rows: CarouselItemBodyRow[] = [];

  protected showEntries(entries: readonly CalendarItem[], changed?: CalendarItem): void {
    const rows = getDayRows(withoutInvoicesOfEntries(entries), getGrid());
    while (this.#rows.length < rows.length) this.#addRow();
    // Runs over the pool, not the layout: when a day of 21 rows gives way to one of 15, the last 6
    // elements are emptied and hidden.
    for (const [index, row] of this.#rows.entries()) {
      const shown = rows[index];
      row.hidden = !shown;
      if (!shown) {
        row.entry = null;
        continue;
      }
      row.hour = shown.minutes;
      row.entry = shown.item ?? null;
      // Identity is compared, so only the row with the very object that changed is refreshed.
      if (changed && changed === shown.item) row.entryContainer.refresh();
      // Compared with `true` because `toggle` would flip the class if its second argument were
      // undefined.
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

  async onRowTapped(minutes: number): Promise<void> {
    const { entryTypeForNewEntries: type, schedulingParameters, preselectedDateTime } = this.calendar.values;
    const dateTime = new Date(this.item.date);
    // Minutes above 59 carry over into hours: 620 gives 10:20.
    dateTime.setHours(0, minutes);
    // Comes ahead of the other branches, so neither a booking nor a preselection starts for this
    // type while there are no such teachers.
    if (type === 'testOtherStudents' && !professionalManager.getNumberOfTeachersOtherStudent()) {
      await alert('יש להקים מורים לתלמידים לא שלי');
    } else if (schedulingParameters || !needsStudent(type)) {
      await this.onSlotTapped(dateTime);
    } else if (preselectedDateTime?.getTime() === dateTime.getTime()) {
      // A second tap on the marked time takes the mark off. The times are compared as numbers,
      // since two `Date` objects are never identical.
      this.calendar.set({ preselectedDateTime: null });
    } else if (await confirm('', `${this.getConfirmScheduleMessage(dateTime)} תידרש לבחור כעת תלמיד לרשומה החדשה`)) {
      // Nothing is booked yet. The carousel does that once `schedulingParameters` are set, and
      // then clears this time.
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
    // Without a preselected time on this day, or a visible row at its minute, `row` equals no
    // element and every mark goes.
    for (const other of this.#rows) other.classList.toggle('preselected', other === row);
  }

  protected override initialize(): void {
    super.initialize();
    this.whenDestroyed(this.calendar.watch(['preselectedDateTime'], () => this.#markPreselected()));
  }
}
