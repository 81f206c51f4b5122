/*
 * Builds the page of one day in the day carousel: a header of holidays above a body that lists the
 * day's rows. The base class asks it for the end of the day, the holidays and the content.
 * Birthdays are loaded beside the holidays and join them as one more holiday, so the header needs
 * no knowledge of students.
 */
import { settingsManager } from '../../managers/SettingsManager';
import { studentsManager } from '../../managers/StudentsManager';
import { Holiday } from '../../model/Holiday';
import { endOfDay } from '../../platform/DateUtils';
import { create } from '../../platform/ui/Component';
import { CarouselItem } from '../CarouselItem';
import { Holidays } from '../Holidays';
import { DailyItemBody } from './DailyItemBody';
import type { DayBody } from './DayBody';

/** One day: its holidays and birthdays over its entries. */
export class DailyItem extends CarouselItem {
  static override readonly tag: string = 'calendar-daily-dailyitem';

  readonly #header = create(Holidays, { class: 'calendar-daily-dailyitemheader' });
  body!: DayBody;

  protected get lastDate(): Date {
    return endOfDay(this.date);
  }

  protected showHolidays(holidays: readonly Holiday[]): void {
    this.#header.holidays = holidays;
  }

  protected override async loadHolidays(first: Date, last: Date): Promise<readonly Holiday[]> {
    const showActive = settingsManager.getUserSetting('showStudentsBirthdays') === 1;
    const showInactive = settingsManager.getUserSetting('showInactiveStudentsBirthdays') === 1;
    // Both loads run at once, and a failure of either rejects the whole. With both settings off no
    // birthdays are requested, and the empty list leaves the holidays as they are.
    const [holidays, birthdays] = await Promise.all([
      super.loadHolidays(first, last),
      showActive || showInactive ? studentsManager.loadBirthdays(first, showActive, showInactive) : [],
    ]);
    if (!birthdays.length) return holidays;
    const names = birthdays.map(({ studentName }) => studentName).join(', ');
    return [...holidays, new Holiday({ name: `יום הולדת ל${names}` })];
  }

  protected makeBody(): DayBody {
    return create(DailyItemBody, { calendar: this.calendar, item: this });
  }

  protected override build(): void {
    // Kept in a field because the carousel reaches the body through its item, to scroll it and to
    // book.
    this.body = this.makeBody();
    this.append(this.#header, this.body);
  }
}
