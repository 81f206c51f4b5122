import type { CalendarItem } from '../../model/CalendarItem';
import { CarouselItemBody, type EntryLoadOptions } from '../CarouselItemBody';
import { endOfDay } from '../week';
import type { DailyItem } from './DailyItem';

/** The scrolling list of one day. */
export class DailyItemBody extends CarouselItemBody {
  static override readonly tag: string = 'calendar-daily-dailyitembody';

  protected readonly view = 'daily';
  item!: DailyItem;

  protected getLoadOptions(): EntryLoadOptions {
    return { entryTypes: ['lessons'], start: this.item.date, finish: endOfDay(this.item.date) };
  }

  protected showEntries(entries: readonly CalendarItem[]): void {
    this.replaceChildren(...entries.map((item) => <p>{item.getTimeTextForCalendar?.()}</p>));
  }

  scrollToTime(_dateTime: Date): void {}

  protected getConfirmScheduleMessage(_dateTime: Date): string {
    return '';
  }
}
