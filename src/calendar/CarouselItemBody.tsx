import { calendarEvents } from '../core/events/calendarEvents';
import { eventCentral } from '../core/events/EventCentral';
import type { EventClass } from '../core/events/event';
import { managerEvents } from '../core/events/managerEvents';
import { Entry } from '../model/Entry';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import { Component } from '../platform/ui/Component';
import { confirm } from '../platform/ui/messageBox';
import { run } from '../ui/run';
import type { CalendarState, CalendarView } from './CalendarState';
import { CarouselItemBodyRow } from './CarouselItemBodyRow';
import { chooseShortcut } from './chooseShortcut';
import { createCalendarEntry, getBookingTitle } from './entryCreation';
import { type EntryFilter, type EntryKind, type EntryKindName, entryKinds, kindOf } from './entryKinds';
import { maskWhenSlow } from './maskWhenSlow';
import { keepInSight } from './selection';
import { chooseStatus } from './statusMenu';

/** What a body shows: the kinds, the time, and of that what the filter leaves. */
export interface EntryLoadOptions extends EntryFilter {
  entryTypes: readonly EntryKindName[];
  start: Date;
  finish: Date;
}

/** How much of a row may be in sight without counting, in pixels. */
const SLIVER = 8;

const startOf = (item: CalendarItem) => item.getEntry().start;

/**
 * The base of the day's and the week's body. It loads the items of the period, keeps them true as services announce
 * changes, and starts new entries. A body says what it wants to see (`getLoadOptions`) and draws it (`showEntries`);
 * the hooks `onEntry…` may be extended.
 */
export abstract class CarouselItemBody extends Component {
  static override readonly tag: string = 'calendar-carouselitembody';

  calendar!: CalendarState;
  #entries: readonly CalendarItem[] = [];
  /** The start of the period whose entries are drawn; those of another one are out of sight until it is loaded. */
  #shownPeriod = 0;
  #refreshes = 0;
  /** Settles when everything announced so far is shown. */
  #upToDate: Promise<unknown> = Promise.resolve();

  /** A body is kept true while its view is the one to be seen; it is loaded anew when it comes back. */
  protected abstract readonly view: CalendarView;
  protected abstract getLoadOptions(): EntryLoadOptions;
  /** Draws the items, ascending by their start. `changed` is one whose values are others now. */
  protected abstract showEntries(entries: readonly CalendarItem[], changed?: CalendarItem): void;

  get entries(): readonly CalendarItem[] {
    return this.#entries;
  }

