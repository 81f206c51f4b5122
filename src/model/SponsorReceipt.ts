import { belongsTo, hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { Receipt } from './Receipt';
import { Sponsor } from './Sponsor';

export class SponsorReceipt extends record('SponsorReceipt', 'sponsorReceipts', {
  receiptId: int(),
  sponsorId: int(),
}) {
  static readonly associations = {
    sponsor: belongsTo(() => Sponsor, 'sponsorId'),
    receipt: hasOne(() => Receipt, 'receiptId'),
  };
  declare sponsor?: Sponsor;
  declare receipt?: Receipt;
}
