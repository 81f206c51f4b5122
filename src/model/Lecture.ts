import { hasOne } from '../data/associations';
import { float, int, text } from '../data/fields';
import { record } from '../data/Model';
import { Client } from './Client';
import { ClientInvoice } from './ClientInvoice';
import { Entry } from './Entry';
import { Income } from './Income';

/** A paid talk for a client. Once billed, `incomeId` names the income of the client's invoice. */
export class Lecture extends record('Lecture', 'lectures', {
  entryId: int(),
  teacherId: int(),
  clientId: int(),
  incomeId: int(),
  sum: float(),
  subject: text(),
  clientInvoiceId: int(),
}) {
  static readonly associations = {
    entry: hasOne(() => Entry, 'entryId'),
    client: hasOne(() => Client, 'clientId', { shared: true }),
    clientInvoice: hasOne(() => ClientInvoice, 'clientInvoiceId', { shared: true }),
    income: hasOne(() => Income, 'incomeId', { shared: true }),
  };
  declare entry?: Entry;
  declare client?: Client;
  declare clientInvoice?: ClientInvoice;
  declare income?: Income;
}
