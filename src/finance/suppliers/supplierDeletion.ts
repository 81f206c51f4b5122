import { controllerEvents } from '../../core/events/controllerEvents';
import { suppliersManager } from '../../managers/SuppliersManager';

/** How a supplier is deleted, from the list as from the editor. */
export const supplierDeletion = () => ({
  refusal: 'לא ניתן למחוק ספק זה',
  isInUse: (id: number) => suppliersManager.isInUse(id),
  delete: (id: number) => suppliersManager.deletingSupplier(id),
  event: new controllerEvents.SupplierEdited({ supplierId: 0 }),
});
