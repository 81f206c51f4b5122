/*
 * Stores, numbers and dates invoices, choosing the series by two flags. Students' invoices go
 * through `#store`, which has `keepNumbers` run the write and announces the result on commit;
 * those of sponsors and clients have only their document saved, without an event from here. Status
 * changes and deletions are set in memory by `changeEntries` before anything is written, and the
 * later steps rely on that.
 */
import { provide } from '../core/services';
import type { LoadConfig } from '../data/loadConfig';
import type { Database } from '../database/Database';
import type { ClientInvoice } from '../model/ClientInvoice';
import type { InvoicesForRecords } from '../model/documentServices';
import type { SponsorInvoice } from '../model/SponsorInvoice';
import { StudentInvoice } from '../model/StudentInvoice';
import type { SaveOptions } from '../model/services';
import type { RecordStore } from '../platform/RecordStore';
import { changeEntries } from './changeEntries';
import { forwarding } from './forwarding';
import { keepNumbers } from './keepNumbers';
import { Manager } from './Manager';

/**
 * The three share access to their document, entry and receipt, but only `StudentInvoice` has its
 * own way of being saved.
 */
type InvoiceOwner = StudentInvoice | SponsorInvoice | ClientInvoice;

/**
 * Invoices and invoice-receipts of students, sponsors and clients. Invoice-receipts have one series of numbers and
 * dates, invoices a second and credit invoices a third.
 */
