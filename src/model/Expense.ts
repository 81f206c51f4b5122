import { hasMany, hasOne } from '../data/associations';
import { float, int } from '../data/fields';
import { record } from '../data/Model';
import type { RecordStore } from '../platform/RecordStore';
import { Entry } from './Entry';
import { ExpenseInvoice } from './ExpenseInvoice';
import { ExpenseReceipt } from './ExpenseReceipt';
import { ExpenseType } from './ExpenseType';
import { Supplier } from './Supplier';
import { Teacher } from './Teacher';
import { Vehicle } from './Vehicle';

export class Expense extends record('Expense', 'expenses', {
  entryId: int(),
  supplierId: int(),
  amount: float(1),
  expenseTypeId: int(),
  vehicleId: int(),
  expenseEssence: int(),
  teacherId: int(),
}) {
  static readonly associations = {
    expenseInvoice: hasMany(() => ExpenseInvoice, 'expenseId', { property: 'expenseInvoices' }),
    expenseReceipt: hasMany(() => ExpenseReceipt, 'expenseId', { property: 'expenseReceipts' }),
    entry: hasOne(() => Entry, 'entryId', { dataName: 'entry' }),
    supplier: hasOne(() => Supplier, 'supplierId', { dataName: 'supplier', shared: true }),
    expenseType: hasOne(() => ExpenseType, 'expenseTypeId', { dataName: 'expenseType', shared: true }),
    vehicle: hasOne(() => Vehicle, 'vehicleId', { dataName: 'vehicle', shared: true }),
    teacher: hasOne(() => Teacher, 'teacherId', { shared: true }),
  };
  declare expenseInvoices: RecordStore<ExpenseInvoice>;
  declare expenseReceipts: RecordStore<ExpenseReceipt>;
  declare entry?: Entry;
  declare supplier?: Supplier;
  declare expenseType?: ExpenseType;
  declare vehicle?: Vehicle;
  declare teacher?: Teacher;
}
