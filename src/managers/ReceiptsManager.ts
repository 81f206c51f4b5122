/*
 * Loads, saves, changes and deletes receipts of students and sponsors, and asks the server about
 * card payments. Plain queries are forwarded by name; the methods written out here add a step of
 * their own. Both kinds of save go through keepNumbers and announce the receipt once the
 * transaction is committed. A change of status takes that same path inside changeEntries, while a
 * deletion goes straight to the database from there.
 */
import { getJson } from '../core/http';
import { provide } from '../core/services';
import type { LoadConfig } from '../data/loadConfig';
import type { ReceiptsForRecords } from '../model/documentServices';
import type { Receipt } from '../model/Receipt';
import type { SponsorReceipt } from '../model/SponsorReceipt';
import { StudentReceipt } from '../model/StudentReceipt';
import type { SaveOptions } from '../model/services';
import type { RecordStore } from '../platform/RecordStore';
import { changeEntries } from './changeEntries';
import { forwarding } from './forwarding';
import { keepNumbers } from './keepNumbers';
import { Manager } from './Manager';

/** What came of a card payment on the payment page. */
export interface CardTransaction {
  /** "000" says that the payment was cleared; all others, that it was declined. */
  response: string;
  transactionConfirmCode: string;
  lastCreditDigits: string;
}

/** Nothing may be known of a payment yet, or the server didn't answer: then the card may have been charged all the same. */
export type CardAnswer = CardTransaction | 'unknown' | 'unanswered';

