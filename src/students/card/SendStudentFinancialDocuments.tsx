/*
 * Offers the standing invoices and receipts of one student, grouped by kind, and e-mails the
 * chosen ones to an address the user can change. `#open` loads and shows them once the teacher's
 * own address is found valid; `confirm` does nothing until that has succeeded. Before sending,
 * `confirm` loads the documents again and compares, because one may have been cancelled while the
 * screen was open.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { writePrice } from '../../core/money';
import { UserError } from '../../core/UserError';
import { validateEmailFormat } from '../../core/Validation';
import { invoicesManager } from '../../managers/InvoicesManager';
import { receiptsManager } from '../../managers/ReceiptsManager';
import { reportsManager } from '../../managers/ReportsManager';
import * as configs from '../../managers/reports/documentConfigs';
import { settingsManager } from '../../managers/SettingsManager';
import { Entry } from '../../model/Entry';
import { StudentInvoice } from '../../model/StudentInvoice';
import type { StudentReceipt } from '../../model/StudentReceipt';
import { formatDate } from '../../platform/formatDate';
import { alert, create, EmailField, FieldSet, Form, SelectFieldSet } from '../../platform/ui';
import { refuse } from '../../ui/refuse';
import { requireNetwork } from '../../ui/requireNetwork';
import { Screen } from '../../ui/Screen';

type StudentDocument = StudentInvoice | StudentReceipt;

/**
 * An invoice tied to a receipt has a receipt id above 0 and forms a kind of its own; whatever
 * isn't an invoice counts as a receipt.
 */
const kindOf = (document: StudentDocument): string => {
  if (!(document instanceof StudentInvoice)) return 'קבלות';
  return document.getReceiptId() > 0 ? 'חשבוניות/קבלות' : 'חשבוניות';
};
/**
 * The order in which the groups appear. The texts must equal those `kindOf` returns, since a kind
 * missing here would be loaded but not offered.
 */
const KINDS = ['חשבוניות', 'חשבוניות/קבלות', 'קבלות'];

/**
 * Leaves out documents whose entry isn't complete, such as cancelled ones, and puts the oldest
 * first.
 */
const entry = {
  fields: { conditions: { status: { equals: Entry.STATUS_COMPLETE } }, order: { start: 'asc' } },
} as const;
/**
 * Returns a copy with its own `entry` association, so the shared config stays as it is for its
 * other users.
 */
const withEntry = <C extends typeof configs.receipt | typeof configs.invoice>(config: C) => ({
  ...config,
  associations: { ...config.associations, entry },
});

/** All that was issued to a student and stands. */
async function loadDocuments(studentId: number): Promise<StudentDocument[]> {
  const fields = { conditions: { studentId: { equals: studentId } } };
  // Invoices borrow the student association of receipts, so either kind of document can supply the
  // person's e-mail address.
  const { student } = configs.studentReceipt.associations!;
  const invoices = await invoicesManager.loadEntries({
    associations: { student: student!, invoice: withEntry(configs.invoice) },
    fields,
  });
  const receipts = await receiptsManager.loadEntries({
    associations: { student: student!, receipt: withEntry(configs.receipt) },
    fields,
  });
  return [...invoices, ...receipts];
}

/**
 * An invoice and a receipt may have the same id, so the model's name is needed to tell them apart.
 */
const nameOf = (document: StudentDocument) => `${document.getModelName()} ${document.id}`;

/** The sign of a credit stands before its amount, also among Hebrew words. */
const describe = (document: StudentDocument): string =>
  [
    formatDate(document.getEntry().start, 'd/m/y H:i'),
    document.getDocument().getDocumentNumber(),
    writePrice(document.getSum()),
  ].join(' | ');

/** Lets the user choose which of a student's documents go out in one e-mail. */
export class SendStudentFinancialDocuments extends Screen {
  static override readonly tag: string = 'send-student-financial-documents';

  /** A document that was issued meanwhile is to be among them. */
  override get holdsWork(): boolean {
    return false;
  }

  studentId = 0;

  readonly #form = create(Form);
  readonly #email = create(EmailField, { name: 'studentEmail', label: 'אי-מייל התלמיד' });
  /** The documents of each kind, with the boxes to tick. */
  readonly #groups = new Map<SelectFieldSet<StudentDocument>, readonly StudentDocument[]>();
  /**
   * True once the documents have been loaded and shown; until then `confirm` has nothing to work
   * with.
   */
  #isReady = false;

  protected override build(): void {
    this.title = 'שליחת תקבולים לתלמיד';
    this.confirmButtonVisible = true;
    this.#form.append(<FieldSet>{this.#email}</FieldSet>);
    this.append(this.#form);
  }

  protected override initialize(): void {
    super.initialize();
    void this.#open();
  }

  async #open(): Promise<void> {
    // Returning here leaves `#isReady` false, so the screen stays empty and its confirm button has
    // no effect.
    if (!validateEmailFormat(settingsManager.getUserSetting('myEmail'))) {
      return alert('שגיאה', 'לא מוגדרת כתובת אי- מייל תקינה למורה');
    }
    this.#isReady = await this.run(async () => this.#show(await loadDocuments(this.studentId)));
  }

  #show(documents: readonly StudentDocument[]): void {
    // The address comes from the first document's student, which serves for all as they belong to
    // one student. Without documents or an address the field is empty.
    this.#email.value = documents[0]?.student?.person?.email ?? '';
    const byKind = Map.groupBy(documents, kindOf);
    for (const title of KINDS) {
      const store = byKind.get(title);
      // A kind without documents gets no group, not even an empty one.
      if (!store) continue;
      const group = create(SelectFieldSet<StudentDocument>, { title, store, labelFn: describe });
      this.#groups.set(group, store);
      this.#form.append(group);
    }
  }

  get #chosen(): StudentDocument[] {
    return [...this.#groups].flatMap(([group, documents]) => {
      // Ids are matched within their own group, so choosing invoice 5 doesn't bring in receipt 5.
      // The result follows the order of the groups, and within them that of loading.
      const ids = group.getSelected();
      return documents.filter(({ id }) => ids.includes(id));
    });
  }

  protected override async confirm(): Promise<void> {
    if (!this.#isReady) return;
    const documents = this.#chosen;
    if (!documents.length) return alert('שגיאה', 'לא נבחרו רשומות');
    const address = this.#email.value;
    if (!validateEmailFormat(address)) return refuse(this, { message: 'כתובת האי-מייל לא תקינה', field: this.#email });
    if (!(await requireNetwork())) return;
    // Asked for anew rather than taken from the screen. If invoice 7 was chosen and cancelled
    // since, its name is missing here and nothing is sent, not even the other documents.
    const standing = (await loadDocuments(this.studentId)).map(nameOf);
    if (!documents.every((document) => standing.includes(nameOf(document)))) {
      throw new UserError('מסמך שנבחר בוטל בינתיים. יש לחזור ולפתוח את המסך מחדש');
    }
    // Stays false when the sending breaks off before it gives an answer, so this too ends in the
    // message of failure and the screen stays open.
    let isSent = false;
    await this.run(async () => {
      isSent = await reportsManager.sendFinancialDocumentsToStudent(documents, address);
    });
    if (isSent) this.complete(new controllerEvents.StudentFinancialDocumentsSent());
    else await alert('שגיאה', 'השליחה נכשלה');
  }
}
