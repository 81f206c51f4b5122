import { settingsManager } from '../../managers/SettingsManager';
import type { CalendarItem } from '../../model/kinds/CalendarItem';
import { toSeconds } from '../../platform/DateUtils';
import { Component, type ComponentEvents, create } from '../../platform/ui/Component';
import type { CalendarData } from './CalendarData';
import { Slot } from './Slot';
import type { DetailLevel } from './SlotEntryDetails';

const minutesOf = (entry: CalendarItem) => entry.getEntry().getStartInMinutesSinceMidnight();

/** One day as a column of slots, one for each start time that the days of its layout share. */
export class Day extends Component {
  static override readonly tag: string = 'calendar-day';
  declare readonly events: ComponentEvents & { slotTapped: [day: Day, date: Date, entry: CalendarItem | null] };

  /** At midnight. */
  date!: Date;
  calendarData!: CalendarData;
  entryPanelDetailLevel: DetailLevel = 'high';
  /** In the order of the start times. */
  readonly #slots: Slot[] = [];

  #insertSlot(position: number, entry: CalendarItem | null = null): void {
    const date = new Date(this.date);
    date.setHours(0, this.calendarData.hours[position]);
    const slot = create(Slot, {
      date,
      entryPanelDetailLevel: this.entryPanelDetailLevel,
      entry,
      onSlotTapped: (time, tapped) => this.emit('slotTapped', this, time, tapped),
    });
    this.insertBefore(slot, this.#slots[position] ?? null);
    this.#slots.splice(position, 0, slot);
  }

  /**
   * Shows a new entry of this day. Answers -1 where a free slot took it, else the position of the start time that was
   * added for it: the hours and the other days have to follow with `onNewHour`.
   */
  onEntryCreated(entry: CalendarItem): number {
    const { hours } = this.calendarData;
    const minutes = minutesOf(entry);
    const free = this.#slots.find((slot, position) => hours[position] === minutes && !slot.entry);
    if (free) {
      free.entry = entry;
      return -1;
    }
    const later = hours.findIndex((hour) => hour > minutes);
    const position = later < 0 ? hours.length : later;
    hours.splice(position, 0, minutes);
    this.#insertSlot(position, entry);
    return position;
  }

  /** The shared list of times has a new one at a position. */
  onNewHour(position: number): void {
    this.#insertSlot(position);
  }

  /** A cancelled entry goes where the user hides such entries. */
  onEntryCancelled(entry: CalendarItem): void {
    const slot = this.#slots.find((shown) => shown.entry?.equals(entry));
    if (slot && settingsManager.getUserSetting('hideCancelledEntries')) slot.entry = null;
  }

  protected override build(): void {
    const { hours, entries, entriesOfDay } = this.calendarData;
    const own = entries.slice(...(entriesOfDay.get(toSeconds(this.date)) ?? [0, 0]));
    for (const [position, hour] of hours.entries()) {
      const isNext = own[0] !== undefined && minutesOf(own[0]) === hour;
      this.#insertSlot(position, isNext ? own.shift() : null);
    }
  }
}
