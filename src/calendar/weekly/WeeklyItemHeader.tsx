import { isSameDay, toSeconds } from '../../core/DateUtils';
import type { Holiday } from '../../model/Holiday';
import { Component, type ComponentEvents, create } from '../../platform/ui/Component';
import { addDays } from '../week';
import { WeeklyItemHeaderDay } from './WeeklyItemHeaderDay';
import './WeeklyItemHeader.css';

/** The days of a week with their holidays. One of them may be selected, for a quick choice of an hour. */
export class WeeklyItemHeader extends Component {
  static override readonly tag: string = 'calendar-weekly-weeklyitemheader';
  declare readonly events: ComponentEvents & { dayHeaderSelected: [date: Date]; dayHeaderDeselected: [date: Date] };

  #days: readonly WeeklyItemHeaderDay[] = [];

  get selectedDate(): Date | undefined {
    return this.#days.find(({ isSelected }) => isSelected)?.date;
  }

  /** A holiday shows on each day whose first moment it holds. */
  set holidays(holidays: readonly Holiday[]) {
    for (const day of this.#days) {
      const midnight = toSeconds(day.date);
      day.holidays = holidays.filter(({ start, finish }) => start <= midnight && midnight < finish);
    }
  }

  /** Shows the days between two dates, none of them selected. */
  showDays(first: Date, last: Date): void {
    for (const day of this.#days) day.destroy();
    const dates: Date[] = [];
    for (let date = first; date < last; date = addDays(date, 1)) dates.push(date);
    this.#days = dates.map((date) => create(WeeklyItemHeaderDay, { date, onTap: () => this.#toggle(date) }));
    this.append(...this.#days);
  }

  #toggle(date: Date): void {
    const isSelected = this.selectedDate === date;
    for (const day of this.#days) day.isSelected = !isSelected && isSameDay(day.date, date);
    this.emit(isSelected ? 'dayHeaderDeselected' : 'dayHeaderSelected', new Date(date));
  }

  protected override build(): void {
    this.append(<div class="calendar-weekly-weeklyitemheaderspacer" />);
  }
}
