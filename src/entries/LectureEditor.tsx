/*
 * Builds the form in which a lecture is created or edited. load() supplies either a new lecture
 * around a reserved entry or the stored one with its client and invoice, fill() copies it into the
 * fields, and read() copies the fields back. Both let the base class handle its part first.
 * Teacher, times and comment come from that base class, so subject, client and sum are what this
 * class adds.
 */
import { lecturesManager } from '../managers/LecturesManager';
import { Entry } from '../model/Entry';
import type { Invoice } from '../model/Invoice';
import { Lecture } from '../model/Lecture';
import { create, DateTimePickerField, FieldSet, TextField } from '../platform/ui';
import { ClientField } from '../ui/ClientField';
import { PriceField } from './PriceField';
import { TeacherSlotEditor } from './TeacherSlotEditor';

const person = { associations: { person: {} } };

/** What a teacher gives to a client, who pays for it by an invoice over several lectures. */
export class LectureEditor extends TeacherSlotEditor<Lecture> {
  static override readonly tag: string = 'lecture-editor';

  readonly #subject = create(TextField, { name: 'subject', label: 'נושא' });
  readonly #client = create(ClientField);
  readonly #topic = create(FieldSet, { children: [this.#subject, this.#client] });
  readonly #sum = create(PriceField, { name: 'sum', label: 'סכום', value: 0 });

  protected override build(): void {
    this.title = 'הרצאה';
    super.build();
  }

  protected override buildFields() {
    return (
      <>
        {this.#topic}
        {this.teacher}
        <FieldSet>{this.#sum}</FieldSet>
        {this.times}
        <FieldSet>{this.comment}</FieldSet>
      </>
    );
  }

  protected override load() {
    if (!this.recordId) {
      const lecture = new Lecture();
      lecture.entry = new Entry({ status: Entry.STATUS_RESERVATION });
      return lecture;
    }
    const invoice = { associations: { entry: {} }, custom: { loadInvoiceNumber: true } };
    return lecturesManager.loadEntryById(this.recordId, {
      associations: {
        entry: {},
        client: { ...person, optional: true },
        income: { optional: true, associations: { incomeInvoice: { associations: { invoice } } } },
      },
    });
  }

  protected override async fill(lecture: Lecture): Promise<void> {
    await super.fill(lecture);
    this.#subject.value = lecture.subject;
    this.#client.client = lecture.client;
    this.#sum.value = lecture.sum;
    const entry = lecture.getEntry();
    const isSettled = entry.isComplete() || entry.isCancelledOrCancelledCharged();
    // A complete or cancelled entry locks subject, client, sum and times. Teacher and comment are
    // not locked by this loop.
    for (const field of [this.#topic, this.#sum, this.times]) field.disabled = isSettled;
    const invoice = lecture.getInvoice();
    // The invoice block cannot be part of buildFields(), because whether there is an invoice is
    // known only once the lecture is loaded.
    if (invoice) this.#showInvoice(invoice);
  }

  #showInvoice(invoice: Invoice): void {
    const details = (
      <FieldSet title="פרטי חשבונית שהוצאה" disabled>
        <DateTimePickerField label="תאריך" dateFormat="d/m/y" value={invoice.getStartDate()} />
        <TextField label="מספר חשבונית" value={invoice.getDocumentNumber()} />
        <TextField label="מספר מסמך ידני" value={invoice.manualNumber} />
      </FieldSet>
    );
    this.times.after(details);
  }

  protected override validate() {
    // The client is checked first: when both are missing, the user hears about the client, and
    // about the subject after one is chosen.
    return this.#client.client ? this.lacks('subject', 'יש להזין נושא') : this.about('client', 'לא נבחר לקוח');
  }

  protected override read(lecture: Lecture): void {
    super.read(lecture);
    // A sum field that was emptied is stored as 0.
    lecture.setData({ subject: this.#subject.value, sum: this.#sum.value ?? 0 });
    lecture.client = this.#client.client;
  }
}
