/*
 * Describes money spent as a calendar item, with its supplier, type, vehicle and teacher. The
 * invoices and receipts hang on link records, which getInvoices and getReceipts unwrap for the
 * inherited MoneyItem code. The remaining methods supply the expense's own labels, icon and tap
 * event, and hand the supplier row to the inherited methods that build the detail panels. An
 * expense can't be cancelled, only deleted.
 */
import { service } from '../core/services';
import { hasMany, hasOne } from '../data/associations';
import { float, int } from '../data/fields';
import { record } from '../data/Model';
import type { RecordStore } from '../platform/RecordStore';
import { Entry } from './Entry';
import { ExpenseInvoice } from './ExpenseInvoice';
import { ExpenseReceipt } from './ExpenseReceipt';
import { ExpenseType } from './ExpenseType';
import type { Invoice } from './Invoice';
import type { CalendarItem, IconDetailField, TapObject } from './kinds/CalendarItem';
import { MoneyItem } from './kinds/MoneyItem';
import type { Receipt } from './Receipt';
import { Supplier } from './Supplier';
import { Teacher } from './Teacher';
import { Vehicle } from './Vehicle';

const ICON = 'Upload';

export class Expense
  extends record(
    'Expense',
    'expenses',
    {
      entryId: int(),
      supplierId: int(),
      amount: float(1),
      expenseTypeId: int(),
      vehicleId: int(),
      expenseEssence: int(),
      teacherId: int(),
    },
    MoneyItem,
  )
  implements CalendarItem
{
  /**
   * Each target sits in an arrow function because these models import one another: Expense and
   * ExpenseInvoice each need the other, and the class is looked up only when the arrow runs. The
   * property names must match the stores declared below.
   */
  static readonly associations = {
    expenseInvoice: hasMany(() => ExpenseInvoice, 'expenseId', { property: 'expenseInvoices' }),
    expenseReceipt: hasMany(() => ExpenseReceipt, 'expenseId', { property: 'expenseReceipts' }),
    entry: hasOne(() => Entry, 'entryId', { dataName: 'entry' }),
    supplier: hasOne(() => Supplier, 'supplierId', { dataName: 'supplier', shared: true }),
    expenseType: hasOne(() => ExpenseType, 'expenseTypeId', { dataName: 'expenseType', shared: true }),
    vehicle: hasOne(() => Vehicle, 'vehicleId', { dataName: 'vehicle', shared: true }),
    teacher: hasOne(() => Teacher, 'teacherId', { shared: true }),
  };
  /**
   * With declare these lines only give types. A real field would be created on each instance and
   * could cover what the associations provide.
   */
  declare expenseInvoices: RecordStore<ExpenseInvoice>;
  declare expenseReceipts: RecordStore<ExpenseReceipt>;
  declare supplier?: Supplier;
  declare expenseType?: ExpenseType;
  declare vehicle?: Vehicle;
  declare teacher?: Teacher;

  static getManager() {
    return service('ExpensesManager');
  }

  getManager() {
    return Expense.getManager();
  }

  /**
   * Keeps one slot for each link record; a link whose invoice is not there gives undefined, so
   * callers must allow for gaps.
   */
  protected getInvoices(): (Invoice | undefined)[] {
    return this.expenseInvoices.records.map(({ invoice }) => invoice);
  }

  protected getReceipts(): (Receipt | undefined)[] {
    return this.expenseReceipts.records.map(({ receipt }) => receipt);
  }

  getShortTextForCalendar(): string {
    return 'הוצאה';
  }

  getIconForCalendar(): string {
    return ICON;
  }

  /**
   * The const assertion keeps the literal type, so the compiler can match it against EntryTypeName
   * instead of seeing any string.
   */
  getEntryTypeForColorRule() {
    return 'expense' as const;
  }

  /** The document is the supplier's. */
  async canEntryBeCancelled(): Promise<boolean> {
    return false;
  }

  /**
   * Needs no look at printing or series, unlike an income, whose document belongs to a numbered
   * series.
   */
  async canEntryBeDeleted(): Promise<boolean> {
    return true;
  }

  getLabelTextForNewCalendar(): string {
    return 'הו.';
  }

  getLabelTextForCalendar(): string {
    return this.getTextWithTime('הוצ.');
  }

  getSupplierTextForCalendar(): string {
    // An id of 0 or below stands for the default supplier and shows its fixed label. A positive id
    // without a loaded supplier gives an empty text, so the two cases stay distinct.
    return this.supplierId > 0 ? (this.supplier?.getFormattedName() ?? '') : 'ספק ברירת מחדל';
  }

  /**
   * The supplier row and the tap method are passed by name as strings: supplierTextForCalendar
   * goes with getSupplierTextForCalendar, and getObjectToFireForExpenseTap must exist under
   * exactly that name.
   */
  getFieldsForIconDetailPanel(): IconDetailField[] {
    const supplier: IconDetailField = { icon: 'Administrator', label: 'ספק', modelField: 'supplierTextForCalendar' };
    return this.listDetails(ICON, 'getObjectToFireForExpenseTap', supplier);
  }

  getFieldsForNewIconDetailPanel(): IconDetailField[] {
    return this.listNewDetails(ICON, { icon: 'Administrator', modelField: 'supplierTextForCalendar' });
  }

  /**
   * Carries only the id, so whoever handles the event has to find the expense by it.
   */
  getObjectToFireForExpenseTap(): TapObject {
    return { event: 'expenseTapped', recordId: this.id };
  }
}
