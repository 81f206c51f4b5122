/*
 * Carries what editors of invoices and receipts have in common: the fields, the number, the date
 * check and the payments. The `kind` of the subclass decides whether the total comes from payment
 * lines or from a typed sum, and which documents the date is compared with. `fill` brings a record
 * to the screen; `validate`, `prepare`, `read` and `store` split up the way back. `payments` holds
 * state across these steps: settled in `prepare`, written in `read`, kept after a successful
 * `store` and released on leaving.
 */
import { roundToCents } from '../../core/money';
import { refuseDocumentDate } from '../../entries/documentDate';
import { EntryEditor } from '../../entries/EntryEditor';
import { TimeFields } from '../../entries/TimeFields';
import type { DocumentLink } from '../../model/kinds/DocumentLink';
import { fromSeconds, toSeconds } from '../../platform/DateUtils';
import { type Child, create, FieldSet, NumberField, TextField } from '../../platform/ui';
import type { Refusal } from '../../ui/refuse';
import { PaymentLines } from '../payments/PaymentLines';
import { BalanceLabel } from './BalanceLabel';
import { type DocumentKind, loadLatestNumber, loadNeighbours, namesOf } from './kinds';

/**
 * The base of the editors of numbered documents. What pays back has its sums below 0 where it is stored; here all sums
 * are above. An editor adds whom the document is for, in `party` and `details`.
 */
export abstract class DocumentEditor<R extends DocumentLink> extends EntryEditor<R> {
  static override readonly tag: string = 'document-editor';

  /** Asks for the credit form; a stored document knows by itself. */
  credit = false;

  /**
   * A document has a moment, not a length, so no duration is asked for.
   */
  protected override readonly times: TimeFields = create(TimeFields, { hasDuration: false });
  protected readonly balance = create(BalanceLabel);
  protected readonly payments = create(PaymentLines);
  /** For what is issued without its payments. */
  protected readonly sum = create(NumberField, { name: 'documentSum', label: 'סכום', hidden: true });
  protected readonly description = create(TextField, { name: 'description', label: 'עבור' });
  /**
   * Disabled because the number isn't typed: `fill` shows the document's own, or the latest one
   * for a new document.
   */
  readonly #number = create(TextField, {
    name: 'documentNumber',
    label: 'מספר',
    labelWidth: '50%',
    disabled: true,
  });

  protected abstract get kind(): DocumentKind;
  /** Asks whether a new document's total is meant. */
  protected abstract confirmTotal(total: number): Promise<boolean>;
  protected abstract readonly party: Child;
  protected readonly details: Child = undefined;
  protected readonly vat: NumberField | undefined;

  protected get names(): { title: string; previous: string } {
    return namesOf(this.kind);
  }

  protected override build(): void {
    this.title = this.names.title;
    super.build();
  }

  protected override buildFields(): Child {
    return (
      <>
        <FieldSet>{this.party}</FieldSet>
        {this.balance}
        {this.times}
        {this.payments}
        <FieldSet>{this.#number}</FieldSet>
        {this.details}
        <FieldSet>{[this.sum, this.vat, this.description, this.comment]}</FieldSet>
      </>
    );
  }

  protected get total(): number {
    // An empty sum counts as 0, which `validate` then refuses. The payment lines bring their own
    // total.
    return this.kind.hasPayments ? this.payments.total : roundToCents(this.sum.value ?? 0);
  }

  protected override shown(record: R) {
    // An invoice that is a receipt as well has two documents, each with an entry of its own, so
    // all of them are listed beside the link. A missing receipt is dropped first.
    const documents = [record.getDocument(), record.getReceipt()].filter((one) => one !== undefined);
    return [record, ...documents, ...documents.map((document) => document.getEntry())];
  }

  protected override async fill(record: R): Promise<void> {
    await super.fill(record);
    const document = record.getDocument();
    // Must come before `kind` and `names` are read, as a subclass may derive both from `credit`. A
    // stored sum of -50 turns the credit form on; a positive one leaves what was asked for.
    this.credit ||= document.getSum() < 0;
    const { kind } = this;
    const { title, previous } = this.names;
    // Set again because `build` ran before the record was known, when the kind could still be
    // another.
    this.title = title;
    this.payments.hidden = !kind.hasPayments;
    this.sum.hidden = kind.hasPayments;
    this.payments.isCredit = kind.isCredit;
    this.payments.assign(record.getReceipt());
    if (record.phantom) {
      this.#number.label = `מספר ${previous} קודם שהוזן`;
      // The latest number is only for orientation, and dashes stand in where there is none yet.
      // The label says that it belongs to the previous document.
      this.#number.value = String((await loadLatestNumber(kind)) || '---');
    } else {
      this.#number.label = `מספר ${document.getEntryTypeShortString()}`;
      this.#number.value = document.getDocumentNumber();
      this.description.value = document.description;
      // A credit stored as -50 is shown as 50; the sign is put back when the editor is read.
      this.sum.value = Math.abs(document.getSum());
    }
  }

  protected override async validate(): Promise<Refusal | undefined> {
    const { record, kind } = this;
    // A stored document is compared around the time it was stored with, not the one now typed. A
    // new one has no such time.
    const start = record!.phantom ? undefined : record!.getEntry().start;
    // Whole seconds are what is stored, and decide which document came first.
    const date = fromSeconds(toSeconds(this.times.start));
    // The date is checked before the money, so a refused date stops here and is shown at its
    // field.
    const refusal = refuseDocumentDate(date, await loadNeighbours(kind, start));
    if (refusal) return this.about('entryDate', refusal);
    if (kind.hasPayments) return this.payments.check();
    // Without payment lines a total of 0 or less is refused at the sum field.
    return this.total > 0 ? undefined : this.about(this.sum, 'יש להזין סכום');
  }

  protected override async prepare(record: R): Promise<boolean> {
    // Only a new document asks about its total. Declining returns before `settle`, so no payment
    // is settled for it.
    if (record.phantom && !(await this.confirmTotal(this.total))) return false;
    return this.payments.settle();
  }

  protected override read(record: R): void {
    super.read(record);
    const { start, finish, comment } = record.getEntry();
    const receipt = record.getReceipt();
    // The receipt has its own entry, which must carry the same time and comment as the main one.
    receipt?.getEntry().setData({ start, finish, comment });
    if (receipt) this.payments.write(receipt);
    for (const document of [record.getDocument(), receipt]) {
      if (document) document.description = this.description.value;
    }
  }

  protected override async store(record: R): Promise<boolean> {
    const isStored = await super.store(record);
    // The payments are kept only once the document is stored; after a failure they stay as they
    // were for another try.
    if (isStored) this.payments.keep();
    return isStored;
  }

  /** A card that was charged needs its document. */
  override mayLeave(): Promise<boolean> {
    // Leaving is left to the payments to decide, since they know what has been settled without a
    // document.
    return this.payments.release();
  }
}
