/*
 * Shows the name of the chosen client in a read-only field, with ways to edit that client, enter a
 * new one or pick an existing one. Creating and editing share one path, which sends a request,
 * waits for the answering event and loads the client by its id. Each way ends in the `client`
 * setter, which keeps the name in step with the client.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import { clientsManager } from '../managers/ClientsManager';
import type { Client } from '../model/Client';
import { Button } from '../platform/ui/Button';
import { Component, create } from '../platform/ui/Component';
import { TextAreaField } from '../platform/ui/fields/TextField';
import { chooseFromList } from '../platform/ui/pickers/chooseOption';
import { ask } from './ask';
import { run } from './run';

const { ClientCreated, ClientCreationRequested, ClientEdited, ClientEditionRequested } = controllerEvents;

/** Who pays: one of the clients in use, or one that is entered in the client's own editor. */
export class ClientField extends Component {
  static override readonly tag: string = 'client-field';

  #client: Client | undefined;
  readonly #name = create(TextAreaField, {
    name: 'client',
    label: 'לקוח',
    readOnly: true,
    children: <Button icon="Pencil" look="plain" ariaLabel="ערוך לקוח" onTap={() => this.#edit()} />,
  });

  get client(): Client | undefined {
    return this.#client;
  }
  /**
   * Assigning the same client again after an edit is what renews the name shown. Undefined empties
   * the field.
   */
  set client(client: Client | undefined) {
    this.#client = client;
    this.#name.value = client?.getFormattedName() ?? '';
  }

  /**
   * The pencil does nothing while no client is chosen.
   */
  #edit(): void {
    const { client } = this;
    if (client) this.#open(new ClientEditionRequested({ clientId: client.id }));
  }

  #open(request: InstanceType<typeof ClientCreationRequested>): void {
    const follow = async () => {
      // Either event will do, since both carry the client's id. Without an answer the field keeps
      // what it had.
      const event = await ask(this, request, ClientCreated, ClientEdited);
      if (!event) return;
      const client = await clientsManager.loadClientByIdAndConfig(event.clientId, { associations: { person: {} } });
      // One that was deleted there is gone; one that is out of use isn't taken.
      if (!client || client.isActive) this.client = client;
    };
    void run(follow, { mask: false });
  }

  async #choose(button: Button): Promise<void> {
    const clients = await clientsManager.loadActiveClientsForPicker();
    // With no active clients the length 0 ends this before a picker opens, and the present client
    // stays, as it does when nothing is chosen.
    const chosen = clients.length && (await chooseFromList(clients, { title: 'לקוח', beside: button }));
    if (chosen) this.client = chosen;
  }

  protected override build(): void {
    this.append(
      this.#name,
      <div class="field-set-buttons">
        <Button text="לקוח חדש..." onTap={() => this.#open(new ClientCreationRequested())} />
        <Button
          text="בחר לקוח קיים..."
          onTap={(button: Button) => void run(() => this.#choose(button), { mask: false })}
        />
      </div>,
    );
  }
}
