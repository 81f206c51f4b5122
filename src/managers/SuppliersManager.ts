/*
 * Passes questions and changes about suppliers on to the database and keeps no records of its own,
 * so there is nothing here to bring up to date after a change.
 */
import type { Supplier } from '../model/Supplier';
import { forwarding } from './forwarding';
import { Manager } from './Manager';

/** Whom the school pays. */
export class SuppliersManager extends forwarding(
  Manager,
  'deletingSupplier',
  'loadSupplierByIdAndConfig',
  'loadSuppliersByConfig',
  'saveSupplier',
  'saveSuppliersStore',
) {
  async isInUse(supplierId: number): Promise<boolean> {
    // One expense is enough: a result of 1 gives true, 0 gives false.
    return (await this.db.existingSupplierInExpense(supplierId)) > 0;
  }

  transferExpenses(from: Supplier, to: Supplier): Promise<void> {
    return this.db.transferExpensesBySupplier(from, to);
  }

  /** Over all dates when none is given. */
  loadBalanceByDate(supplierId: number, date?: Date): Promise<number> {
    return this.db.loadSupplierBalanceByDate(supplierId, date ?? null);
  }
}

export const suppliersManager = new SuppliersManager();
