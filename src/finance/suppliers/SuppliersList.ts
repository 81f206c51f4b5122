/*
 * Lists the suppliers in an order the user can change, with those in use ahead of the others.
 * `OrderedListScreen` provides the moving; this class supplies the loading, the comparison, the
 * row menu and the saving of the order. Editing and deleting pass through `unlessBuiltIn`, so
 * built-in suppliers can be moved, called and opened on their card but not altered.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { suppliersManager } from '../../managers/SuppliersManager';
import { userInterfaceManager } from '../../managers/UserInterfaceManager';
import type { Supplier } from '../../model/Supplier';
import type { RecordStore } from '../../platform/RecordStore';
import { ActionSheet } from '../../platform/ui';
import { OrderedListScreen } from '../../ui/OrderedListScreen';
import { activityColumn, cellPhoneColumn, nameColumn } from '../../ui/people';
import { unlessBuiltIn } from './builtIn';
import { supplierDeletion } from './supplierDeletion';

const { SupplierCardFileRequested, SupplierCreationRequested, SupplierEditionRequested, SuppliersListEdited } =
  controllerEvents;

/** Whom the school pays, in the order in which expenses offer them. */
export class SuppliersList extends OrderedListScreen<Supplier> {
  static override readonly tag: string = 'suppliers-list';

  protected override readonly menu = ActionSheet;
  protected override readonly columns = [
    nameColumn('40%'),
    cellPhoneColumn('30%'),
    { title: 'איש קשר', width: '20%', field: 'contactPerson' } as const,
    activityColumn('10%'),
  ];

  protected override build(): void {
    this.title = 'ספקים';
    this.addButtonVisible = true;
    super.build();
  }

  protected override load() {
    return suppliersManager.loadSuppliersByConfig({ associations: { person: {} } });
  }

  protected override compare(a: Supplier, b: Supplier): number {
    // Activity comes first and the kept order decides within each group. For an active `a` and an
    // inactive `b` the difference is 0 - 1 = -1, so `a` goes ahead; equal values give 0, and `||`
    // passes on to the inherited comparison.
    return b.isActive - a.isActive || super.compare(a, b);
  }

  protected override actions(supplier: Supplier) {
    const { id: supplierId } = supplier;
    // A supplier without a person yields an empty list of numbers, not an error.
    const call = () => userInterfaceManager.handleCallForPhoneNumbers(supplier.person?.getPhoneNumbersAsArray() ?? []);
    const edit = () => this.edit(new SupplierEditionRequested({ supplierId }));
    // The check for built-in suppliers wraps the tap, so their menu looks the same and the refusal
    // comes as a message. The card is announced with `fire`, whereas the editor is opened through
    // `edit`.
    return [
      ...this.moves(supplier),
      { text: 'התקשר', icon: 'Phone', tap: call },
      { text: 'מחק', icon: 'Delete', tap: () => unlessBuiltIn(supplier, () => this.delete(supplier)) },
      { text: 'ערוך', icon: 'Pencil', tap: () => unlessBuiltIn(supplier, edit) },
      { text: 'כרטסת', icon: 'Bill', tap: () => this.fire(new SupplierCardFileRequested({ supplierId })) },
    ];
  }

  protected override deletion() {
    // The refusal comes after the spread so that it replaces the shared text. The rest, including
    // the event, stays as in the editor.
    return { ...supplierDeletion(), refusal: 'לא ניתן למחוק ספק זה, אשר יש לו תנועות' };
  }

  protected override addItem() {
    return this.edit(new SupplierCreationRequested());
  }

  /**
   * Takes the whole store and not just the supplier that was moved, since one move can change the
   * places of others.
   */
  protected override saveOrder(suppliers: RecordStore<Supplier>) {
    return suppliersManager.saveSuppliersStore(suppliers);
  }

  protected override completion() {
    return new SuppliersListEdited();
  }
}