export class InvoicesManager
  extends forwarding(
    Manager,
    'getAfterInvoiceAndReceiptDate',
    'getAfterInvoiceDate',
    'getBeforeInvoiceAndReceiptDate',
    'getBeforeInvoiceDate',
    'getInvoiceAndReceiptNumberByInvoiceId',
    'getInvoiceCreditNumberByInvoiceId',
    'getInvoiceNumberByInvoiceId',
    'getLatestInvoiceAndReceiptDate',
    'getLatestInvoiceDate',
    'loadClientInvoiceByIdAndConfig',
    'loadClientInvoicesByConfig',
    'loadIncomeInvoicesByConfig',
    'loadInvoiceByIdAndConfig',
    'loadSponsorInvoiceByIdAndConfig',
    'loadSponsorInvoicesByConfig',
    'loadSponsorInvoicesByStudentId',
    'loadStudentInvoiceByIdAndConfig',
    'loadStudentInvoicesByConfig',
    'saveClientInvoice',
    'setInvoicesLikePrinted',
    'setStudentInvoiceStudentReceiptId',
    'sumMonthlyInvoicesByYearFilterVehicle',
    'sumStudentsInvoicesByTimeSpanAndVehicles',
  )
  implements InvoicesForRecords
{
  /**
   * Lists students' invoices only; those of sponsors and clients have their own forwarded loaders.
   */
  loadEntries(config?: LoadConfig<typeof StudentInvoice>): Promise<RecordStore<StudentInvoice>> {
    return this.db.loadStudentInvoicesByConfig(config);
  }

  /** Of a sponsor's or client's invoice, the document alone is written: whom it is for doesn't change. */
  async save<O extends InvoiceOwner>(owner: O, options?: SaveOptions): Promise<O> {
    // `options` is passed whole here, while the other branch uses only its `db`, since it has no
    // event to silence.
    if (owner instanceof StudentInvoice) await this.saveStudentInvoice(owner, options);
    else await owner.getDocument().saveIncludingHasOneAssociations(options?.db);
    return owner;
  }

  /** Silent when an entry is invoiced, which is saved next and announced. */
  saveStudentInvoice(studentInvoice: StudentInvoice, options?: SaveOptions): Promise<StudentInvoice> {
    // The write takes the `db` that it is handed, so that it runs where `keepNumbers` wants it.
    return this.#store(studentInvoice, (db) => db.saveStudentInvoice(studentInvoice), options);
  }

  async #store(
    studentInvoice: StudentInvoice,
    write: (db: Database) => Promise<StudentInvoice>,
    { db = this.db, silent }: SaveOptions = {},
  ): Promise<StudentInvoice> {
    // Must be read before the write, which makes a new invoice a stored one.
    const name = studentInvoice.phantom ? 'StudentInvoiceCreated' : 'StudentInvoiceEdited';
    // Unlike for incomes, stored invoices pass through `keepNumbers` too, and not just new ones.
    const saved = await keepNumbers(db, studentInvoice.getDocument(), write);
    const fields = { studentInvoice: saved, studentInvoiceId: saved.id };
    // With `silent` the caller still gets the saved invoice, but no event follows.
    if (!silent) db.onCommit(() => this.fireManagerEvent(name, fields));
    return saved;
  }

  /** The receipt of an invoice-receipt goes along, held by the record or not. */
  async changeStatus<O extends InvoiceOwner>(owner: O, status: number): Promise<O> {
    // An invoice without a receipt puts undefined into this list, which `changeEntries` has to
    // accept.
    await changeEntries([owner.getEntry(), owner.getReceipt()?.entry], { status }, async () => {
      // A sponsor's or client's invoice needs no more than its document saved, as the new status
      // is already on its entry.
      if (!(owner instanceof StudentInvoice)) return this.save(owner);
      return this.#store(owner, async (db) => {
        // Uses `invoiceId`, the id of the document, whereas the next step needs the id of the
        // student's invoice.
        await db.changeStatusReceiptOfInvoice(owner.invoiceId, status);
        // Reads the status that `changeEntries` has just set, so it answers for the new status and
        // not the old one. Entries lose their payment only on cancelling.
        if (owner.isCancelled()) await db.unpayEntriesOfInvoice(owner.id);
        return db.saveStudentInvoice(owner);
      });
    });
    // The callback's results differ by kind, so the owner itself is returned, with its type kept.
    return owner;
  }

  deleteEntry(studentInvoice: StudentInvoice): Promise<void> {
    // The receipt's entry is marked as well, so both agree in memory while the database deletes by
    // the invoice's id.
    const entries = [studentInvoice.getEntry(), studentInvoice.getReceipt()?.entry];
    return changeEntries(entries, { isDeleted: 1 }, () => this.db.deleteStudentInvoice(studentInvoice.id));
  }

  /**
   * For an invoice-receipt `isCredit` plays no part, as that series is not split by credit. The
   * flags stand in the opposite order to the date methods below, and being both booleans, a swap
   * would compile.
   */
  loadLatestDocumentNumber(isCredit: boolean, isInvoiceAndReceipt: boolean): Promise<number> {
    return isInvoiceAndReceipt
      ? this.db.loadLatestInvoiceAndReceiptNumber()
      : this.db.loadLatestInvoiceNumber(isCredit);
  }

  /**
   * Undefined means that the series has no document yet.
   */
  getLatestDocumentDate(isInvoiceAndReceipt: boolean, isCredit: boolean): Promise<Date | undefined> {
    return isInvoiceAndReceipt ? this.db.getLatestInvoiceAndReceiptDate() : this.db.getLatestInvoiceDate(isCredit);
  }

  /** The date of the document before one that begins at `start`, in whole seconds. */
  getBeforeDocumentDate(start: number, isInvoiceAndReceipt: boolean, isCredit: boolean): Promise<Date | undefined> {
    // `isCredit` is left out for invoice-receipts: with both flags true, the date comes from the
    // invoice-receipts.
    return isInvoiceAndReceipt
      ? this.db.getBeforeInvoiceAndReceiptDate(start)
      : this.db.getBeforeInvoiceDate(start, isCredit);
  }

  /**
   * The counterpart for the document that follows `start`; together the two give the limits
   * between which a document's date keeps the series in order.
   */
  getAfterDocumentDate(start: number, isInvoiceAndReceipt: boolean, isCredit: boolean): Promise<Date | undefined> {
    return isInvoiceAndReceipt
      ? this.db.getAfterInvoiceAndReceiptDate(start)
      : this.db.getAfterInvoiceDate(start, isCredit);
  }
}

export const invoicesManager = provide('InvoicesManager', new InvoicesManager());
