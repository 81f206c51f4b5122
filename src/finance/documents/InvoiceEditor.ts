/*
 * Edits a student's invoice, alone or combined with a receipt, on top of the shared student
 * document editor. `isInvoiceAndReceipt` and `credit` make up `kind`, which tells the base whether
 * to show payment lines or a plain sum. A new invoice for a calendar item also gets a date found
 * from that item.
 */
import { invoicesManager } from '../../managers/InvoicesManager';
import * as configs from '../../managers/reports/documentConfigs';
import { Receipt } from '../../model/Receipt';
import { StudentInvoice } from '../../model/StudentInvoice';
import { create, NumberField } from '../../platform/ui';
import { loadNeighbours } from './kinds';
import { newDocument, newInvoice } from './newDocument';
import { bookedFor, StudentDocumentEditor } from './StudentDocumentEditor';
import { loadVatPercent } from './vatPercent';

const MINUTE = 60_000;

/** An invoice, or one that is a receipt as well. */
export class InvoiceEditor extends StudentDocumentEditor<StudentInvoice> {
  static override readonly tag: string = 'invoice-editor';

  isInvoiceAndReceipt = false;

  protected override readonly vat = create(NumberField, { name: 'vat', label: 'מע"מ', disabled: true, children: '%' });

  protected override get kind() {
    return { isInvoice: true, hasPayments: this.isInvoiceAndReceipt, isCredit: this.credit };
  }

  protected override async load() {
    if (this.recordId) {
      const { student } = configs.studentInvoice.associations!;
      const associations = { student: student!, ...bookedFor, invoice: configs.editedInvoice };
      return invoicesManager.loadStudentInvoiceByIdAndConfig(this.recordId, { associations });
    }
    const link = new StudentInvoice();
    link.invoice = newInvoice();
    // The receipt is attached here, so the flag must be set before loading.
    if (this.isInvoiceAndReceipt) link.invoice.receipt = newDocument(Receipt);
    return link;
  }

  protected override async fill(link: StudentInvoice): Promise<void> {
    const invoice = link.getDocument();
    // Has to precede the base's `fill`, which reads `kind`. A stored invoice switches the flag on
    // by itself.
    this.isInvoiceAndReceipt ||= invoice.isInvoiceAndReceipt();
    if (link.phantom && this.entryCompletedInvoice) {
      this.entryDateAndTime = await this.#findDate(this.entryCompletedInvoice.getStartDate());
    }
    await super.fill(link);
    // Comes after the base's `fill`, because the percentage depends on the start shown in the time
    // fields.
    this.vat.value = await loadVatPercent(this.times.start, invoice.isZeroVat === 1);
  }

  /** The item's own time, or the first one after it that its document may have; never one to come. */
  async #findDate(start: Date): Promise<Date> {
    // With an item at 10:00 and the latest invoice at 10:30, the answer is 10:31. If it is only
    // 10:30:20 now, that moment is taken instead.
    const { latest } = await loadNeighbours(this.kind);
    const next = latest && latest >= start ? new Date(latest.getTime() + MINUTE) : start;
    const now = new Date();
    return next < now ? next : now;
  }

  protected override read(link: StudentInvoice): void {
    super.read(link);
    // The fields show sums above 0, so a credit of 50 gets its minus back here and is stored as
    // -50.
    link.getDocument().sum = this.credit ? -this.total : this.total;
  }
}
