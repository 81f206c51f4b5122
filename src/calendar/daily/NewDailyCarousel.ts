/*
 * Pages through the calendar a day at a time, with a `DailyItem` for each date. It also finishes a
 * booking that began with a time: when scheduling parameters arrive while a time is preselected,
 * the current item books that slot and the preselection is cleared.
 */
import { addDays, getTimeInMinutesSinceMidnight } from '../../platform/DateUtils';
import { create } from '../../platform/ui/Component';
import { Carousel } from '../Carousel';
import { DailyItem } from './DailyItem';

/** Swipes through days. */
export class NewDailyCarousel extends Carousel<DailyItem> {
  static override readonly tag: string = 'calendar-daily-dailycarousel';

  protected readonly view = 'daily';
  protected readonly dateKey = 'day';
  protected readonly carouselDateDifference = 1;

  protected getFirstDate(date: Date): Date {
    return addDays(date, 0);
  }

  protected override showTime(dateTime: Date): void {
    const minutes = getTimeInMinutesSinceMidnight(dateTime);
    // Midnight stands for no time.
    if (minutes) this.item.body.scrollToTime(minutes);
  }

  protected makeItem(date: Date): DailyItem {
    return create(DailyItem, { calendar: this.calendar, date });
  }

  protected override initialize(): void {
    super.initialize();
    const { calendar } = this;
    this.whenDestroyed(
      calendar.watch(['schedulingParameters'], () => {
        const { schedulingParameters, preselectedDateTime } = calendar.values;
        if (!schedulingParameters || !preselectedDateTime) return;
        // Not awaited, so the preselection is cleared while the booking may still be under way.
        // The booking keeps the date that was read above.
        void this.item.body.onSlotTapped(preselectedDateTime, true);
        calendar.set({ preselectedDateTime: null });
      }),
    );
  }
}
