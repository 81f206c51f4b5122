/*
 * Gives a partner field all that it needs to work with clients: its texts, how to load one, which
 * to offer, and how to choose, create or edit one. Creating and editing go through a request event
 * and resolve to the client's id, or to undefined if no answer comes.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { getDataForSelectFromStore } from '../../core/selectOptions';
import { clientsManager } from '../../managers/ClientsManager';
import { userInterfaceManager } from '../../managers/UserInterfaceManager';
import type { Client } from '../../model/Client';
import { ask } from '../../ui/ask';
import type { PartnerKind } from '../partners/PartnerField';

const { ClientCreated, ClientCreationRequested, ClientEdited, ClientEditionRequested } = controllerEvents;
const person = { associations: { person: {} } };

export const clientKind: PartnerKind<Client> = {
  label: 'לקוח',
  newText: 'לקוח חדש...',
  chooseText: 'בחר לקוח קיים...',
  loadById: (id) => clientsManager.loadClientByIdAndConfig(id, person),
  async loadOptions() {
    // Only active clients are offered. Loading by id has no such condition, so an income keeps
    // showing a client who is no longer active.
    const active = { ...person, fields: { conditions: { isActive: { equals: 1 } } } } as const;
    return getDataForSelectFromStore(
      await clientsManager.loadClientsByConfig(active),
      (client) => client.getFormattedName(),
      true,
    );
  },
  choose: async (options, showBy) =>
    (await userInterfaceManager.promptUserForSelectionWithSearchField(options, { title: 'לקוח', showBy })) || undefined,
  create: async (asker) => (await ask(asker, new ClientCreationRequested(), ClientCreated))?.clientId,
  edit: async (asker, clientId) => (await ask(asker, new ClientEditionRequested({ clientId }), ClientEdited))?.clientId,
};
