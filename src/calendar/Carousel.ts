import { isSameDay } from '../core/DateUtils';
import { Carousel as PageCarousel } from '../platform/ui/Carousel';
import type { CalendarState, CalendarView } from './CalendarState';
import type { CarouselItem } from './CarouselItem';
import './Carousel.css';

/**
 * Swipes through days or weeks. Of its three pages only the middle one is filled: after a turn it takes the place of
 * the page that was turned to, and shows that page's period. The later period lies at the left.
 */
export abstract class Carousel extends PageCarousel {
  static override readonly tag: string = 'calendar-carousel';

  calendar!: CalendarState;

  protected abstract readonly view: CalendarView;
  /** The name of this view's date in the calendar's state. */
  protected abstract readonly dateKey: 'day' | 'week';
  protected abstract readonly carouselDateDifference: number;
  protected abstract readonly item: CarouselItem;
  /** The first day of the period that a date lies in. */
  protected abstract getFirstDate(date: Date): Date;
  /** A jump within the period that is shown. */
  protected showTime(_dateTime: Date): void {}

  protected override build(): void {
    super.build([]);
    const middle = document.createElement('div');
    this.setPages([document.createElement('div'), middle, document.createElement('div')], middle);
    middle.append(this.item);
    this.on('activeitemchange', () => {
      const turn = this.activePage === this.pages[0] ? 1 : -1;
      const date = new Date(this.item.date);
      date.setDate(date.getDate() + turn * this.carouselDateDifference);
      this.activate(middle);
      this.calendar.set({ [this.dateKey]: date });
    });
  }

  /** Loads what is seen anew; nothing moves. */
  async reload(): Promise<void> {
    if (!this.hidden) await this.item.refresh();
  }

  protected override initialize(): void {
    super.initialize();
    this.hidden = this.calendar.values.currentView !== this.view;
    if (!this.hidden) void this.#show(true);
    this.whenDestroyed(
      this.calendar.watch(['currentView', this.dateKey], ({ currentView: old }) => {
        const { currentView } = this.calendar.values;
        this.hidden = currentView !== this.view;
        if (!this.hidden) void this.#show(old !== currentView);
      }),
    );
  }

  /** Shows the date of the calendar's state; what is shown already is only loaded anew when that is asked for. */
  async #show(reload: boolean): Promise<void> {
    const dateTime = this.calendar.values[this.dateKey];
    const date = this.getFirstDate(dateTime);
    const isShown = this.item.date && isSameDay(date, this.item.date);
    if (!isShown) this.item.date = date;
    if (!isShown || reload) await this.item.refresh();
    this.showTime(dateTime);
  }
}
