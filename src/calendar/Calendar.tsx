import { create } from '../platform/ui/Component';
import { Screen } from '../ui/Screen';
import { CalendarBottomToolbar } from './CalendarBottomToolbar';
import { CalendarState } from './CalendarState';
import { CalendarStudentList } from './CalendarStudentList';
import { NewDailyCarousel } from './daily/NewDailyCarousel';
import { WeeklyCarousel } from './weekly/WeeklyCarousel';
import './Calendar.css';

/** The home screen: a day or a week, the student list beside it, and what it takes to schedule. */
export class Calendar extends Screen {
  static override readonly tag: string = 'calendar';

  readonly calendar = new CalendarState();

  protected override build(): void {
    const { calendar } = this;
    this.restartButtonVisible = true;
    this.calendarButtonVisible = true;
    this.append(
      <div class="calendar-body">
        {create(CalendarStudentList, { calendar })}
        {create(WeeklyCarousel, { calendar })}
        {create(NewDailyCarousel, { calendar })}
      </div>,
      create(CalendarBottomToolbar, { calendar }),
    );
  }
}
