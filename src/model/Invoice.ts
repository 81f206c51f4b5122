import { hasOne } from '../data/associations';
import { float, int, text } from '../data/fields';
import { record } from '../data/Model';
import { Entry } from './Entry';
import { Receipt } from './Receipt';

export class Invoice extends record('Invoice', 'invoices', {
  entryId: int(),
  sum: float(),
  originalPrinted: int(),
  receiptId: int(),
  isZeroVat: int(),
  legacy_invoiceNumber: text(),
  legacy_invoiceAndReceiptNumber: text(),
  manualNumber: text(),
  description: text(),
}) {
  static readonly associations = {
    entry: hasOne(() => Entry, 'entryId'),
    receipt: hasOne(() => Receipt, 'receiptId'),
  };
  declare entry?: Entry;
  declare receipt?: Receipt;
}
