/*
 * Lays out a row of day buttons behind a spacer and passes their selection events on as its own.
 * `showDays` replaces the whole set, so selections do not carry over from one range to the next.
 * Its days are appended, so they follow the spacer only if `build` has run before.
 */
import { addDays } from '../platform/DateUtils';
import { Component, type ComponentEvents, create } from '../platform/ui/Component';
import { CarouselItemHeaderDay } from './CarouselItemHeaderDay';

/** The days over the columns of a body, with room for the hours before them. */
export class CarouselItemHeader extends Component {
  static override readonly tag: string = 'calendar-carouselitemheader';
  declare readonly events: ComponentEvents & {
    selected: [date: Date, day: CarouselItemHeaderDay];
    deselected: [date: Date, day: CarouselItemHeaderDay];
  };

  #days: readonly CarouselItemHeaderDay[] = [];

  get days(): readonly CarouselItemHeaderDay[] {
    return this.#days;
  }

  /**
   * Subclasses can override this to supply another kind of day; `showDays` creates all its days
   * through it.
   */
  protected makeDay(date: Date): CarouselItemHeaderDay {
    return create(CarouselItemHeaderDay, { date });
  }

  /** Shows the days between two dates, none of them selected. */
  showDays(firstDate: Date, lastDate: Date): void {
    for (const day of this.#days) day.destroy();
    const days: CarouselItemHeaderDay[] = [];
    // The last date is left out: from 1 March to 8 March gives seven days, and equal dates give
    // none.
    for (let date = firstDate; date < lastDate; date = addDays(date, 1)) days.push(this.makeDay(date));
    for (const day of days) {
      day.on('selected', (date) => this.emit('selected', date, day));
      day.on('deselected', (date) => this.emit('deselected', date, day));
    }
    this.#days = days;
    this.append(...days);
  }

  protected override build(): void {
    this.append(<div class="calendar-headerspacer" />);
  }
}
