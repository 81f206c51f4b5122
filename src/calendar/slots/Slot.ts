/*
 * Holds one start time of a day's column and rebuilds its details whenever its entry is set. `Day`
 * looks for a free slot through `entry` and passes the taps on.
 */
import type { CalendarItem } from '../../model/kinds/CalendarItem';
import { Component, type ComponentEvents, create } from '../../platform/ui/Component';
import { type DetailLevel, SlotEntryDetails } from './SlotEntryDetails';
import './slots.css';

/** One time of a day, with the entry that starts then, if any. */
export class Slot extends Component {
  static override readonly tag: string = 'calendar-slot';
  declare readonly events: ComponentEvents & { slotTapped: [date: Date, entry: CalendarItem | null] };

  date!: Date;
  entryPanelDetailLevel: DetailLevel = 'high';
  #entry: CalendarItem | null = null;

  get entry(): CalendarItem | null {
    return this.#entry;
  }
  /**
   * The old details go first, so a slot never shows two entries; null leaves it empty, free for
   * the next entry at this time.
   */
  set entry(model: CalendarItem | null) {
    this.#entry = model;
    this.down(SlotEntryDetails)?.destroy();
    if (model) this.append(create(SlotEntryDetails, { model, detailLevel: this.entryPanelDetailLevel }));
  }

  protected override initialize(): void {
    this.addEventListener('click', () => this.emit('slotTapped', this.date, this.#entry));
  }
}
