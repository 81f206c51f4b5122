/*
 * Loads the entries of one week and lays them out in day columns over rows of equal length. Loaded
 * items arrive in showEntries, which sorts them into days, decides which rows are visible and
 * hands the same span of time to each column. A tap on a column opens a panel about that slot,
 * while a tap on a row counts for the day selected in the header. While scheduling parameters are
 * set, the calendar's filters give way to the student, teacher and vehicle concerned.
 */
import { settingsManager } from '../../managers/SettingsManager';
import type { CalendarItem } from '../../model/kinds/CalendarItem';
import { addDays, atMinutes, isSameDay } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import { create } from '../../platform/ui/Component';
import { run } from '../../ui/run';
import { CarouselItemBody, type EntryLoadOptions } from '../CarouselItemBody';
import { CarouselItemBodyRow } from '../CarouselItemBodyRow';
import { getBookingTitle } from '../entryCreation';
import type { EntryFilter, EntryKind } from '../entryKinds';
import { needsStudent } from '../newEntryTypes';
import type { SchedulingParameters } from '../SchedulingParameters';
import { askAboutSlot } from './askAboutSlot';
import type { WeeklyItem } from './WeeklyItem';
import { WeeklyItemBodyDay } from './WeeklyItemBodyDay';
import { getGridHours, getNeighbours, getShownHours, type Span, spanOf } from './weekGrid';
import './WeeklyItemBody.css';

/** Whether an item takes the student, the teacher or the vehicle that is being scheduled. */
const concerns = (item: CalendarItem, { studentId, teacherId, vehicleId }: SchedulingParameters): boolean =>
  (!!studentId && item.getStudentId?.() === studentId) ||
  (!!teacherId && item.getTeacherId?.() === teacherId) ||
  (!!vehicleId && item.getVehicleId?.() === vehicleId);

/** The grid of one week: a column for each day over a row for each time. */
export class WeeklyItemBody extends CarouselItemBody {
  static override readonly tag: string = 'calendar-weekly-weeklyitembody';

  protected readonly view = 'weekly';
  item!: WeeklyItem;

