/*
 * Tells PartnerField how to deal with suppliers: how to load, list, choose, create and edit one.
 * Creating and editing happen on other screens, and what comes back from them is an id.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { suppliersManager } from '../../managers/SuppliersManager';
import type { Supplier } from '../../model/Supplier';
import { alert, chooseFromList } from '../../platform/ui';
import { ask } from '../../ui/ask';
import type { PartnerKind } from '../partners/PartnerField';
import { isBuiltIn } from '../suppliers/builtIn';

const { SupplierCreated, SupplierCreationRequested, SupplierEdited, SupplierEditionRequested } = controllerEvents;
const person = { associations: { person: {} } };

export const supplierKind: PartnerKind<Supplier> = {
  label: 'ספק',
  newText: 'ספק חדש...',
  chooseText: 'בחר ספק קיים...',
  loadById: (id) => suppliersManager.loadSupplierByIdAndConfig(id, person),
  /** In the user's own order. */
  async loadOptions() {
    const suppliers = await suppliersManager.loadSuppliersByConfig({
      ...person,
      fields: { conditions: { isActive: { equals: 1 } } },
    });
    // Equal positions give a difference of 0, and the name decides: positions 2, 1, 1 with the
    // names A, C, B come out as B, C, A.
    return suppliers.records
      .map((value) => ({ text: value.getFormattedName(), value }))
      .sort((a, b) => a.value.orderIndex - b.value.orderIndex || (a.text < b.text ? -1 : 1));
  },
  // An empty list would leave nothing to tap, so a message replaces it and the result is no
  // choice.
  async choose(options, beside) {
    if (options.length) return chooseFromList(options, { title: 'ספק', beside });
    await alert('לא נמצאו ספקים');
    return undefined;
  },
  // Without an answering event there is no id, and the result is undefined.
  create: async (asker) => (await ask(asker, new SupplierCreationRequested(), SupplierCreated))?.supplierId,
  edit: async (asker, supplierId) =>
    (await ask(asker, new SupplierEditionRequested({ supplierId }), SupplierEdited))?.supplierId,
  isLocked: isBuiltIn,
};
