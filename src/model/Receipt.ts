import { hasMany, hasOne } from '../data/associations';
import { float, int, text } from '../data/fields';
import { record } from '../data/Model';
import type { RecordStore } from '../platform/RecordStore';
import { AppPayment } from './AppPayment';
import { BarterPayment } from './BarterPayment';
import { CashPayment } from './CashPayment';
import { ChequePayment } from './ChequePayment';
import { CreditPayment } from './CreditPayment';
import { Entry } from './Entry';
import { TransferPayment } from './TransferPayment';

export class Receipt extends record('Receipt', 'receipts', {
  entryId: int(),
  originalPrinted: int(),
  readonly_sum: float(),
  legacy_receiptNumber: text(),
  manualNumber: text(),
  description: text(),
}) {
  static readonly associations = {
    entry: hasOne(() => Entry, 'entryId'),
    cashPayment: hasMany(() => CashPayment, 'receiptId', { property: 'cashpayments' }),
    creditPayment: hasMany(() => CreditPayment, 'receiptId', { property: 'creditpayments' }),
    transferPayment: hasMany(() => TransferPayment, 'receiptId', { property: 'transferpayments' }),
    chequePayment: hasMany(() => ChequePayment, 'receiptId', { property: 'chequepayments' }),
    appPayment: hasMany(() => AppPayment, 'receiptId', { property: 'apppayments' }),
    barterPayment: hasMany(() => BarterPayment, 'receiptId', { property: 'barterpayments' }),
  };
  declare entry?: Entry;
  declare cashpayments: RecordStore<CashPayment>;
  declare creditpayments: RecordStore<CreditPayment>;
  declare transferpayments: RecordStore<TransferPayment>;
  declare chequepayments: RecordStore<ChequePayment>;
  declare apppayments: RecordStore<AppPayment>;
  declare barterpayments: RecordStore<BarterPayment>;
}
