import { Component } from '../platform/ui/Component';
import type { CalendarState } from './CalendarState';

/** Chooses the student to schedule; shown while `isStudentListOpen`. */
export class CalendarStudentList extends Component {
  static override readonly tag: string = 'calendar-calendarstudentlist';

  calendar!: CalendarState;

  protected override initialize(): void {
    const show = () => {
      this.hidden = !this.calendar.values.isStudentListOpen;
    };
    show();
    this.whenDestroyed(this.calendar.watch(['isStudentListOpen'], show));
  }
}
