/*
 * Joins the label of one time with either an entry or a free button, and reports taps as minutes.
 * Taps reach the `tap` event by two ways: the label sends the time chosen on it, and other clicks
 * that bubble up to the row send the row's own `hour`.
 */
import type { CalendarItem } from '../model/kinds/CalendarItem';
import { Component, type ComponentEvents, create } from '../platform/ui/Component';
import { icon } from '../platform/ui/icons';
import { CarouselItemBodyEntry } from './CarouselItemBodyEntry';
import { formatMinutes, Hour } from './Hour';
import './CarouselItemBodyRow.css';

/** One time of a body, in minutes since midnight. A tap on its free part, or a time chosen on its label, is a time. */
export class CarouselItemBodyRow extends Component {
  static override readonly tag: string = 'calendar-carouselitembodyrow';
  declare readonly events: ComponentEvents & { tap: [minutes: number] };

  /** Whether the row may show an entry. */
  daily = false;
  readonly #hour = create(Hour, { onTap: (minutes) => this.emit('tap', minutes) });
  readonly entryContainer = create(CarouselItemBodyEntry, { showEntryDetails: true, hidden: true });
  readonly #free = (
    <button type="button" class="calendar-free">
      {icon('add')}
    </button>
  ) as HTMLButtonElement;

  get hour(): number {
    return this.#hour.hour;
  }
  set hour(minutes: number) {
    // The row starts at hour 0, so comparing minutes alone would leave a midnight row without its
    // label. An unchanged hour is otherwise skipped, as setting it would cut short a run of taps
    // on the label.
    if (minutes !== this.hour || !this.#free.ariaLabel) {
      this.#hour.hour = minutes;
      this.#free.ariaLabel = `קביעת רשומה ב-${formatMinutes(minutes)}`;
    }
  }

  get entry(): CalendarItem | null {
    return this.entryContainer.entry;
  }
  set entry(item: CalendarItem | null) {
    if (item !== this.entry) this.entryContainer.entry = item;
    // Entry and free button take turns: exactly one of them is unhidden once this setter has run.
    this.entryContainer.hidden = !item;
    this.#free.hidden = item !== null;
    this.classList.toggle('free', item === null);
  }

  protected override build(): void {
    this.append(this.#hour);
    // Read only here, so `daily` has to be set before the row is built.
    if (this.daily) this.append(this.entryContainer, this.#free);
    // The free button has no listener of its own; its click bubbles up to this one.
    this.addEventListener('click', () => this.emit('tap', this.hour));
  }
}
