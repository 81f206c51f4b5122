import { controllerEvents } from '../core/events/controllerEvents';
import { opens } from '../ui/router/route';

const events = controllerEvents;

export const queryRoutes = [
  opens(events.QueriesRequested),
  opens(events.ChartsRequested),
  opens(events.DateSelectionRequested, {
    screen: () => import('./SelectDate').then((file) => file.SelectDate),
    config: ({ type, timeSpan }) => ({ type, timeSpan }),
    gone: events.SelectDateDestroyed,
    several: true,
  }),
  opens(events.InternalTestsListRequested, {
    config: ({ timeSpan, selectedLicenses, students, otherStudents }) => ({
      timeSpan,
      selectedLicenses,
      students,
      otherStudents,
    }),
  }),
];
