/*
 * Keeps the sponsors in memory for lists and pickers, and passes their changes and invoices on to
 * the database. The store is empty until prepare has filled it; after that the getters answer from
 * it without a query. Saving and deleting go to the database first and touch the store only once
 * that has succeeded, so a failed write leaves the lists as they were. Invoices are not held here:
 * others learn of a new one by an event.
 */
import { getDataForSelectFromStore, type SelectOption } from '../core/selectOptions';
import type { Sponsor } from '../model/Sponsor';
import type { SponsorInvoice } from '../model/SponsorInvoice';
import { RecordStore } from '../platform/RecordStore';
import { forwarding } from './forwarding';
import { keepNumbers } from './keepNumbers';
import { Manager } from './Manager';
import { patchStore } from './patchStore';

/** Bodies that pay for students. */
export class SponsorsManager extends forwarding(
  Manager,
  'loadSponsorBalanceById',
  'loadSponsorByIdAndConfig',
  'loadSponsorInvoicesByConfig',
  'loadSponsorReceiptsByConfig',
  'loadSponsorsByConfig',
  'loadStudentEntriesBySponsorUpToDate',
  'loadStudentFileAgreementsBySponsor',
  'sumSponsorInvoicesByTimeSpanAndVehicles',
  'sumSponsorReceiptsByTimeSpanAndVehicles',
) {
  #sponsors = new RecordStore<Sponsor>();

  protected override async prepare(): Promise<void> {
    // The person is loaded along because the picker's label is read from it.
    this.#sponsors = await this.db.loadSponsorsByConfig({ associations: { person: {} } });
  }

  getAllSponsors(): RecordStore<Sponsor> {
    return this.#sponsors;
  }

  getAllSponsorsForSelectField(): SelectOption[] {
    const sponsors = getDataForSelectFromStore(this.#sponsors, (sponsor) => sponsor.getFormattedName());
    // The choice of no sponsor has the value 0, so the field holds a number in either case.
    return [{ text: '(ללא)', value: 0 }, ...sponsors];
  }

  getAllSponsorsForPicker(): SelectOption<Sponsor>[] {
    return getDataForSelectFromStore(this.#sponsors, ({ person }) => person?.firstName, true);
  }

  async saveSponsor(sponsor: Sponsor): Promise<Sponsor> {
    const saved = await this.db.saveSponsor(sponsor);
    // The record that the database returned goes into the store, not the one passed in.
    this.#sponsors.add(saved);
    return saved;
  }

  async isInUse(sponsorId: number): Promise<boolean> {
    return !(await this.db.ifCanDeleteSponsor(sponsorId)).length;
  }

  async deleteSponsor(sponsorId: number): Promise<void> {
    await this.db.deleteSponsor(sponsorId);
    patchStore(this.#sponsors, sponsorId, undefined);
  }

  /** Bills the sponsor for entries and agreements of its students. */
  async createAndSaveSponsorInvoice(
    sponsorInvoice: SponsorInvoice,
    studentEntryIds: readonly number[],
    studentFileAgreementIds: readonly number[],
  ): Promise<SponsorInvoice> {
    // The callback must save through the `db` it is handed, not through `this.db`.
    const saved = await keepNumbers(this.db, sponsorInvoice.getDocument(), (db) =>
      db.createAndSaveSponsorInvoice(sponsorInvoice, studentEntryIds, studentFileAgreementIds),
    );
    // Fired only after the save has resolved; if it fails, no event goes out.
    this.fireManagerEvent('SponsorInvoiceCreated', { sponsorInvoice: saved, sponsorInvoiceId: saved.id });
    return saved;
  }

  cancelInvoice(invoiceId: number): Promise<void> {
    return this.db.cancelSponsorInvoice(invoiceId);
  }
}

export const sponsorsManager = new SponsorsManager();
