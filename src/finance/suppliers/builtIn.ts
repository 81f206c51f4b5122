import type { Supplier } from '../../model/Supplier';
import { alert } from '../../platform/ui';
import { defaultSupplier, maker, taxOffices } from '../../schema/steps/suppliers';

const names = [maker.firstName, ...taxOffices, defaultSupplier];

/** Whether every school has this supplier, who stays as he is. */
export const isBuiltIn = ({ person }: Supplier): boolean => names.includes(person?.firstName ?? '');

/** Does something with a supplier of the school's own. */
export async function unlessBuiltIn(supplier: Supplier, act: () => unknown): Promise<void> {
  if (isBuiltIn(supplier)) await alert('פעולה חסומה', 'לא ניתן לערוך ספק זה');
  else await act();
}
