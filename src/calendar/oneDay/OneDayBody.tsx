/*
 * Lays one day out by the clock and turns touches on it into events, bookings or a creation panel.
 * showEntries computes the shared #times, from which the rows, the tiles, the panel's position and
 * the scroll arithmetic derive, so it has to run before them. Touches on free time depend on the
 * calendar's schedulingParameters: while a student is being scheduled they book through
 * onSlotTapped, otherwise they ask for lesson times or open EntryCreationPanel. Touches on tiles
 * go to inherited handlers, to openDetail or into scheduling events, which OneDayCalendar listens
 * for.
 */
import { calendarEvents } from '../../core/events/calendarEvents';
import { componentEvents } from '../../core/events/componentEvents';
import { eventCentral } from '../../core/events/EventCentral';
import { studentsManager } from '../../managers/StudentsManager';
import type { CalendarItem, TapMember } from '../../model/kinds/CalendarItem';
import { StudentEntry } from '../../model/StudentEntry';
import { atMinutes, getTimeInMinutesSinceMidnight, isSameDay } from '../../platform/DateUtils';
import { create } from '../../platform/ui/Component';
import { confirm } from '../../platform/ui/messageBox';
import { run } from '../../ui/run';
import { DayBody, withoutInvoicesOfEntries } from '../daily/DayBody';
import { getGrid } from '../daily/dayRows';
import { createCalendarEntry } from '../entryCreation';
import { formatMinutes } from '../Hour';
import { placeEntries } from '../weekly/weekGrid';
import { getDayTimes, getDrawnSpan } from './dayTimes';
import { EntryCreationPanel } from './EntryCreationPanel';
import { OneDayEntry } from './OneDayEntry';
import { openDetail } from './openDetail';
import './OneDayBody.css';

const { FastLessonSchedulingRequested, LessonTimesCreationRequested, StopFastLessonScheduling } = calendarEvents;

/** One day by the clock: its times at the side, and a tile for each entry as long as it lasts. */
export class OneDayBody extends DayBody {
  static override readonly tag: string = 'calendar-oneday-body';

  /** When the rows begin, in minutes since midnight, and when the last one ends. */
  #times: readonly number[] = [0];
  /**
   * This and #tiles are made once and kept; showEntries only swaps what is in them.
   */
  readonly #rows = (<div />) as HTMLElement;
  readonly #tiles = (<div class="calendar-oneday-tiles" />) as HTMLElement;
  #isBooking = false;

  protected showEntries(entries: readonly CalendarItem[]): void {
    const items = withoutInvoicesOfEntries(entries);
    const spans = items.map(getDrawnSpan);
    // Set before the rows are made, as #makeRow reads the next time from it. The last time only
    // ends the final row and gets none of its own: 420, 460, 500 make two rows.
    this.#times = getDayTimes(getGrid(), spans);
    this.#rows.replaceChildren(...this.#times.slice(0, -1).map((time, row) => this.#makeRow(time, row)));
    for (const old of this.all(OneDayEntry)) old.destroy();
    this.#closeCreationPanel();
    // The loop relies on one place for each span, in the same order, since the index leads back to
    // the item.
    const places = placeEntries(spans, { start: this.#times[0]!, finish: this.#times.at(-1)! });
    for (const [index, { top, height, width, right, layer }] of places.entries()) {
      const tile = this.#makeTile(items[index]!);
      Object.assign(tile.style, {
        top: `${top}%`,
        height: `${height}%`,
        width: `${width}%`,
        right: `${right}%`,
        zIndex: layer,
      });
      this.#tiles.append(tile);
    }
  }

  #makeRow(time: number, row: number): Node {
    const text = formatMinutes(time);
    // With times 420 and 460 the row carries 40, its length in minutes.
    const style = `--minutes: ${this.#times[row + 1]! - time}`;
    return (
      <div class="calendar-oneday-row" style={style}>
        <button type="button" aria-label={`שיעור ב-${text}`} onclick={() => this.#tapTime(time)}>
          {text}
        </button>
        <button type="button" aria-label={`קביעת רשומה ב-${text}`} onclick={() => this.#tapRow(row)} />
      </div>
    );
  }

  #makeTile(entry: CalendarItem): OneDayEntry {
    return create(OneDayEntry, {
      entry,
      showEntryDetails: true,
      onEntryTapped: (item) => void this.onEntryTapped(item),
      onEntryHeld: (item) => void this.onEntryTapped(item),
      onEntryLinkTapped: (link, item) => void this.#follow(link, item),
      onEntryActionTapped: (item) => void this.onEntryActionTapped(item),
      onEntryActionHeld: (item) => this.#holdStatus(item),
    });
  }

  async #follow(link: TapMember, item: CalendarItem): Promise<void> {
    // An item may lack the member or get nothing from it; then the tap does nothing.
    const param = item[link]?.();
    if (!param) return;
    // OneDayCalendar hears this and ends any scheduling that is going on.
    eventCentral.fire(this, new componentEvents.IconDetailFieldTapped({ param }));
    await run(() => openDetail(item, param), { mask: false });
  }

  /** Schedules the entry's student, in its course while that is active. On what has no student it is a slow tap. */
  #holdStatus(item: CalendarItem): boolean {
    if (!StudentEntry.isStudentEntry(item)) {
      eventCentral.fire(this, new StopFastLessonScheduling());
      return false;
    }
    // The file's id goes along only while the file is active. Without a file the student id is 0
    // and no event is fired, yet the hold still returns true.
    const { studentId = 0, id, active } = item.getStudentFile() ?? {};
    const studentFileId = active ? id : undefined;
    if (studentId) eventCentral.fire(this, new FastLessonSchedulingRequested({ studentId, studentFileId }));
    return true;
  }

