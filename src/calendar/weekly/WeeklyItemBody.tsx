import type { CalendarItem } from '../../model/CalendarItem';
import { CarouselItemBody, type EntryLoadOptions } from '../CarouselItemBody';
import type { WeeklyItem } from './WeeklyItem';

/** The grid of one week. */
export class WeeklyItemBody extends CarouselItemBody {
  static override readonly tag: string = 'calendar-weekly-weeklyitembody';

  protected readonly view = 'weekly';
  item!: WeeklyItem;

  protected getLoadOptions(): EntryLoadOptions {
    return {
      entryTypes: ['lessons', 'tests', 'meetings', 'lectures', 'theories'],
      hideCancelledEntries: true,
      start: this.item.date,
      finish: this.item.lastDate,
      selectedTeacherIds: this.calendar.teacherFilter,
      selectedVehicleIds: this.calendar.vehicleFilter,
    };
  }

  protected showEntries(entries: readonly CalendarItem[]): void {
    this.replaceChildren(...entries.map((item) => <p>{item.getTimeTextForCalendar?.()}</p>));
  }

  protected getConfirmScheduleMessage(dateTime: Date): string {
    return `האם לקבוע רשומה חדשה ב-${dateTime.toLocaleString()}?`;
  }
}
