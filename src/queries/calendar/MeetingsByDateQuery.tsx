/*
 * Loads the meetings of the chosen period, then filters and orders them in memory. A new period
 * asks for a refresh, whereas a new direction or search text only works on what was loaded last.
 * The answer is kept in a field of its own, from which the visible list is derived each time.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { TimeSpan } from '../../core/TimeSpan';
import { meetingsManager } from '../../managers/MeetingsManager';
import type { Meeting } from '../../model/Meeting';
import { endOfDay, today } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import { create, RowList, SearchField, SegmentedButton } from '../../platform/ui';
import { PeriodBar } from '../PeriodBar';
import { QueryScreen } from '../QueryScreen';
import './calendar.css';

const startOf = (meeting: Meeting) => meeting.getEntry().start;

/** The meetings of a period. A tap leads to the day of one. */
export class MeetingsByDateQuery extends QueryScreen<readonly Meeting[]> {
  static override readonly tag: string = 'meetings-by-date-query';

  #meetings: readonly Meeting[] = [];
  /**
   * Starts with the span from today to the end of this year; months count from 0, so 11 is
   * December.
   */
  readonly #period: PeriodBar = create(PeriodBar, {
    subject: 'פגישות',
    initial: 'other',
    other: new TimeSpan(today(), endOfDay(new Date(today().getFullYear(), 11, 31))),
    onChange: () => void this.refresh(),
  });
  readonly #direction = create(SegmentedButton, {
    options: [
      { name: 'ascending', text: 'סדר עולה' },
      { name: 'descending', text: 'סדר יורד' },
    ],
    pressed: 'ascending',
    onToggle: (_group, _button, pressed) => pressed && this.#show(),
  });
  readonly #subject = create(SearchField, { placeholder: 'נושא', onChange: () => this.#show() });
  readonly #list = create(RowList<Meeting>, {
    emptyText: 'לא נמצאו פגישות',
    makeRow: () => (<div class="event-row" />) as HTMLElement,
    fillRow: (row: HTMLElement, meeting: Meeting) => {
      // The second argument adds or removes the class, so a row filled again with another meeting
      // doesn't keep a wrong one.
      row.classList.toggle('cancelled', meeting.getEntry().isCancelled());
      row.textContent = `${formatDate(meeting.getStartDate(), 'd/m/Y H:i')} ${meeting.getEntry().comment}`;
    },
    onItemtap: (meeting: Meeting) =>
      this.fire(new controllerEvents.DailyCalendarRequested({ dateAndTime: startOf(meeting) })),
  });

  protected override get heading(): string {
    return this.#period.heading;
  }

  protected override prepare(): void {
    this.append(
      this.#period,
      <div class="query-bar">
        {this.#direction}
        {this.#subject}
      </div>,
      this.#list,
    );
  }

  /**
   * Only the start is compared with the period; a meeting that begins within it is listed even if
   * it ends later.
   */
  protected override async load() {
    const { start, finish } = this.#period.span;
    const meetings = await meetingsManager.loadEntries({
      associations: { entry: { fields: { conditions: { start: { between: [start, finish] } } } } },
    });
    return meetings.records;
  }

  protected override present(meetings: readonly Meeting[]): void {
    this.#meetings = meetings;
    this.#show();
  }

  /**
   * Filters the loaded meetings and not the list's own records, so that a shorter search text
   * brings back what a longer one hid. For starts of 100 and 200 the difference is -100, which
   * puts the earlier first; times -1 it is 100, which puts the later first.
   */
  #show(): void {
    const sign = this.#direction.pressed === 'descending' ? -1 : 1;
    this.#list.records = this.#meetings
      .filter((meeting) => meeting.getEntry().comment.includes(this.#subject.value))
      .toSorted((a, b) => sign * (startOf(a) - startOf(b)));
  }
}
