/*
 * Issues one invoice to a client for lectures held up to a chosen day. A new income is linked to a
 * new invoice, the lectures are offered for ticking by the base class, and on confirmation both
 * records are stored together with a mark on each ticked lecture. That mark is the income's id, so
 * the income has to be saved before the lectures. Mailing comes after the storing, and the screen
 * completes last.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { writePrice } from '../../core/money';
import { type Database, database } from '../../database/Database';
import { TimeFields } from '../../entries/TimeFields';
import { incomesManager } from '../../managers/IncomesManager';
import { lecturesManager } from '../../managers/LecturesManager';
import type { Client } from '../../model/Client';
import { Entry } from '../../model/Entry';
import { Income } from '../../model/Income';
import { IncomeInvoice } from '../../model/IncomeInvoice';
import { formatDate } from '../../platform/formatDate';
import { confirm, create, TextAreaField, TextField } from '../../platform/ui';
import { loadNeighbours } from '../documents/kinds';
import { newInvoice } from '../documents/newDocument';
import { refuseIncomeDate } from '../incomes/refuseIncomeDate';
import { mailLectureInvoice } from '../mailLectureInvoice';
import type { Billable } from './BillableItems';
import { BillingEditor } from './BillingEditor';

const kind = { isInvoice: true, hasPayments: false, isCredit: false };

/**
 * The id is narrowed to a number because ticked ids go straight back into the query for lectures.
 */
interface Item extends Billable {
  id: number;
}

/**
 * The database is a parameter so that the same query serves the list on screen and, inside the
 * transaction, the saving.
 */
const loadLectures = (db: Database, ids: readonly number[]) =>
  db.loadLecturesByConfig({
    associations: { entry: { fields: { order: { start: 'asc' } } } },
    fields: { conditions: { id: { containedIn: ids } } },
  });

/** Bills a client for lectures. */
export class ClientInvoiceEditor extends BillingEditor<Income, Item> {
  static override readonly tag: string = 'client-invoice-editor';

  /**
   * Must be set by whoever creates the screen: the title of the list, the new income and the query
   * for lectures all use it.
   */
  client!: Client;

  protected override get owners() {
    return { לקוח: this.client };
  }

  /**
   * This replaces the base list rather than adding to it, hence the repeated first two names.
   */
  protected override readonly ownFields = ['all', 'option', 'entryDate', 'entryHour'];
  protected override readonly instructions =
    'הרצאות יופיעו מתחת לשורה זו. שים לב: הרצאות יופיעו רק אם הן בסטטוס בוצע, ורק אם לא הוצאה עבורן חשבונית בעבר';
  protected override readonly head = create(TimeFields, { hasDuration: false });
  protected override readonly details = [
    create(TextAreaField, { name: 'description', label: 'תאור', placeholder: 'Description' }),
    create(TextField, { name: 'manualNumber', label: 'מספר אסמכתא ידני' }),
  ];

  protected override build(): void {
    this.title = 'צור חשבונית לקוח';
    this.head.setTime(new Date());
    this.comment.required = true;
    super.build();
  }

  protected override load() {
    const income = new Income({ clientId: this.client.id });
    // The income gets an entry of its own, apart from the one that belongs to the invoice.
    income.entry = new Entry({ status: Entry.STATUS_COMPLETE });
    const link = new IncomeInvoice();
    link.invoice = newInvoice(this.client);
    income.incomeInvoices.add(link);
    return income;
  }

  protected override shown(income: Income) {
    return [...super.shown(income), income.getEntry()];
  }

  protected override async loadGroups(limit: Date) {
    const ids = await lecturesManager.loadLecturesByClientUpToDate(this.client.id, limit);
    const { records } = await loadLectures(database, ids);
    const items = records.map((lecture) => ({
      id: lecture.id,
      price: lecture.sum,
      text: `${formatDate(lecture.getEntry().start, 'j/n/y H:i')}, ${writePrice(lecture.sum)}, ${lecture.subject}`,
    }));
    // Without lectures there is no group, so that no title stands above an empty set.
    return items.length ? [{ title: `הרצאות לקוח ${this.client.getFormattedName()}`, items }] : [];
  }

  /**
   * The base calls this once the ticked items are known to be unchanged, and before it refuses a
   * total of 0. The comment is looked at first, which spares loading the neighbouring documents
   * when it is missing.
   */
  protected override async check() {
    const comment = this.lacks('comment', 'יש לכתוב הערה');
    if (comment) return comment;
    const refusal = refuseIncomeDate(this.head.start, await loadNeighbours(kind), kind);
    return refusal ? this.about('entryDate', refusal) : undefined;
  }

  protected override prepare() {
    const name = this.client.getFormattedName();
    const total = this.items.total;
    return confirm('אישור', `הנך עומד/ת להוציא חשבונית ללקוח ${name} על סך ${total}ש"ח. האם להמשיך?`);
  }

  protected override read(income: Income): void {
    // The base stamps the invoice's entry with the present moment. It has to run first, as the
    // next lines copy that moment to the income's entry.
    super.read(income);
    const { start, finish } = income.getDocument().getEntry();
    income.getEntry().setData({ start, finish });
  }

  /** Lectures are marked with the invoice that bills them, or there is none. What else they hold may have changed. */
  protected override async save(income: Income): Promise<void> {
    // Should one lecture fail to save, the income and its invoice are rolled back too, and the
    // same lectures can be billed again.
    await database.transaction(async (db) => {
      await incomesManager.saveIncome(income, { db });
      const ids = this.items.ticked.map(({ id }) => id);
      // The lectures are read afresh here, so a subject edited since the list was shown isn't
      // overwritten with the old one.
      for (const lecture of await loadLectures(db, ids)) {
        lecture.incomeId = income.id;
        await lecturesManager.save(lecture, { db });
      }
    });
  }

  protected override completion({ id: incomeId }: Income) {
    return new controllerEvents.IncomeCreated({ incomeId });
  }

  protected override async conclude(income: Income): Promise<void> {
    await mailLectureInvoice(income.id, false);
    this.complete(this.completion(income));
  }
}
