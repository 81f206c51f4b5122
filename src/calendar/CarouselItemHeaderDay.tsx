/*
 * Shows one date as a toggle button and tells listeners when it is selected or released. The
 * button's pressed attribute is the only record of the selection, so what is shown and what
 * `isSelected` answers cannot differ.
 */
import { getShortWeekDayName } from '../platform/DateUtils';
import { formatDate } from '../platform/formatDate';
import { Component, type ComponentEvents } from '../platform/ui/Component';
import './CarouselItemHeader.css';

/** One day over its column: weekday and date. A tap selects it, another one releases it. */
export class CarouselItemHeaderDay extends Component {
  static override readonly tag: string = 'calendar-carouselitemheaderday';
  declare readonly events: ComponentEvents & {
    selected: [date: Date, day: CarouselItemHeaderDay];
    deselected: [date: Date, day: CarouselItemHeaderDay];
  };

  /**
   * Has to be set before the day is built, since `build` writes the texts from it just once.
   */
  date!: Date;
  readonly #button = (<button type="button" aria-pressed="false" />) as HTMLButtonElement;

  get isSelected(): boolean {
    return this.#button.ariaPressed === 'true';
  }

  /** Releases the day without telling anyone. */
  clearSelection(): void {
    this.#button.ariaPressed = 'false';
  }

  #toggle(): void {
    const isSelected = !this.isSelected;
    // Changed before the event goes out, so a listener that reads `isSelected` sees the new state.
    this.#button.ariaPressed = String(isSelected);
    // Listeners get a copy of the date, so changing it does not move this day.
    this.emit(isSelected ? 'selected' : 'deselected', new Date(this.date), this);
  }

  protected override build(children: Node[]): void {
    this.#button.append(
      <span class="calendar-dayname">{getShortWeekDayName(this.date)}</span>,
      <span class="calendar-date">{formatDate(this.date, 'd/m')}</span>,
    );
    this.#button.addEventListener('click', () => this.#toggle());
    this.append(this.#button, ...children);
  }
}
