import { getTimeInMinutesSinceMidnight, isSameDay } from '../../platform/DateUtils';
import { create } from '../../platform/ui/Component';
import { NewDailyCarousel } from '../daily/NewDailyCarousel';
import { OneDayItem } from './OneDayItem';

/** Swipes through days as the home calendar does. Today is seen around the present hour. */
export class OneDayCarousel extends NewDailyCarousel {
  static override readonly tag: string = 'calendar-oneday-carousel';

  protected override makeItem(date: Date): OneDayItem {
    return create(OneDayItem, { calendar: this.calendar, date });
  }

  protected override showTime(dateTime: Date): void {
    if (isSameDay(dateTime, new Date())) this.item.body.scrollToTime(getTimeInMinutesSinceMidnight(dateTime));
  }
}
