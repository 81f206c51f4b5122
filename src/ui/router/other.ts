/*
 * Maps the remaining requests: the calendar, instant texts, messages, reports and the
 * application's own screens. Those that merely open a screen use opens. Those that move through
 * the navigation or show something that isn't a screen use answers and do the work themselves;
 * apart from messages, they answer undefined, so no completion reaches whoever asked.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { answers, opening, opens } from './route';

const events = controllerEvents;

/**
 * Kept outside the handler so that repeated requests share one opening, by which the router drops
 * a second tap.
 */
const messages = opening({});

export const otherRoutes = [
  // The calendar
  answers(events.DailyCalendarRequested, async (_request, router) => {
    // The count is unbounded, so the number of open screens needn't be known.
    await router.navigation.pop(Number.POSITIVE_INFINITY);
    return undefined;
  }),
  opens(events.OldCalendarRequested, { config: () => ({ title: 'יומן יומי' }) }),

  // Texts
  opens(events.InstantTextListRequested),
  opens(events.InstantTextCreationRequested, {
    config: () => ({ title: 'צור הודעה מיידית' }),
    gone: events.InstantTextEditViewDestroyed,
  }),
  opens(events.InstantTextEditionRequested, {
    config: ({ instantTextId }) => ({ existingInstantTextId: instantTextId, title: 'ערוך הודעה מיידית' }),
    gone: events.InstantTextEditViewDestroyed,
  }),
  answers(events.MessagesRequested, (request, router) => {
    // Not awaited: the messages start to open while the current screen is still going.
    void router.navigation.pop();
    return router.open(messages, request);
  }),

  // Reports, queries and charts
  opens(events.GenerateReportRequested),
  opens(events.SendInvoicesToAccountantRequested),
  opens(events.QueriesRequested),
  opens(events.ChartsRequested),
  opens(events.DateSelectionRequested, { config: ({ type, timeSpan }) => ({ type, timeSpan }) }),
  opens(events.InternalTestsListRequested, {
    config: ({ timeSpan, selectedLicenses, students, otherStudents }) => ({
      timeSpan,
      selectedLicenses,
      students,
      otherStudents,
    }),
  }),

  // The application itself
  opens(events.EditSettingsRequested, { once: true }),
  opens(events.ManagementToolsRequested),
  opens(events.AboutRequested, {
    screen: () => import('../About').then((file) => file.About),
    once: true,
  }),
  opens(events.ContactFormRequested, {
    screen: () => import('../ContactForm').then((file) => file.ContactForm),
  }),
  answers(events.IconsCalendarRequested, async () => {
    // Imported on request, so the legend costs nothing at the start.
    const { showIconLegend } = await import('../iconLegend');
    showIconLegend();
    return undefined;
  }),
  answers(events.ShowNotification, async (notification) => {
    const { notificationQueue } = await import('../../platform/ui/NotificationQueue');
    // The event itself is queued and serves as the notification.
    notificationQueue.add(notification);
    return undefined;
  }),
  answers(events.TrafficRegulationsRequested, async () => {
    const { showTrafficRegulations } = await import('../trafficRegulations');
    showTrafficRegulations();
    return undefined;
  }),
];
