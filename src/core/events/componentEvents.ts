import { declareEvents, event } from './event';

export const componentEvents = declareEvents('Tamrix.components.events', {
  /** A field of an icon detail panel was tapped; `param` is what the panel keeps for it. */
  IconDetailFieldTapped: event<{ param: unknown }>(),
});
