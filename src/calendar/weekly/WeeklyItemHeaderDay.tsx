/*
 * Adds a holidays element to a day of the header; it exists from the start, is handed to the base
 * class as a child when the day is built, and gets its contents through the setter.
 */
import type { Holiday } from '../../model/Holiday';
import { create } from '../../platform/ui/Component';
import { CarouselItemHeaderDay } from '../CarouselItemHeaderDay';
import { Holidays } from '../Holidays';

/** One day of a week's header, with its holidays. */
export class WeeklyItemHeaderDay extends CarouselItemHeaderDay {
  static override readonly tag: string = 'calendar-weekly-weeklyitemheaderday';

  readonly #holidays = create(Holidays);

  set holidays(holidays: readonly Holiday[]) {
    this.#holidays.holidays = holidays;
  }

  protected override build(): void {
    super.build([this.#holidays]);
  }
}
