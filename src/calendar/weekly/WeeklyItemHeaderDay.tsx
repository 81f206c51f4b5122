import { getShortWeekDayName } from '../../core/DateUtils';
import { formatDate } from '../../core/formatDate';
import type { Holiday } from '../../model/Holiday';
import { Component, type ComponentEvents, create } from '../../platform/ui/Component';
import { Holidays } from '../Holidays';

/** One day of a week's header: weekday, date and holidays. */
export class WeeklyItemHeaderDay extends Component {
  static override readonly tag: string = 'calendar-weekly-weeklyitemheaderday';
  declare readonly events: ComponentEvents & { tap: [] };

  date!: Date;
  readonly #holidays = create(Holidays);
  readonly #button = (<button type="button" aria-pressed="false" />) as HTMLButtonElement;

  set holidays(holidays: readonly Holiday[]) {
    this.#holidays.holidays = holidays;
  }

  get isSelected(): boolean {
    return this.#button.ariaPressed === 'true';
  }
  set isSelected(isSelected: boolean) {
    this.#button.ariaPressed = String(isSelected);
  }

  protected override build(): void {
    this.#button.append(
      <span class="calendar-weekly-weeklyitemheaderdayname">{getShortWeekDayName(this.date)}</span>,
      <span class="calendar-weekly-weeklyitemheaderdate">{formatDate(this.date, 'd/m')}</span>,
    );
    this.#button.addEventListener('click', () => this.emit('tap'));
    this.append(this.#button, this.#holidays);
  }
}
