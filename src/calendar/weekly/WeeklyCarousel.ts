/*
 * Tells the general carousel how to deal in weeks: dates snap to the first day of their week, and
 * each item holds one week.
 */
import { create } from '../../platform/ui/Component';
import { Carousel } from '../Carousel';
import { startOfWeek } from '../week';
import { WeeklyItem } from './WeeklyItem';

/** Swipes through weeks. */
export class WeeklyCarousel extends Carousel<WeeklyItem> {
  static override readonly tag: string = 'calendar-weekly-weeklycarousel';

  protected readonly view = 'weekly';
  protected readonly dateKey = 'week';
  /**
   * Seven even when fewer days are shown, so that each step lands on the same weekday.
   */
  protected readonly carouselDateDifference = 7;

  protected getFirstDate(date: Date): Date {
    return startOfWeek(date);
  }

  protected makeItem(date: Date): WeeklyItem {
    return create(WeeklyItem, { calendar: this.calendar, date });
  }

  protected override initialize(): void {
    super.initialize();
    const { calendar } = this;
    this.whenDestroyed(
      calendar.watch(['schedulingParameters'], () => {
        // Parameters about to be cleared cause no reload. Once they are null the check passes, and
        // the week is loaded with its filters again.
        if (!this.hidden && !calendar.values.schedulingParameters?.willBeNullSoon) void this.item.body.refresh();
      }),
    );
  }
}