/** The receipts of students and sponsors. */
export class ReceiptsManager
  extends forwarding(
    Manager,
    'getAfterReceiptDate',
    'getBeforeReceiptDate',
    'getLatestReceiptDate',
    'loadAppPaymentsByTimespan',
    'loadBarterPaymentsByTimespan',
    'loadChequePaymentsByTimespan',
    'loadCreditPaymentsByTimespan',
    'loadDetailsLatestAppPayment',
    'loadDetailsLatestAppPaymentForClient',
    'loadDetailsLatestAppPaymentForStudent',
    'loadDetailsLatestChequePaymentForClient',
    'loadDetailsLatestChequePaymentForStudent',
    'loadDetailsLatestTransferPaymentForClient',
    'loadDetailsLatestTransferPaymentForStudent',
    'loadIncomeReceiptsByConfig',
    'loadReceiptByIdAndConfig',
    'loadSponsorReceiptByIdAndConfig',
    'loadSponsorReceiptsByConfig',
    'loadStudentReceiptByIdAndConfig',
    'loadStudentReceiptsByConfig',
    'saveReceipt',
    'sumMonthlyReceiptsByYear',
    'sumReceiptsByTimeSpanAndVehicles',
  )
  implements ReceiptsForRecords
{
  /** One that an invoice took over is listed with the invoice. */
  async loadEntries(config?: LoadConfig<typeof StudentReceipt>): Promise<RecordStore<StudentReceipt>> {
    // Loads first and then drops what an invoice holds, in the same store: of the receipts 4, 5
    // and 6, with 5 on an invoice, 4 and 6 remain.
    const receipts = await this.db.loadStudentReceiptsByConfig(config);
    const ids = receipts.records.map(({ receiptId }) => receiptId);
    const takenOver = new Set(await this.db.loadReceiptIdsOfInvoices(ids));
    receipts.setRecords(receipts.records.filter(({ receiptId }) => !takenOver.has(receiptId)));
    return receipts;
  }

  /**
   * This signature gives callers back the kind of receipt that they passed in.
   */
  save<R extends StudentReceipt | SponsorReceipt>(owner: R, options?: SaveOptions): Promise<R>;
  save(owner: StudentReceipt | SponsorReceipt, options?: SaveOptions): Promise<StudentReceipt | SponsorReceipt> {
    return owner instanceof StudentReceipt
      ? this.saveStudentReceipt(owner, options)
      : this.saveSponsorReceipt(owner, options);
  }

  /** The caller has its result before anyone hears of the receipt. */
  async saveStudentReceipt(
    studentReceipt: StudentReceipt,
    { db = this.db, silent }: SaveOptions = {},
  ): Promise<StudentReceipt> {
    // Chosen before the save, because a new record may no longer be phantom afterwards.
    const name = studentReceipt.phantom ? 'StudentReceiptCreated' : 'StudentReceiptEdited';
    // The write must use the database that keepNumbers passes in, not db, to belong to the same
    // piece of work.
    const saved = await keepNumbers(db, studentReceipt.getDocument(), (inside) =>
      inside.saveStudentReceipt(studentReceipt),
    );
    // The id is taken from the saved record, as a new receipt has none of its own before.
    const fields = { studentReceipt: saved, studentReceiptId: saved.id };
    // Waits for the commit of the caller's transaction, if one was passed as db, so a receipt that
    // is rolled back isn't announced.
    if (!silent) db.onCommit(() => this.postManagerEvent(name, fields));
    return saved;
  }

  /**
   * Works like saveStudentReceipt, but fires its event instead of posting it, so don't count on
   * the caller going on first.
   */
  async saveSponsorReceipt(
    sponsorReceipt: SponsorReceipt,
    { db = this.db, silent }: SaveOptions = {},
  ): Promise<SponsorReceipt> {
    const name = sponsorReceipt.phantom ? 'SponsorReceiptCreated' : 'SponsorReceiptEdited';
    const saved = await keepNumbers(db, sponsorReceipt.getDocument(), (inside) =>
      inside.saveSponsorReceipt(sponsorReceipt),
    );
    if (!silent) db.onCommit(() => this.fireManagerEvent(name, { sponsorReceipt: saved }));
    return saved;
  }

  /**
   * The save is handed over as a function, so changeEntries decides when it runs. As it is a full
   * save, the edited event follows too.
   */
  changeStatus<R extends StudentReceipt | SponsorReceipt>(owner: R, status: number): Promise<R> {
    return changeEntries([owner.getEntry()], { status }, () => this.save(owner));
  }

  deleteEntry(owner: StudentReceipt | SponsorReceipt): Promise<void> {
    // Both ids are read before changeEntries gets to work on the entry.
    const { id, entryId } = owner.getDocument();
    return changeEntries([owner.getEntry()], { isDeleted: 1 }, () => this.db.deleteReceipt(id, entryId));
  }

  loadLatestDocumentNumber(): Promise<number> {
    return this.db.loadLatestReceiptNumber();
  }

  /** Puts the receipt's number on the record. */
  async loadReceiptNumber(receipt: Receipt): Promise<Receipt> {
    // Changes the record that was passed in and returns that same one; nothing is stored.
    receipt.receiptNumber = await this.db.getReceiptNumberByReceiptId(receipt.id);
    return receipt;
  }

  /** Asks the server what came of a card payment. */
  async getTransactionResponseByGuid(guid: string): Promise<CardAnswer> {
    // Without a guid there is nothing to ask, so no request is made.
    if (!guid) return 'unknown';
    try {
      // -1 while it knows of no payment.
      const reply = await getJson<CardTransaction | -1>('reports/getTransactionResponseByGuid.php', { guid });
      if (reply === -1) return 'unknown';
      const { response, transactionConfirmCode, lastCreditDigits } = reply;
      // A reply of another shape must not pass for a declined payment. The error is caught below
      // and becomes 'unanswered': a numeric 0, for instance, isn't read as "000".
      if (typeof response !== 'string') throw new Error('The server sent something else than a payment');
      // A payment that was declined has neither.
      return {
        response,
        transactionConfirmCode: String(transactionConfirmCode ?? ''),
        lastCreditDigits: String(lastCreditDigits ?? ''),
      };
    } catch (error) {
      // A failed request and a malformed reply both end here. The caller gets an answer instead of
      // an exception, and must not take it for a refusal.
      this.logger.error('The result of a card payment is not known', error, 'ReceiptsManager');
      return 'unanswered';
    }
  }
}

export const receiptsManager = provide('ReceiptsManager', new ReceiptsManager());
