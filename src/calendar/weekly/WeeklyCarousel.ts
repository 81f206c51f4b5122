import { create } from '../../platform/ui/Component';
import { Carousel } from '../Carousel';
import { startOfWeek } from '../week';
import { WeeklyItem } from './WeeklyItem';

/** Swipes through weeks. */
export class WeeklyCarousel extends Carousel {
  static override readonly tag: string = 'calendar-weekly-weeklycarousel';

  protected readonly view = 'weekly';
  protected readonly dateKey = 'week';
  protected readonly carouselDateDifference = 7;
  protected item!: WeeklyItem;

  protected getFirstDate(date: Date): Date {
    return startOfWeek(date);
  }

  protected override build(): void {
    this.item = create(WeeklyItem, { calendar: this.calendar });
    super.build();
  }
}
