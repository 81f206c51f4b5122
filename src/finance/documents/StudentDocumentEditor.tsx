/*
 * Adds to the document editor what concerns a student: who pays, teacher and vehicle, a manual
 * number, the balance, and printing or mailing. A new document may pay for a calendar item, held
 * in `entryCompletedInvoice`. `fill` takes teacher and vehicle from it, `prepare` checks that it
 * is still to be paid and may drop it, and `save` stores it together with the document. Printing
 * and mailing work on a freshly loaded copy, so unsaved changes stay out of them.
 */
import { UserError } from '../../core/UserError';
import { database } from '../../database/Database';
import { loadStudent, StudentField } from '../../entries/StudentField';
import { TeacherAndVehicle } from '../../entries/TeacherAndVehicle';
import { changeEntries } from '../../managers/changeEntries';
import { settingsManager } from '../../managers/SettingsManager';
import { Entry } from '../../model/Entry';
import type { CalendarItem } from '../../model/kinds/CalendarItem';
import { StudentEntry } from '../../model/StudentEntry';
import { StudentInvoice } from '../../model/StudentInvoice';
import { StudentReceipt } from '../../model/StudentReceipt';
import type { ItemManager } from '../../model/services';
import { Button, confirm, create, FieldSet, TextField } from '../../platform/ui';
import { insists } from '../../ui/insists';
import {
  canMail,
  handlePrintingOrSendingEmailForStudentFinancialDocument,
  printStudentDocument,
  sendStudentDocumentViaEmail,
} from '../../ui/printOrMail';
import { confirmTotalBySetting, isWithinLimit } from './confirmTotal';
import { DocumentEditor } from './DocumentEditor';

/** What these editors need of a stored document besides itself. */
export const bookedFor = {
  vehicle: { optional: true },
  teacher: { optional: true, associations: { person: {} } },
} as const;

/** A student's receipt or invoice. Once it is stored, the user may print or mail it. */
export abstract class StudentDocumentEditor<R extends StudentReceipt | StudentInvoice> extends DocumentEditor<R> {
  static override readonly tag: string = 'student-document-editor';

  /** For a new document. */
  studentId = 0;
  /** The item that a new document pays for, which is done with that. Both are stored, or neither. */
  entryCompletedInvoice: CalendarItem | undefined;

