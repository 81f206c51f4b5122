/*
 * Lists the entries left open up to the end of yesterday, with a count for each kind that occurs,
 * and lets a tap settle one. The rows are light; only the tapped one is loaded as a full item,
 * which the status menu works on. Afterwards the whole query is asked again, so that rows and
 * counts both come from a new answer. The sort bar gets no settings here, so its choice isn't
 * saved.
 */
import { chooseStatus } from '../../calendar/statusMenu';
import { controllerEvents } from '../../core/events/controllerEvents';
import type { ReservedEntry } from '../../database/calendar/reservedEntries';
import { lessonsManager } from '../../managers/LessonsManager';
import { meetingsManager } from '../../managers/MeetingsManager';
import { queriesManager } from '../../managers/QueriesManager';
import { testsManager } from '../../managers/TestsManager';
import { theorysManager } from '../../managers/TheorysManager';
import type { CalendarItem } from '../../model/kinds/CalendarItem';
import { addDays, endOfDay, fromSeconds } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import { create, DockedBar, RowList } from '../../platform/ui';
import { QueryScreen } from '../QueryScreen';
import { SortBar } from '../SortBar';
import './calendar.css';

/**
 * Shared by the kinds that reach their entry through `studentEntry`; a meeting has its `entry`
 * directly and is loaded without this.
 */
const WITH_STUDENT = {
  associations: {
    studentEntry: {
      associations: {
        entry: {},
        studentFile: {
          optional: true,
          associations: { student: { optional: true, associations: { person: {} } } },
        },
      },
    },
  },
};

/**
 * The keys must cover each entry type, or this doesn't compile. Their order is that of the
 * captions in the summary.
 */
const kinds: Readonly<Record<ReservedEntry['entryType'], string>> = {
  שיעור: 'שיעורים: ',
  טסט: 'טסטים: ',
  'מבחן פנימי': 'מבחנים פנימיים: ',
  תאוריה: 'תאוריות: ',
  פגישה: 'פגישות: ',
};

/**
 * The type has to pick the manager before `rowid` can be looked up. The last line serves two
 * types, tests and internal tests, which share one manager.
 */
async function loadItem({ entryType, rowid }: ReservedEntry): Promise<CalendarItem | undefined> {
  if (entryType === 'פגישה') return meetingsManager.loadEntryById(rowid, { associations: { entry: {} } });
  if (entryType === 'שיעור') return lessonsManager.loadEntryById(rowid, WITH_STUDENT);
  if (entryType === 'תאוריה') return theorysManager.loadEntryById(rowid, WITH_STUDENT);
  return testsManager.loadEntryById(rowid, WITH_STUDENT);
}

/** What was booked until yesterday and neither done nor cancelled since. A tap settles it. */
export class ReservationStatusEventsQuery extends QueryScreen<readonly ReservedEntry[]> {
  static override readonly tag: string = 'reservation-status-events-query';

  readonly #sorting = create(SortBar<ReservedEntry>, {
    keys: [
      { text: 'תאריך ושעה', of: ({ date }) => date },
      { text: 'סוג ארוע', of: ({ event }) => event },
    ],
    onChange: () => this.#sort(),
  });
  readonly #list: RowList<ReservedEntry> = create(RowList<ReservedEntry>, {
    emptyText: 'אין ארועים פתוחים',
    makeRow: () => (<div class="event-row" />) as HTMLElement,
    fillRow: (row: HTMLElement, { date, firstName, lastName, entryType }: ReservedEntry) => {
      const subject = entryType === 'פגישה' ? firstName : `${firstName} ${lastName}`;
      row.textContent = [formatDate(fromSeconds(date), 'd/m/Y H:i'), subject, entryType].join('\u00a0|\u00a0');
    },
    // Without a mask, since this run lasts as long as the menu waits for the user; the loading
    // inside `#settle` has a run of its own.
    onItemtap: (entry: ReservedEntry) => void this.run(() => this.#settle(entry), { mask: false }),
  });
  readonly #summary = create(DockedBar, { edge: 'bottom', class: 'event-summary' });

  /**
   * Worked out at each use, so a screen left open past midnight takes in one more day at its next
   * load. On 10 May it is the end of 9 May.
   */
  get #until(): Date {
    return endOfDay(addDays(new Date(), -1));
  }

  protected override get heading(): string {
    return `ארועים פתוחים עד ל${formatDate(this.#until, 'd/m/Y')}`;
  }

  protected override prepare(): void {
    this.append(this.#sorting, this.#list, this.#summary);
  }

  protected override load() {
    return queriesManager.loadEventsDataToDateReservationStatus(this.#until);
  }

  protected override present(entries: readonly ReservedEntry[]): void {
    this.#summary.replaceChildren(
      ...Object.entries(kinds).flatMap(([kind, caption]) => {
        // A kind without entries yields an empty array, which `flatMap` drops: two lessons and no
        // tests make a single caption.
        const count = entries.filter(({ entryType }) => entryType === kind).length;
        return count ? [<span>{`${caption}${count}`}</span>] : [];
      }),
    );
    // Must come before sorting, as `#sort` takes its rows from the list.
    this.#list.records = entries;
    this.#sort();
  }

  #sort(): void {
    this.#list.records = this.#list.items.toSorted(this.#sorting.compare);
  }

  /**
   * `item` stays undefined if loading fails or finds nothing; then no menu is shown, but the list
   * is still refreshed.
   */
  async #settle(entry: ReservedEntry): Promise<void> {
    let item: CalendarItem | undefined;
    await this.run(async () => {
      item = await loadItem(entry);
    });
    const show = async () => this.fire(new controllerEvents.DailyCalendarRequested({ dateAndTime: entry.date }));
    if (item) await chooseStatus(item, [{ text: 'מעבר ליומן', icon: 'calendar', value: show }]);
    // The screen may have been destroyed while the menu was open, and then there is nothing to
    // refresh.
    if (!this.isDestroyed) await this.refresh();
  }
}
