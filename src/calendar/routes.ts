/*
 * Lists the calendar's routes; the module of the one-day screen is imported only when its route
 * needs it.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import { opens } from '../ui/router/route';
import { switchEntryStudentRoute } from './switchEntryStudent';

export const calendarRoutes = [
  switchEntryStudentRoute,
  opens(controllerEvents.OldCalendarRequested, {
    screen: () => import('./oneDay/OneDayCalendar').then((file) => file.OneDayCalendar),
  }),
];
