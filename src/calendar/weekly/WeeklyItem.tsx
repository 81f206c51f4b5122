/*
 * Joins the header and the body of one week, both of which take their dates from this item.
 */
import type { Holiday } from '../../model/Holiday';
import { create } from '../../platform/ui/Component';
import { CarouselItem } from '../CarouselItem';
import { endOfWeek } from '../week';
import { WeeklyItemBody } from './WeeklyItemBody';
import { WeeklyItemHeader } from './WeeklyItemHeader';

/** One week: a header for each day over the days' columns. */
export class WeeklyItem extends CarouselItem {
  static override readonly tag: string = 'calendar-weekly-weeklyitem';

  readonly header = create(WeeklyItemHeader);
  body!: WeeklyItemBody;

  get lastDate(): Date {
    return endOfWeek(this.date);
  }

  protected showHolidays(holidays: readonly Holiday[]): void {
    this.header.holidays = holidays;
  }

  override refresh(): Promise<void> {
    // The days come first, since the holidays setter of the header reaches only the days that it
    // already has.
    this.header.showDays(this.date, this.lastDate);
    return super.refresh();
  }

  protected override build(): void {
    // Created here and not in a field like the header, because it needs the calendar and this
    // item.
    this.body = create(WeeklyItemBody, { calendar: this.calendar, item: this });
    this.append(this.header, this.body);
  }
}
