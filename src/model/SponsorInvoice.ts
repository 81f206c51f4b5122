import { belongsTo, hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { Invoice } from './Invoice';
import { InvoiceLink } from './kinds/InvoiceLink';
import { Sponsor } from './Sponsor';

export class SponsorInvoice extends record(
  'SponsorInvoice',
  'sponsorInvoices',
  {
    invoiceId: int(),
    sponsorId: int(),
  },
  InvoiceLink,
) {
  static readonly associations = {
    sponsor: belongsTo(() => Sponsor, 'sponsorId'),
    invoice: hasOne(() => Invoice, 'invoiceId'),
  };
  declare sponsor?: Sponsor;

  /** The part of the invoice that concerns one student, where the invoices of that student were loaded. */
  declare partialSum?: number;

  toStringForDaily(): string {
    return this.getDocument().describeForDaily(this.getInvoiceNumber(), `, גוף מימון, ${this.#getSponsorName()}`);
  }

  getEntryTypeString(): string {
    return this.#describeForStudent(this.getSum());
  }

  getEntryTypeStringForStudentCard(): string {
    return this.#describeForStudent(this.partialSum || this.getSum());
  }

  /** What the sponsor is billed for, the student need not pay. */
  #describeForStudent(sum: number): string {
    const kind = sum > 0 ? 'זיכוי' : 'חיוב';
    return `${kind} בגין חש' ${this.getInvoiceNumber()} מגוף מימון: ${this.#getSponsorName()}`;
  }

  #getSponsorName(): string {
    return this.sponsor?.getFormattedName() ?? '';
  }
}
