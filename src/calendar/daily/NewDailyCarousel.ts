import { create } from '../../platform/ui/Component';
import { Carousel } from '../Carousel';
import { addDays } from '../week';
import { DailyItem } from './DailyItem';

/** Swipes through days. */
export class NewDailyCarousel extends Carousel {
  static override readonly tag: string = 'calendar-daily-dailycarousel';

  protected readonly view = 'daily';
  protected readonly dateKey = 'day';
  protected readonly carouselDateDifference = 1;
  protected item!: DailyItem;

  protected getFirstDate(date: Date): Date {
    return addDays(date, 0);
  }

  protected override showTime(dateTime: Date): void {
    this.item.body.scrollToTime(dateTime);
  }

  protected override build(): void {
    this.item = create(DailyItem, { calendar: this.calendar });
    super.build();
  }
}
