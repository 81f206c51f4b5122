/*
 * Ties each administration event to the screen that it opens. Screens are given as functions with
 * a dynamic import, so a screen's module is fetched when it is first asked for and not with this
 * table.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import { opens } from '../ui/router/route';

const events = controllerEvents;

/**
 * Shared by creation and edition, which differ only in the config.
 */
const quickTextEditor = () => import('./quickTexts/QuickTextEditor').then((file) => file.QuickTextEditor);

export const adminRoutes = [
  opens(events.EditSettingsRequested, {
    screen: () => import('./settings/SettingsScreen').then((file) => file.SettingsScreen),
  }),
  opens(events.TaxPercentagesEditRequested, {
    screen: () => import('./taxAdvances/TaxAdvances').then((file) => file.TaxAdvances),
  }),
  opens(events.ManagementToolsRequested, {
    screen: () => import('./tools/ManagementTools').then((file) => file.ManagementTools),
  }),

  // Texts
  opens(events.InstantTextListRequested, {
    screen: () => import('./quickTexts/QuickTextsList').then((file) => file.QuickTextsList),
  }),
  opens(events.InstantTextCreationRequested, {
    screen: quickTextEditor,
    gone: events.InstantTextEditViewDestroyed,
  }),
  opens(events.InstantTextEditionRequested, {
    screen: quickTextEditor,
    // Turns the event's id into the editor's recordId; creation passes none, which makes the
    // editor start blank.
    config: ({ instantTextId }) => ({ recordId: instantTextId }),
    gone: events.InstantTextEditViewDestroyed,
  }),
  opens(events.MessagesRequested, {
    screen: () => import('./messages/MessagesEditor').then((file) => file.MessagesEditor),
  }),
];
