/*
 * Maps the requests that the frame answers to screens or to direct actions. Some of the same
 * events stand in entryRoutes and otherRoutes too; a Router listens once for each route, so one
 * that got both tables would follow such a request twice.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import { answers, opens } from './router/route';

const events = controllerEvents;

/** What the frame itself offers. */
export const frameRoutes = [
  answers(events.DailyCalendarRequested, async (_request, router) => {
    // Unbounded, so it holds for any number of open screens.
    await router.navigation.goBack(Number.POSITIVE_INFINITY);
    return undefined;
  }),
  opens(events.SignatureCreationRequested, {
    screen: () => import('./Signature').then((file) => file.Signature),
    // A missing title becomes empty, and all other fields form the target.
    config: ({ title = '', ...target }) => ({ title, target }),
    gone: events.SignatureViewDestroyed,
  }),
  opens(events.AboutRequested, { screen: () => import('./About').then((file) => file.About) }),
  opens(events.ContactFormRequested, { screen: () => import('./ContactForm').then((file) => file.ContactForm) }),
  answers(events.IconsCalendarRequested, async () => {
    // Loaded when first asked for; later imports reuse the module.
    const { showIconLegend } = await import('./iconLegend');
    showIconLegend();
    return undefined;
  }),
  answers(events.ShowNotification, async (notification) => {
    const { notificationQueue } = await import('../platform/ui/NotificationQueue');
    notificationQueue.add(notification);
    return undefined;
  }),
  answers(events.TrafficRegulationsRequested, async () => {
    const { showTrafficRegulations } = await import('./trafficRegulations');
    showTrafficRegulations();
    return undefined;
  }),
];
