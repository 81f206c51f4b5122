import type { Holiday } from '../model/Holiday';
import { Component } from '../platform/ui/Component';
import './Holidays.css';

/** The names of holidays, vacations and birthdays, each in its kind's colour. */
export class Holidays extends Component {
  static override readonly tag: string = 'calendar-holidays';

  #holidays: readonly Holiday[] = [];

  get holidays(): readonly Holiday[] {
    return this.#holidays;
  }
  set holidays(holidays: readonly Holiday[]) {
    this.#holidays = holidays;
    this.replaceChildren(
      ...holidays.map((holiday) => <span class={`calendar-holiday ${holiday.getClsName()}`}>{holiday.name}</span>),
    );
  }
}