  #setEntries(entries: readonly CalendarItem[], changed?: CalendarItem): void {
    this.#entries = entries;
    this.showEntries(entries, changed);
  }

  /** Loads the period anew. Of several loads under way only the latest one is shown. */
  async refresh(): Promise<void> {
    const refresh = ++this.#refreshes;
    const isOvertaken = () => refresh !== this.#refreshes || this.isDestroyed;
    const options = this.getLoadOptions();
    const period = options.start.getTime();
    this.classList.toggle('stale', period !== this.#shownPeriod);
    const loading = run(
      async () => {
        const entries = await this.loadEntries(options).catch((error) => {
          if (!isOvertaken()) throw error;
        });
        if (!entries || isOvertaken()) return;
        this.onEntriesLoaded(entries);
        this.#shownPeriod = period;
        this.classList.remove('stale');
      },
      { mask: false },
    );
    this.#upToDate = Promise.all([this.#upToDate, loading]);
    maskWhenSlow(loading);
    await loading;
  }

  /** Settles when all that has been announced by now is shown. */
  async whenUpToDate(): Promise<void> {
    await this.#upToDate;
  }

  protected async loadEntries(options: EntryLoadOptions): Promise<CalendarItem[]> {
    const load = (kind: EntryKind) =>
      this.loadKind(kind, { ...options, hideCancelledEntries: this.hidesCancelled(kind) });
    const loaded = await Promise.all(options.entryTypes.map((name) => load(entryKinds[name])));
    return loaded.flatMap((items) => [...items]).sort((a, b) => startOf(a) - startOf(b));
  }

  /** Whether cancelled items of a kind stay out of sight. */
  protected hidesCancelled(_kind: EntryKind): boolean {
    return this.getLoadOptions().hideCancelledEntries === true;
  }

  protected loadKind(kind: EntryKind, filter: EntryFilter): Promise<Iterable<CalendarItem>> {
    return kind.load(filter);
  }

  protected onEntriesLoaded(entries: readonly CalendarItem[]): void {
    this.#setEntries(entries);
  }

  /** Shows a new item of the period, behind those that start at the same time. */
  protected onEntryCreated(item: CalendarItem): void {
    if (!this.#isInPeriod(item) || this.findEntry(item)) return;
    const later = this.#entries.findIndex((other) => startOf(other) > startOf(item));
    this.#setEntries(this.#entries.toSpliced(later < 0 ? this.#entries.length : later, 0, item));
  }

  /** Shows an item as it is now, wherever it stands by now. */
  protected onEntryChanged(item: CalendarItem): void {
    const shown = this.findEntry(item);
    if (item.getEntry().isCancelledOrCancelledCharged() && this.hidesCancelled(kindOf(item))) {
      this.onEntryCancelled(item);
    } else if (shown && startOf(shown) === startOf(item)) {
      this.#setEntries(this.#entries.with(this.#entries.indexOf(shown), item));
    } else {
      if (shown) this.onEntryDeleted(shown);
      this.onEntryCreated(item);
    }
  }

  protected onEntryCancelled(item: CalendarItem): void {
    this.onEntryDeleted(item);
  }

  protected onEntryDeleted(item: CalendarItem): void {
    const shown = this.findEntry(item);
    if (shown) this.#setEntries(this.#entries.filter((other) => other !== shown));
  }

  /** A reservation has completed itself. */
  protected onEntryAutoDone(item: CalendarItem): void {
    item.getEntry().learn({ status: Entry.STATUS_COMPLETE });
    this.#setEntries(this.#entries, item);
  }

  /** What is shown of the same entry. */
  protected findEntry(item: CalendarItem): CalendarItem | undefined {
    return this.#entries.find((other) => other.getEntry().id === item.getEntry().id);
  }

  #isInPeriod(item: CalendarItem): boolean {
    const { start, finish } = this.getLoadOptions();
    const date = item.getStartDate();
    return date >= start && date <= finish;
  }

  /** Changes are shown one after the other, and behind the load that is under way. */
  protected follow(change: () => unknown): void {
    if (this.calendar.values.currentView !== this.view) return;
    const before = this.#upToDate;
    this.#upToDate = run(
      async () => {
        await before;
        if (!this.isDestroyed) await change();
      },
      { mask: false },
    );
  }

  protected async onEntryCreatedById(kind: EntryKind, id: number): Promise<void> {
    const [item] = await kind.load({ id });
    if (!item) return;
    await keepInSight(this.calendar, item);
    this.onEntryCreated(item);
    await this.#reloadStudent(item.getStudentId?.(), item);
  }

  /** An item that comes into the period by its change has to pass the filter. */
  async #onEntryEditedById(kind: EntryKind, id: number): Promise<void> {
    const shown = this.#entries.find((item) => item.id === id && item instanceof kind.model);
    const options = this.getLoadOptions();
    const [item] = await kind.load(shown ? { id } : { ...options, id });
    // What is seen in spite of the filter is no reason to open it.
    const isFiltered = options.selectedTeacherIds || options.selectedVehicleIds;
    if (item && shown && isFiltered) await keepInSight(this.calendar, item);
    if (item) this.onEntryChanged(item);
    else if (shown) this.onEntryDeleted(shown);
    // A test can have gone from one student to another.
    const students = new Set([shown, item].map((one) => one?.getStudentId?.()));
    for (const studentId of students) await this.#reloadStudent(studentId, item ?? shown);
  }

  /** What the student owes has changed, and in a package also what the other entries cost. */
  async #reloadStudent(studentId: number | undefined, changed?: CalendarItem): Promise<void> {
    if (!studentId) return;
    for (const shown of this.#entries) {
      if (shown.getStudentId?.() !== studentId || shown.getEntry().id === changed?.getEntry().id) continue;
      const [item] = await kindOf(shown).load({ id: shown.id });
      if (item) this.onEntryChanged(item);
    }
  }

  protected override initialize(): void {
    const listen = <F extends object>(event: EventClass<F>, hear: (event: F) => void) =>
      this.whenDestroyed(eventCentral.listen(event, (_sender, fired) => hear(fired)));

    for (const [name, kind] of Object.entries(entryKinds) as [EntryKindName, EntryKind][]) {
      const isShown = () => this.getLoadOptions().entryTypes.includes(name);
      listen(kind.created, (event) => this.follow(() => isShown() && this.onEntryCreatedById(kind, kind.idOf(event))));
      listen(kind.edited, (event) => this.follow(() => isShown() && this.#onEntryEditedById(kind, kind.idOf(event))));
    }
    listen(managerEvents.EntryAutoDone, ({ model, id }) =>
      this.follow(() => {
        const item = this.#entries.find((shown) => shown.id === id && shown instanceof model);
        if (item) this.onEntryAutoDone(item);
      }),
    );
    listen(calendarEvents.EntriesRepriced, ({ studentId }) => this.follow(() => this.#reloadStudent(studentId)));
    listen(calendarEvents.EntryStored, ({ item }) => this.follow(() => this.onEntryCreatedById(kindOf(item), item.id)));
  }

  /** A tap on a tile, wherever it lands, offers all that can be done with its item. */
  protected async onEntryTapped(item: CalendarItem): Promise<void> {
    const act = async () => {
      if (await chooseShortcut(item)) this.#reloadEntry(item);
    };
    await run(act, { mask: false });
  }

  protected async onEntryActionTapped(item: CalendarItem): Promise<void> {
    await run(() => chooseStatus(item), { mask: false });
    this.#reloadEntry(item);
  }

  /** Not every change is announced. */
  #reloadEntry(item: CalendarItem): void {
    this.follow(() => this.#onEntryEditedById(kindOf(item), item.id));
  }

  get #shownRows(): CarouselItemBodyRow[] {
    return this.all(CarouselItemBodyRow).filter(({ hidden }) => !hidden);
  }

  /** The time of the row at the top, in minutes; nothing where the period is seen from its beginning. */
  get topTime(): number | undefined {
    if (!this.scrollTop) return undefined;
    const top = this.getBoundingClientRect().top + SLIVER;
    return this.#shownRows.find((row) => row.getBoundingClientRect().bottom > top)?.hour;
  }

  /** Puts the first row at or after a time at the top. */
  scrollToTime(minutes: number): void {
    const scroll = () => {
      // Another day may have taken over the rows by now.
      const row = this.#shownRows.find(({ hour }) => hour >= minutes);
      if (row) this.scrollTop += row.getBoundingClientRect().top - this.getBoundingClientRect().top;
      else this.scrollTop = this.scrollHeight;
    };
    scroll();
    // Rows are as high as they look only once they have been in sight.
    requestAnimationFrame(() => setTimeout(scroll));
  }

  /** The question before an entry is created at a tapped time. */
  protected abstract getConfirmScheduleMessage(dateTime: Date): string | Promise<string>;

  /** Starts an entry of the chosen type at a time; the user is asked first unless the time is confirmed. */
  async onSlotTapped(dateTime: Date, confirmed = false): Promise<void> {
    const create = async () => {
      const isSure =
        confirmed ||
        (await confirm(await getBookingTitle(this.calendar), await this.getConfirmScheduleMessage(dateTime)));
      if (isSure) await createCalendarEntry(this.calendar, dateTime);
    };
    await run(create, { mask: false });
  }
}
