/*
 * Names the client an invoice is for: the link holds just the two ids, and the behaviour it shares
 * with other links comes from InvoiceLink.
 */
import { belongsTo, hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { Client } from './Client';
import { Invoice } from './Invoice';
import { InvoiceLink } from './kinds/InvoiceLink';

export class ClientInvoice extends record(
  'ClientInvoice',
  'clientInvoices',
  {
    invoiceId: int(),
    clientId: int(),
  },
  InvoiceLink,
) {
  static readonly associations = {
    client: belongsTo(() => Client, 'clientId'),
    invoice: hasOne(() => Invoice, 'invoiceId'),
  };
  declare client?: Client;
}
