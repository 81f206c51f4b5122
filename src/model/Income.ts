/*
 * Describes money received as a calendar item, with its client, vehicle and teacher. Its invoices
 * and receipts hang on link records, which getInvoices and getReceipts unwrap for the inherited
 * MoneyItem code. Whether it is printed, how it was paid and whether it may be deleted are all
 * answered by its document, got through getDocument, so that document must be loaded first. The
 * other methods supply labels, the icon, the tap event and the rows of the detail panels.
 */
import { service } from '../core/services';
import { hasMany, hasOne } from '../data/associations';
import { float, int, text } from '../data/fields';
import { record } from '../data/Model';
import type { RecordStore } from '../platform/RecordStore';
import { Client } from './Client';
import { Entry } from './Entry';
import { IncomeInvoice } from './IncomeInvoice';
import { IncomeReceipt } from './IncomeReceipt';
import type { Invoice } from './Invoice';
import type { CalendarItem, IconDetailField, TapObject } from './kinds/CalendarItem';
import { MoneyItem } from './kinds/MoneyItem';
import type { Receipt } from './Receipt';
import { Teacher } from './Teacher';
import { Vehicle } from './Vehicle';

const ICON = 'Download';

export class Income
  extends record(
    'Income',
    'incomes',
    {
      clientId: int(),
      entryId: int(),
      description: text(),
      amount: float(1),
      incomeType: int(),
      vehicleId: int(),
      teacherId: int(),
    },
    MoneyItem,
  )
  implements CalendarItem
{
  /**
   * The arrow functions put off the lookup of each class, which matters because Income and its
   * link models import one another.
   */
  static readonly associations = {
    incomeInvoice: hasMany(() => IncomeInvoice, 'incomeId', { property: 'incomeInvoices' }),
    incomeReceipt: hasMany(() => IncomeReceipt, 'incomeId', { property: 'incomeReceipts' }),
    client: hasOne(() => Client, 'clientId', { shared: true }),
    entry: hasOne(() => Entry, 'entryId', { dataName: 'entry' }),
    vehicle: hasOne(() => Vehicle, 'vehicleId', { dataName: 'vehicle', shared: true }),
    teacher: hasOne(() => Teacher, 'teacherId', { shared: true }),
  };
  /**
   * Types only: the associations provide the values, and a real field here could cover them.
   */
  declare incomeInvoices: RecordStore<IncomeInvoice>;
  declare incomeReceipts: RecordStore<IncomeReceipt>;
  declare client?: Client;
  declare vehicle?: Vehicle;
  declare teacher?: Teacher;

  static getManager() {
    return service('IncomesManager');
  }

  getManager() {
    return Income.getManager();
  }

  /**
   * A link without its invoice gives undefined in its place, so the result has as many slots as
   * there are links.
   */
  protected getInvoices(): (Invoice | undefined)[] {
    return this.incomeInvoices.records.map(({ invoice }) => invoice);
  }

  protected getReceipts(): (Receipt | undefined)[] {
    return this.incomeReceipts.records.map(({ receipt }) => receipt);
  }

  getEntryTypeString(): string {
    return 'הכנסה';
  }

  getShortTextForCalendar(): string {
    return 'הכנסה';
  }

  getIconForCalendar(): string {
    return ICON;
  }

  /**
   * Must stay one of the values in Entry.ENTRY_TYPES; the const assertion keeps it a literal type.
   */
  getEntryTypeForColorRule() {
    return 'income' as const;
  }

  async canEntryBeCancelled(): Promise<boolean> {
    const document = this.getDocument();
    return !this.isCancelled() && !document.isPrinted() && document.hasLatestDate();
  }

  /** Neither printing nor cancelling keeps the latest document, so its number may come again. */
  canEntryBeDeleted(): Promise<boolean> {
    // FinancialDocument also says yes when the series has no latest date or when this document's
    // date equals it.
    return this.getDocument().isLatestOfSeries();
  }

  isPrinted(): boolean {
    return this.getDocument().isPrinted();
  }

  /**
   * The mark is kept on the document and not on the income. For an invoice with a receipt, both
   * get marked.
   */
  setPrinted(): void {
    this.getDocument().setPrinted();
  }

  /**
   * Turns the printed state into yes or no in Hebrew for the originalPrinted row of the new detail
   * panel.
   */
  getOriginalPrinted(): string {
    return this.isPrinted() ? 'כן' : 'לא';
  }

  getLabelTextForNewCalendar(): string {
    return 'הכ.';
  }

  getLabelTextForCalendar(): string {
    return this.getTextWithTime('הכ.');
  }

  /**
   * Without a loaded client the text is empty; there is no default name as there is for suppliers.
   */
  getClientTextForCalendar(): string {
    return this.client?.getFormattedName() ?? '';
  }

  /**
   * For an invoice-receipt this is the receipt's payments followed by the document number in
   * brackets.
   */
  getPaymentsTextForCalendar(): string {
    return this.getDocument().getPaymentsTextWithNumber();
  }

  /**
   * The client row and the tap method are given as strings, so renaming getClientTextForCalendar
   * or getObjectToFireForIncomeTap means changing them here too.
   */
  getFieldsForIconDetailPanel(): IconDetailField[] {
    const client: IconDetailField = { icon: 'Administrator', label: 'לקוח', modelField: 'clientTextForCalendar' };
    return this.listDetails(ICON, 'getObjectToFireForIncomeTap', client);
  }

  getFieldsForNewIconDetailPanel(): IconDetailField[] {
    // The shared rows come first, then two that an expense doesn't have: the printed state and the
    // payments. Their order here is the order of the list handed on.
    return [
      ...this.listNewDetails(ICON, { icon: 'Administrator', modelField: 'clientTextForCalendar' }),
      { icon: 'print', name: 'print', modelField: 'originalPrinted' },
      { icon: 'Money', modelField: 'paymentsTextForCalendar' },
    ];
  }

  getObjectToFireForIncomeTap(): TapObject {
    return { event: 'incomeTapped', recordId: this.id };
  }
}
