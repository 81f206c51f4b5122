/*
 * Edits a client together with the person it belongs to, or creates one when `recordId` is 0.
 * `build` lays out the form, `load` supplies the record, and saving goes through `clientsManager`,
 * after which an event carrying the client's id tells whether it was created or edited. The base
 * class drives these steps.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { clientsManager } from '../../managers/ClientsManager';
import { Client } from '../../model/Client';
import { EmailField, FieldSet, Form, NumberField, TextAreaField, TextField, ToggleField } from '../../platform/ui';
import { PersonEditor } from '../../ui/PersonEditor';
import { addressFields, phoneFields } from '../partners/contactFields';
import { clientDeletion } from './clientDeletion';

const { ClientCreated, ClientEdited } = controllerEvents;

export class ClientEditor extends PersonEditor<Client> {
  static override readonly tag: string = 'client-editor';

  protected override build(): void {
    this.title = this.recordId ? 'ערוך לקוח' : 'צור לקוח';
    this.append(
      <Form>
        <FieldSet>
          <TextField name="firstName" label="שם פרטי" placeholder="First Name" required />
          <TextField name="lastName" label="שם משפחה" placeholder="Last Name" />
          <NumberField name="idNum" label="ת.ז." placeholder="ID" />
          {addressFields()}
          <EmailField name="email" label="אי-מייל" placeholder="e-mail" />
          {phoneFields()}
          <TextAreaField name="comments" label="הערות" placeholder="Comments" />
          <ToggleField name="isActive" label="פעיל" value={1} />
          <ToggleField name="exemptFromVat" label='פטור ממע"מ' />
        </FieldSet>
      </Form>,
    );
  }

  protected override initialize(): void {
    super.initialize();
    // A client that isn't stored yet has nothing to delete, so the trash button needs a real id.
    this.trashButtonVisible = this.recordId > 0;
  }

  protected override load() {
    return this.recordId
      ? clientsManager.loadClientByIdAndConfig(this.recordId, { associations: { person: {} } })
      : new Client();
  }

  protected override async validate() {
    // The phone check runs only when the base check has found nothing, so the user is told of one
    // problem at a time.
    return (await super.validate()) ?? this.hasBadPhone('מספרי טלפון צריכים להכיל רק ספרות');
  }

  protected override save(client: Client) {
    return clientsManager.saveClient(client);
  }

  protected override completion({ id: clientId }: Client, isNew: boolean) {
    // `save` must have given the record its id by now, since the event for a new client carries
    // it.
    return isNew ? new ClientCreated({ clientId }) : new ClientEdited({ clientId });
  }

  protected override readonly deletion = clientDeletion;
}
