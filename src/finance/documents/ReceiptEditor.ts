/*
 * Edits a student's receipt, supplying the shared student document editor with a record and a
 * fixed kind: payment lines and no invoice. Only `credit` varies.
 */
import { receiptsManager } from '../../managers/ReceiptsManager';
import { studentReceipt } from '../../managers/reports/documentConfigs';
import { Receipt } from '../../model/Receipt';
import { StudentReceipt } from '../../model/StudentReceipt';
import { newDocument } from './newDocument';
import { bookedFor, StudentDocumentEditor } from './StudentDocumentEditor';

export class ReceiptEditor extends StudentDocumentEditor<StudentReceipt> {
  static override readonly tag: string = 'receipt-editor';

  protected override get kind() {
    return { isInvoice: false, hasPayments: true, isCredit: this.credit };
  }

  protected override load() {
    if (this.recordId) {
      // The vehicle and teacher from `bookedFor` are loaded too, as the base fills its course
      // fields from them.
      const associations = { ...studentReceipt.associations, ...bookedFor };
      return receiptsManager.loadStudentReceiptByIdAndConfig(this.recordId, { associations });
    }
    const link = new StudentReceipt();
    link.receipt = newDocument(Receipt);
    return link;
  }
}
