import { declareEvents, event } from './event';

/** What the services announce. */
export const managerEvents = declareEvents('Tamrix.managers.event', {
  ManagerReady: event(),
});
