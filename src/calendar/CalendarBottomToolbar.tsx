import { Component } from '../platform/ui/Component';
import type { CalendarState } from './CalendarState';

/** From right to left: the students button, the backup button, the entry-type button and the cash button. */
export class CalendarBottomToolbar extends Component {
  static override readonly tag: string = 'calendar-bottomtoolbar';

  calendar!: CalendarState;
}
