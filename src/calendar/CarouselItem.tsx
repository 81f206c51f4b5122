import { holidaysManager } from '../managers/HolidaysManager';
import { settingsManager } from '../managers/SettingsManager';
import type { Holiday } from '../model/Holiday';
import { Component } from '../platform/ui/Component';
import { run } from '../ui/run';
import type { CalendarState } from './CalendarState';
import type { CarouselItemBody } from './CarouselItemBody';

/** What a page of the calendar shows: a header with the holidays over a body with the entries, both of one period. */
export abstract class CarouselItem extends Component {
  static override readonly tag: string = 'calendar-carouselitem';

  calendar!: CalendarState;
  /** The first day shown, at midnight. */
  date!: Date;

  abstract readonly body: CarouselItemBody;
  /** The last moment shown. */
  protected abstract readonly lastDate: Date;
  protected abstract showHolidays(holidays: readonly Holiday[]): void;

  /** Loads holidays and entries of the period. */
  async refresh(): Promise<void> {
    await Promise.all([this.body.refresh(), run(() => this.#refreshHolidays(), { mask: false })]);
  }

  async #refreshHolidays(): Promise<void> {
    const { date } = this;
    const isOvertaken = () => date !== this.date || this.isDestroyed;
    const holidays = await this.loadHolidays(date, this.lastDate).catch((error) => {
      if (!isOvertaken()) throw error;
    });
    if (holidays && !isOvertaken()) this.showHolidays(holidays);
  }

  protected async loadHolidays(first: Date, last: Date): Promise<readonly Holiday[]> {
    const types = JSON.parse(settingsManager.getUserSetting('calendarHolidayTypes')) as number[];
    const config = { fields: { order: { start: 'asc' } } } as const;
    return (await holidaysManager.loadHolidays(first, last, types, config)).records;
  }
}