  readonly #student = create(StudentField, { name: 'chooseStudent', disabled: true });
  readonly #course = create(TeacherAndVehicle);
  readonly #manualNumber = create(TextField, { name: 'manualNumber', label: 'מספר אסמכתא ידני', labelWidth: '50%' });
  /** For a stored document, as it is stored: not with what is being changed. */
  readonly #sending = (
    <div class="field-set-buttons" hidden>
      <Button text="הדפס" icon="print" onTap={() => this.run(() => this.#print(), { mask: false })} />
      <Button text="שלח למייל" icon="Email" onTap={() => this.run(() => this.#mail(), { mask: false })} />
    </div>
  ) as HTMLElement;

  /**
   * Class fields are set up in order, so the student, course and manual number fields have to be
   * declared above the two that use them.
   */
  protected override readonly party = this.#student;
  protected override readonly details = (
    <>
      <FieldSet>{this.#manualNumber}</FieldSet>
      {this.#course}
    </>
  );

  protected override get owners() {
    return { תלמיד: this.#student.value };
  }

  protected override confirmTotal(total: number): Promise<boolean> {
    return confirmTotalBySetting(total);
  }

  protected override build(): void {
    super.build();
    // The comment field exists in the tree only after the base's `build`, so the buttons are
    // placed afterwards, behind its field set.
    this.comment.up(FieldSet)!.after(this.#sending);
  }

  protected override initialize(): void {
    super.initialize();
    this.#student.on('change', (_field, student) => {
      // A cleared field has no balance to show, so the last one stays. The mask is off, which
      // leaves the form usable while the balance loads.
      if (student) void this.run(() => this.balance.showStudent(student.id, this.times.start), { mask: false });
    });
    // Only the line for the document's day depends on the time; the current balance needn't be
    // loaded again.
    this.times.on('timechange', () => this.run(() => this.balance.showDay(this.times.start), { mask: false }));
  }

  protected override async fill(record: R): Promise<void> {
    // A stored record brings its student along, but a new one knows just the id. Student and payer
    // are set before the base's `fill`, which hands the payments their receipt.
    if (record.phantom) {
      record.student = await loadStudent(this.studentId);
      const name = record.student?.getFormattedName() ?? '';
      this.payments.payer = { kind: 'student', id: this.studentId, name };
      // Evaluated when a charge is about to be made, so it sees the total of that moment.
      this.payments.mayCharge = () => isWithinLimit(this.payments.total);
    }
    await super.fill(record);
    const { student } = record;
    this.#student.value = student ?? null;
    // A new document is bound to the student it was opened for; on a stored one another can be
    // chosen.
    this.#student.disabled = record.phantom;
    this.#sending.hidden = record.phantom;
    if (!record.phantom) {
      this.#manualNumber.value = record.getDocument().manualNumber;
      // Returning here keeps the defaults below from replacing what a stored document has.
      await this.#course.assign(record);
      return;
    }
    this.description.value = settingsManager.getUserSetting('invoiceDescription');
    const file = student?.getActualStudentFile();
    // A student without a file gets 0 for both ids.
    const { defaultTeacherId: teacherId = 0, defaultVehicleId: vehicleId = 0, teacher, vehicle } = file ?? {};
    const paid = this.entryCompletedInvoice?.getStudentEntry?.();
    // Whoever gave a lesson has earned what pays for it, whomever the student learns with otherwise.
    const isGiven = paid?.teacherId && paid.vehicleId;
    // The item's teacher and vehicle count only if both ids are set. With teacher 3 but vehicle 0,
    // the defaults of the student's file are used for both.
    await this.#course.assign(isGiven ? paid : { teacherId, vehicleId, teacher, vehicle });
  }

  /** What was done above it may have moved the balance. */
  protected override async offerAnew(): Promise<void> {
    await super.offerAnew();
    const { value: student } = this.#student;
    if (student) await this.balance.showStudent(student.id, this.times.start);
  }

  protected override async validate() {
    // Waits for what the course fields still have under way, so that the checks see its outcome.
    await this.#course.following;
    return super.validate();
  }

  /**
   * An item that was cancelled, given to another student or paid meanwhile isn't done by this payment. The document can
   * still be stored without it: a card may have paid already.
   */
  protected override async prepare(record: R): Promise<boolean> {
    // Items without a student entry have nothing to compare and skip the check, as do stored
    // documents.
    const paid = record.phantom ? this.entryCompletedInvoice?.getStudentEntry?.() : undefined;
    if (paid && !(await this.#isStillToPay(paid))) {
      const warning = 'הרשומה לתשלום בוטלה, הועברה או שולמה בינתיים. התשלום יישמר בלעדיה';
      if (!(await insists(warning, ['חזור', 'המשך']))) return false;
      // Clearing the item makes `save` store the document alone. This question comes before the
      // base's `prepare`, so going back leaves the payments unsettled.
      this.entryCompletedInvoice = undefined;
    }
    return super.prepare(record);
  }

  async #isStillToPay({ id, studentFileId, studentInvoiceId }: StudentEntry): Promise<boolean> {
    // Read anew from the database, because the item held here may be older than what is stored.
    const stored = await database.loadRecordByIdAndConfig(id, StudentEntry, { associations: { entry: {} } });
    if (!stored || stored.getEntry().isCancelledOrCancelledCharged()) return false;
    // An item that had no invoice when opened passes if it still has 0 and fails if 7 is stored
    // now. One that already had invoice 7 passes with 7 or 0.
    return stored.studentFileId === studentFileId && [0, studentInvoiceId].includes(stored.studentInvoiceId);
  }

  protected override read(record: R): void {
    super.read(record);
    const { teacherId, vehicleId } = this.#course;
    record.setData({ teacherId, vehicleId, studentId: this.#student.value!.id });
    // An invoice that is a receipt as well gets the same manual number on both documents.
    for (const document of [record.getDocument(), record.getReceipt()]) {
      if (document) document.manualNumber = this.#manualNumber.value;
    }
  }

  protected override async save(record: R): Promise<void> {
    const manager: ItemManager = record.getManager();
    // A stored document never touches the item again, even if one was passed in.
    const item = record.phantom ? this.entryCompletedInvoice : undefined;
    if (!item) {
      await manager.save(record);
      return;
    }
    // Status, document and item change together, with all the storing done inside one transaction.
    await changeEntries([item.getEntry()], { status: Entry.STATUS_COMPLETE }, () =>
      database.transaction(async (db) => {
        // Comes first, because the item is then linked to the id that this save gives to the
        // record.
        await manager.save(record, { db });
        const studentEntry = item.getStudentEntry?.();
        if (studentEntry && record instanceof StudentInvoice) {
          const { studentInvoiceId } = studentEntry;
          // The old id is taken before the assignment below. If the transaction is undone, the
          // object in memory gets it back and doesn't point to an invoice that was not stored.
          db.onUndo(() => Object.assign(studentEntry, { studentInvoiceId }));
          studentEntry.studentInvoiceId = record.id;
        }
        // Uses the same `db` as the document, which puts both writes in the transaction.
        await item.getManager().save(item, { db });
      }),
    );
  }

  protected override async conclude(record: R): Promise<void> {
    // Passes the id and class instead of the record itself; the screen completes only after the
    // user is through with printing or mailing.
    await handlePrintingOrSendingEmailForStudentFinancialDocument(
      record.id,
      record instanceof StudentInvoice ? StudentInvoice : StudentReceipt,
    );
    this.complete();
  }

  async #print(): Promise<void> {
    if (await confirm('הדפסה', 'האם להדפיס?')) await this.#send(printStudentDocument);
  }

  async #mail(): Promise<void> {
    // Whether mailing is possible is settled first, so nothing is loaded in vain.
    if (await canMail()) await this.#send(sendStudentDocumentViaEmail);
  }

  /** A save that failed has left what was typed in the payments of the editor's own record. */
  async #send(send: (document: R) => Promise<boolean>): Promise<void> {
    // `load` builds a separate object from what is stored. A document that was deleted or
    // cancelled meanwhile ends in a message to the user.
    const stored = await this.load();
    if (!stored || stored.isCancelled()) throw new UserError('המסמך בוטל או נמחק');
    // The copy is what was sent, so the editor's own record is marked too, and only if sending
    // succeeded.
    if (await send(stored)) this.record!.setPrinted();
  }
}
