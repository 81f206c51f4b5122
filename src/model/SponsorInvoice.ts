import { belongsTo, hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { Invoice } from './Invoice';
import { Sponsor } from './Sponsor';

export class SponsorInvoice extends record('SponsorInvoice', 'sponsorInvoices', {
  invoiceId: int(),
  sponsorId: int(),
}) {
  static readonly associations = {
    sponsor: belongsTo(() => Sponsor, 'sponsorId'),
    invoice: hasOne(() => Invoice, 'invoiceId'),
  };
  declare sponsor?: Sponsor;
  declare invoice?: Invoice;
}
