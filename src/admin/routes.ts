import { controllerEvents } from '../core/events/controllerEvents';
import { opens } from '../ui/router/route';

const events = controllerEvents;

export const adminRoutes = [
  opens(events.EditSettingsRequested),
  opens(events.ManagementToolsRequested),

  // Texts
  opens(events.InstantTextListRequested),
  opens(events.InstantTextCreationRequested, { gone: events.InstantTextEditViewDestroyed }),
  opens(events.InstantTextEditionRequested, {
    config: ({ instantTextId }) => ({ recordId: instantTextId }),
    gone: events.InstantTextEditViewDestroyed,
  }),
  opens(events.MessagesRequested),
];
