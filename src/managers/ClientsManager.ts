/*
 * Offers clients to choose from, tells whether one is in use and loads balances, with the database
 * doing the reading. `prepare` asks the same picker list that the screens use, so what counts as
 * an active client is decided in one place.
 */
import { getDataForSelectFromStore, type SelectOption } from '../core/selectOptions';
import { provide } from '../core/services';
import { Client } from '../model/Client';
import { Person } from '../model/Person';
import type { ClientsForRecords } from '../model/services';
import { forwarding } from './forwarding';
import { Manager } from './Manager';

/** Who pays the school for something else than a student's lessons. */
export class ClientsManager
  extends forwarding(Manager, 'deletingClient', 'loadClientByIdAndConfig', 'loadClientsByConfig', 'saveClient')
  implements ClientsForRecords
{
  /** There is always an active client: the casual one, where there is no other. */
  protected override async prepare(): Promise<void> {
    // One active client is enough to stop here, so a repeated start adds no second casual client.
    if ((await this.loadActiveClientsForPicker()).length) return;
    const client = new Client({ isActive: 1 });
    client.person = new Person({ firstName: 'לקוח', lastName: 'מזדמן' });
    // Saves the person along with the client; the client's name is read from that association.
    await client.saveIncludingHasOneAssociations();
  }

  async loadActiveClientsForPicker(): Promise<SelectOption<Client>[]> {
    const clients = await this.db.loadClientsByConfig({
      associations: { person: {} },
      fields: { conditions: { isActive: { equals: 1 } } },
    });
    return getDataForSelectFromStore(clients, (client) => client.getFormattedName(), true);
  }

  async isInUse(clientId: number): Promise<boolean> {
    return (await this.db.existingClientInIncome(clientId)) > 0;
  }

  /**
   * A missing date goes on as null, so the database method gets an explicit value.
   */
  loadBalanceByDate(clientId: number, date?: Date): Promise<number> {
    return this.db.loadClientBalanceByDate(clientId, date ?? null);
  }
}

export const clientsManager = provide('ClientsManager', new ClientsManager());
