import type { Holiday } from '../../model/Holiday';
import { toSeconds } from '../../platform/DateUtils';
import { create } from '../../platform/ui/Component';
import { CarouselItemHeader } from '../CarouselItemHeader';
import { WeeklyItemHeaderDay } from './WeeklyItemHeaderDay';

/** The days of a week with their holidays. One of them may be selected, for a quick choice of an hour. */
export class WeeklyItemHeader extends CarouselItemHeader {
  static override readonly tag: string = 'calendar-weekly-weeklyitemheader';
  declare readonly events: CarouselItemHeader['events'] & {
    dayHeaderSelected: [date: Date];
    dayHeaderDeselected: [date: Date];
  };

  get selectedDate(): Date | undefined {
    return this.days.find(({ isSelected }) => isSelected)?.date;
  }

  /** A holiday shows on each day whose first moment it holds. */
  set holidays(holidays: readonly Holiday[]) {
    for (const day of this.all(WeeklyItemHeaderDay)) {
      const midnight = toSeconds(day.date);
      day.holidays = holidays.filter(({ start, finish }) => start <= midnight && midnight < finish);
    }
  }

  protected override makeDay(date: Date): WeeklyItemHeaderDay {
    return create(WeeklyItemHeaderDay, {
      date,
      onSelected: (selected, day) => {
        for (const other of this.days) if (other !== day) other.clearSelection();
        this.emit('dayHeaderSelected', selected);
      },
      onDeselected: (deselected) => this.emit('dayHeaderDeselected', deselected),
    });
  }
}
