import { hasMany, hasOne } from '../data/associations';
import { float, int, text } from '../data/fields';
import { record } from '../data/Model';
import type { RecordStore } from '../platform/RecordStore';
import { Client } from './Client';
import { Entry } from './Entry';
import { IncomeInvoice } from './IncomeInvoice';
import { IncomeReceipt } from './IncomeReceipt';
import { Teacher } from './Teacher';
import { Vehicle } from './Vehicle';

export class Income extends record('Income', 'incomes', {
  clientId: int(),
  entryId: int(),
  description: text(),
  amount: float(1),
  incomeType: int(),
  vehicleId: int(),
  teacherId: int(),
}) {
  static readonly associations = {
    incomeInvoice: hasMany(() => IncomeInvoice, 'incomeId', { property: 'incomeInvoices' }),
    incomeReceipt: hasMany(() => IncomeReceipt, 'incomeId', { property: 'incomeReceipts' }),
    client: hasOne(() => Client, 'clientId', { shared: true }),
    entry: hasOne(() => Entry, 'entryId', { dataName: 'entry' }),
    vehicle: hasOne(() => Vehicle, 'vehicleId', { dataName: 'vehicle', shared: true }),
    teacher: hasOne(() => Teacher, 'teacherId', { shared: true }),
  };
  declare incomeInvoices: RecordStore<IncomeInvoice>;
  declare incomeReceipts: RecordStore<IncomeReceipt>;
  declare client?: Client;
  declare entry?: Entry;
  declare vehicle?: Vehicle;
  declare teacher?: Teacher;
}
