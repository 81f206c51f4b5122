/*
 * Creates or edits a supplier in a single form, with `PersonEditor` taking the record through
 * loading, filling, reading and saving. What is particular to suppliers is the blank last name,
 * the signed opening balance in one field, and a deletion shared with the list.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { suppliersManager } from '../../managers/SuppliersManager';
import { Supplier } from '../../model/Supplier';
import { EmailField, FieldSet, Form, NumberField, TextAreaField, TextField, ToggleField } from '../../platform/ui';
import { PersonEditor } from '../../ui/PersonEditor';
import { addressFields, phoneFields } from '../partners/contactFields';
import { supplierDeletion } from './supplierDeletion';

const { SupplierCreated, SupplierEdited } = controllerEvents;

export class SupplierEditor extends PersonEditor<Supplier> {
  static override readonly tag: string = 'supplier-editor';

  protected override build(): void {
    this.title = this.recordId ? 'ערוך ספק' : 'צור ספק';
    // The opening balance is `signed`, so a debt is typed with its minus. The activity toggle
    // carries the number 1 and not `true`, because the list sorts by subtracting these values.
    this.append(
      <Form>
        <FieldSet>
          <TextField name="firstName" label="שם" placeholder="Name" required />
          <NumberField name="idNum" label="ת.ז/ע.מ/ח.פ." placeholder="ID" />
          {addressFields()}
          <EmailField name="email" label="e-mail" placeholder="e-mail" />
          {phoneFields()}
          <TextField name="contactPerson" label="איש קשר" placeholder="Contact person" />
          <NumberField name="existingBalance" label="יתרת פתיחה" placeholder="Balance" signed />
          <TextAreaField name="comments" label="הערות" placeholder="Comments" />
          <ToggleField name="isActive" label="פעיל" value={1} />
        </FieldSet>
      </Form>,
    );
  }

  protected override initialize(): void {
    super.initialize();
    // Only a stored supplier can be deleted; a new one has the id 0 and gets no trash button.
    this.trashButtonVisible = this.recordId > 0;
  }

  protected override load() {
    // The person is loaded too, as the name and the phone numbers belong to it and `read` relies
    // on its being there.
    return this.recordId
      ? suppliersManager.loadSupplierByIdAndConfig(this.recordId, { associations: { person: {} } })
      : new Supplier();
  }

  protected override read(supplier: Supplier): void {
    super.read(supplier);
    // The form has one name field, which fills `firstName`. This must follow `super.read`, so that
    // the blank is the last word on the matter.
    supplier.person!.lastName = '';
  }

  protected override save(supplier: Supplier) {
    return suppliersManager.saveSupplier(supplier);
  }

  /**
   * Listeners get just the id and have to load the supplier themselves.
   */
  protected override completion({ id: supplierId }: Supplier, isNew: boolean) {
    return isNew ? new SupplierCreated({ supplierId }) : new SupplierEdited({ supplierId });
  }

  /**
   * Handed over as a function, not called here, so a fresh set of callbacks and a fresh event are
   * made when a deletion needs them.
   */
  protected override readonly deletion = supplierDeletion;
}
