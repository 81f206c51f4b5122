/*
 * Links a receipt to its sponsor and words the pair for display. The wording for the day comes
 * from the receipt itself, to which the link adds the sponsor's name.
 */
import { belongsTo, hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { DocumentLink } from './kinds/DocumentLink';
import { loaded } from './kinds/EntryItem';
import { Receipt } from './Receipt';
import { Sponsor } from './Sponsor';

export class SponsorReceipt extends record(
  'SponsorReceipt',
  'sponsorReceipts',
  {
    receiptId: int(),
    sponsorId: int(),
  },
  DocumentLink,
) {
  static readonly associations = {
    sponsor: belongsTo(() => Sponsor, 'sponsorId'),
    receipt: hasOne(() => Receipt, 'receiptId'),
  };
  declare sponsor?: Sponsor;
  declare receipt?: Receipt;

  getDocument(): Receipt {
    return loaded(this, this.receipt, 'receipt');
  }

  getShortEntryTypeString(): string {
    return 'קב';
  }

  getEntryTypeString(): string {
    return 'קבלה';
  }

  getEntryTypeStringForStudentCard(): string {
    return this.getEntryTypeString();
  }

  toStringForDaily(): string {
    // The name lands between number and sum: receipt 12 over 150₪ reads as number 12, the sponsor,
    // then 150₪.
    return this.getDocument().describeForDaily(`, ${this.sponsor?.getFormattedName() ?? ''}`);
  }
}