  #tapTime(minutes: number): void {
    const dateAndTime = atMinutes(this.item.date, minutes);
    if (this.calendar.values.schedulingParameters) void this.onSlotTapped(dateAndTime);
    else eventCentral.fire(this, new LessonTimesCreationRequested({ dateAndTime }));
  }

  #tapRow(row: number): void {
    const time = this.#times[row]!;
    const date = atMinutes(this.item.date, time);
    if (this.calendar.values.schedulingParameters) return void this.onSlotTapped(date);
    // Clears the panel of an earlier tap, so two never stand side by side.
    this.#closeCreationPanel();
    const panel = create(EntryCreationPanel, { date });
    // Both values are minutes, not pixels: with times starting at 420, a tap on the row from 480
    // to 520 sets 60 and 40.
    panel.style.setProperty('--from', String(time - this.#times[0]!));
    panel.style.setProperty('--minutes', String(this.#times[row + 1]! - time));
    this.#tiles.append(panel);
    panel.scrollIntoView({ block: 'nearest' });
  }

  #closeCreationPanel(): void {
    this.down(EntryCreationPanel)?.destroy();
  }

  /** Books for the student being scheduled, or lets go of the student. */
  override async onSlotTapped(dateTime: Date): Promise<void> {
    // A second tap is dropped while the question is open or the entry is being created; the flag
    // is lowered once run has finished.
    if (this.#isBooking) return;
    this.#isBooking = true;
    const book = async () => {
      if (await confirm('קביעת שיעור', await this.getConfirmScheduleMessage())) {
        await createCalendarEntry(this.calendar, dateTime);
      } else eventCentral.fire(this, new StopFastLessonScheduling());
    };
    await run(book, { mask: false });
    this.#isBooking = false;
  }

  protected async getConfirmScheduleMessage(): Promise<string> {
    // The taps above call onSlotTapped only with schedulingParameters set, which is why they are
    // read here without a check.
    const { studentId } = this.calendar.values.schedulingParameters!;
    const { firstName, lastName } = (await studentsManager.getStudentNameById(studentId!))!;
    return `האם לקבוע שיעור ל${firstName} ${lastName}?`;
  }

  get #pixelsPerMinute(): number {
    // Taken from the laid-out height, so it holds only after showEntries has filled the rows: 1560
    // pixels for 420 to 1200 give 2 a minute.
    return this.#rows.clientHeight / (this.#times.at(-1)! - this.#times[0]!);
  }

  override get topTime(): number | undefined {
    // Undefined while the body stands at its very top. At 2 pixels a minute from 420, a scrollTop
    // of 120 gives 480.
    return this.scrollTop ? this.#times[0]! + this.scrollTop / this.#pixelsPerMinute : undefined;
  }

  /** Today has the present hour in its middle, whatever another day was seen from. */
  override scrollToTime(minutes: number): void {
    const now = new Date();
    const isToday = isSameDay(this.item.date, now);
    const time = isToday ? getTimeInMinutesSinceMidnight(now) : minutes;
    // From 420 at 2 pixels a minute, 600 lies at 360. In a body 400 high, today scrolls to 160,
    // which centres it; another day scrolls to 360, with that time at the upper edge.
    const top = (time - this.#times[0]!) * this.#pixelsPerMinute;
    this.scrollTop = isToday ? top - this.clientHeight / 2 : top;
  }

  protected override build(): void {
    // So that the keyboard scrolls it.
    this.tabIndex = 0;
    this.append(
      <div class="calendar-oneday-grid">
        {this.#rows}
        {this.#tiles}
      </div>,
    );
  }

  protected override initialize(): void {
    super.initialize();
    // A panel opened without a student must not outlast a change of scheduling, since a tap on
    // free time then means something else.
    this.whenDestroyed(this.calendar.watch(['schedulingParameters'], () => this.#closeCreationPanel()));
  }
}
