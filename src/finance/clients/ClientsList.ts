/*
 * Lists clients with name, cell phone and activity, and offers calling, deleting, editing and the
 * card file for each. Rows come from `load`, already sorted by `sortPeople`; typing is matched
 * against what `searchTexts` returns. Tapping an action either works on the client directly or
 * passes a request event with its id.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { clientsManager } from '../../managers/ClientsManager';
import type { Client } from '../../model/Client';
import { ListScreen } from '../../ui/ListScreen';
import { activityColumn, activityOf, cellPhoneColumn, nameColumn, sortPeople } from '../../ui/people';
import { callPartner } from '../callPartner';
import { clientDeletion } from './clientDeletion';

const { ClientCardFileRequested, ClientCreationRequested, ClientEditionRequested } = controllerEvents;

export class ClientsList extends ListScreen<Client> {
  static override readonly tag: string = 'clients-list';

  protected override readonly columns = [nameColumn('45%'), cellPhoneColumn('35%'), activityColumn('20%')];
  protected override readonly searchPlaceholder = 'חפש לפי שם / טלפון / סטטוס';

  protected override build(): void {
    this.title = 'לקוחות';
    this.addButtonVisible = true;
    super.build();
  }

  protected override async load() {
    return sortPeople(await clientsManager.loadClientsByConfig({ associations: { person: {} } }));
  }

  protected override searchTexts(client: Client) {
    // The person must be there: `load` asks for that association, and without it this would throw.
    const { firstName, lastName, nickName, cellPhone } = client.person!;
    // The nickname follows the last name, so "last nick" matches but "last first" does not. The
    // phone is given as stored, without the dashes of the display.
    return [`${firstName} ${lastName} ${nickName}`, cellPhone, activityOf(client)];
  }

  protected override actions(client: Client) {
    const { id: clientId } = client;
    // Deleting goes through `deletion` below, which the editor shares.
    return [
      { text: 'התקשר', icon: 'Phone', tap: () => callPartner(client.person) },
      { text: 'מחק', icon: 'Delete', tap: () => this.delete(client) },
      { text: 'ערוך', icon: 'Pencil', tap: () => this.edit(new ClientEditionRequested({ clientId })) },
      { text: 'כרטסת', icon: 'Bill', tap: () => this.fire(new ClientCardFileRequested({ clientId })) },
    ];
  }

  protected override readonly deletion = clientDeletion;

  protected override addItem() {
    return this.edit(new ClientCreationRequested());
  }
}
