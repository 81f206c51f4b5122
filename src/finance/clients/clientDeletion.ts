import { controllerEvents } from '../../core/events/controllerEvents';
import { clientsManager } from '../../managers/ClientsManager';

/** How a client is deleted, from the list as from the editor. */
export const clientDeletion = () => ({
  refusal: 'לא ניתן למחוק לקוח זה',
  isInUse: (id: number) => clientsManager.isInUse(id),
  delete: (id: number) => clientsManager.deletingClient(id),
  event: new controllerEvents.ClientEdited({ clientId: 0 }),
});