  /**
   * Read once, when the body is created. The rows below are built from this and from the working
   * hours, so both fields have to stand before them.
   */
  readonly #interval = settingsManager.getUserSetting('calendarDefaultRowInterval');
  readonly #work: Span = {
    start: settingsManager.getUserSetting('startHour'),
    finish: settingsManager.getUserSetting('finishHour'),
  };
  /**
   * The grid is aligned to the start of work, not to midnight: with 45 minutes and work from 8:00
   * the first row is at 0:30.
   */
  readonly #rows = getGridHours(this.#interval, this.#work.start).map((hour) =>
    create(CarouselItemBodyRow, { hour, onTap: (minutes) => this.#tapHour(minutes) }),
  );
  readonly #days = Array.from({ length: settingsManager.getUserSetting('weeklyNumberOfDaysToShow') }, (_, index) =>
    create(WeeklyItemBodyDay, { onTap: (minutes) => void run(() => this.#tapDay(index, minutes), { mask: false }) }),
  );

  /**
   * True from a tap on a day until its panel is answered, so that a second tap cannot open another
   * panel.
   */
  #isAsking = false;

  protected getLoadOptions(): EntryLoadOptions {
    // Parameters that are set, even without ids, switch the teacher and vehicle filters off.
    const isScheduling = this.calendar.values.schedulingParameters !== null;
    return {
      entryTypes: ['lessons', 'tests', 'meetings', 'lectures', 'theories'],
      hideCancelledEntries: true,
      start: this.item.date,
      finish: this.item.lastDate,
      selectedTeacherIds: isScheduling ? undefined : this.calendar.teacherFilter,
      selectedVehicleIds: isScheduling ? undefined : this.calendar.vehicleFilter,
    };
  }

  /** While a student is being scheduled the week shows what stands in the way, whatever the filter says. */
  protected override loadKind(kind: EntryKind, filter: EntryFilter): Promise<Iterable<CalendarItem>> {
    const { schedulingParameters: parameters } = this.calendar.values;
    if (!parameters) return super.loadKind(kind, filter);
    const { studentId, teacherId, vehicleId } = parameters;
    // A missing id is passed as 0, the value that the check for newly created items also treats as
    // nobody.
    return kind.loadForScheduling(
      {
        studentId: studentId ?? 0,
        teacherId: teacherId ?? 0,
        vehicleId: vehicleId ?? 0,
        start: this.item.date,
        finish: this.item.lastDate,
      },
      { hideCancelledEntries: true },
    );
  }

  protected override onEntryCreated(item: CalendarItem): void {
    const { schedulingParameters: parameters } = this.calendar.values;
    // Without this condition a new entry that has nothing to do with the scheduling would appear
    // in a week that was loaded without such entries.
    if (!parameters || concerns(item, parameters)) super.onEntryCreated(item);
  }

  #dateOf(day: number): Date {
    return addDays(this.item.date, day);
  }

  protected showEntries(entries: readonly CalendarItem[], changed?: CalendarItem): void {
    // An item belongs to the day on which it starts, even if it ends after midnight. Filtering
    // keeps the order of the entries within each day.
    const days = this.#days.map((_, day) =>
      entries.filter((item) => isSameDay(item.getStartDate(), this.#dateOf(day))),
    );
    // The working hours are among the spans, so an empty week still shows the working day; entries
    // outside them only add rows.
    const hours = getShownHours(
      this.#rows.map(({ hour }) => hour),
      this.#interval,
      [this.#work, ...days.flat().map(spanOf)],
    );
    // Rows are hidden and not removed, so they can come back when the entries change.
    for (const row of this.#rows) row.hidden = !hours.includes(row.hour);
    // The span ends where the last visible row does: a last row at 21:20 with 40 minutes gives
    // 22:00. Columns and rows must agree on it, or the tiles would not line up with the hours.
    const shown = { start: hours[0] ?? 0, finish: (hours.at(-1) ?? 0) + this.#interval };
    for (const [day, column] of this.#days.entries()) column.showEntries(days[day]!, shown, changed);
  }

  async #tapDay(day: number, minutes: number): Promise<void> {
    if (this.#isAsking) return;
    this.#isAsking = true;
    const { entryTypeForNewEntries, schedulingParameters } = this.calendar.values;
    const [first = 0] = this.#rows.map(({ hour }) => hour);
    // Rounds the tap down to the start of its row. With a first row at 40 and an interval of 40, a
    // tap at minute 500 gives 40 + 11 * 40 = 480, which is 8:00.
    const start = first + Math.floor((minutes - first) / this.#interval) * this.#interval;
    const slot = { start, finish: start + this.#interval };
    const dateTime = atMinutes(this.#dateOf(day), start);
    // Being async, it turns an error in gathering the slot's data into a rejection too, so the
    // flag is cleared in that case as well.
    const ask = async () =>
      askAboutSlot({
        ...getNeighbours(this.#days[day]!.entries, (item) => spanOf(item).start, slot),
        start: dateTime,
        finish: atMinutes(dateTime, slot.finish),
        title: await getBookingTitle(this.calendar),
        canCreate: schedulingParameters !== null || !needsStudent(entryTypeForNewEntries),
      });
    const answer = await ask().finally(() => {
      this.#isAsking = false;
    });
    // An undefined answer matches neither line and leaves the calendar as it was.
    if (answer === 'create') await this.onSlotTapped(dateTime, true);
    if (answer === 'daily') this.calendar.set({ currentView: 'daily', day: dateTime });
  }

  /** The hours are for the day whose header is selected. */
  #tapHour(minutes: number): void {
    // Without a selected day an hour has no date, and the tap does nothing.
    const { selectedDate } = this.item.header;
    if (selectedDate) void this.onSlotTapped(atMinutes(selectedDate, minutes));
  }

  #offerHours(): void {
    // Inert rows take neither taps nor focus. This must follow the header's selection, hence the
    // calls on each refresh and on both header events.
    for (const row of this.#rows) row.inert = !this.item.header.selectedDate;
  }

  override refresh(): Promise<void> {
    this.#offerHours();
    return super.refresh();
  }

  protected getConfirmScheduleMessage(dateTime: Date): string {
    return `האם לקבוע רשומה חדשה ב-${formatDate(dateTime, 'j/m H:i')}?`;
  }

  protected override build(): void {
    // So that the keyboard scrolls it.
    this.tabIndex = 0;
    this.append(
      <div class="calendar-weekly-weeklyitembodygrid">
        {this.#rows}
        <div class="calendar-weekly-weeklyitembodydayscontainer">{this.#days}</div>
      </div>,
    );
  }

  protected override initialize(): void {
    super.initialize();
    const { header } = this.item;
    header.on('dayHeaderSelected', () => this.#offerHours());
    header.on('dayHeaderDeselected', () => this.#offerHours());
  }
}
