/*
 * Shows one month's incomes, leaving out the cancelled ones, and offers on each row to edit,
 * cancel, mail or print it, or to turn to its client. Rows are loaded with what the columns read.
 * Whatever cancels or sends a document first loads the income again by its id, so that it acts on
 * the stored state and not on the row. Creating and editing are handed over as events, while
 * cancelling and sending happen here and then bring the shown rows up to date.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { UserError } from '../../core/UserError';
import type { LoadConfig } from '../../data/loadConfig';
import { incomesManager } from '../../managers/IncomesManager';
import * as configs from '../../managers/reports/documentConfigs';
import { Entry } from '../../model/Entry';
import type { Income } from '../../model/Income';
import type { Column } from '../../platform/ui';
import { canMail, printClientDocument, sendClientDocumentViaEmail } from '../../ui/printOrMail';
import { kindColumn, MonthList, momentColumn, sumColumn } from '../partners/MonthList';
import { newestFirst } from '../partners/newestFirst';

const { ClientCardFileRequested, IncomeCreationRequested, IncomeEditionRequested } = controllerEvents;

/** What the list needs of an income besides its moment. */
const associations = {
  client: { optional: true, associations: { person: {} } },
  incomeInvoice: {
    associations: {
      invoice: { associations: { entry: {}, receipt: { optional: true } }, custom: { loadInvoiceNumber: true } },
    },
  },
  incomeReceipt: { associations: { receipt: { associations: { entry: {} }, custom: configs.receipt.custom! } } },
} satisfies LoadConfig<typeof Income>['associations'];

/** What clients paid or were billed in a month. */
export class IncomesList extends MonthList<Income> {
  static override readonly tag: string = 'incomes-list';

  protected override readonly columns: readonly Column<Income>[] = [
    momentColumn,
    { title: 'לקוח', width: '19%', main: true, renderer: ({ client }) => client?.getFormattedName() },
    { title: 'תאור', width: '22%', field: 'description' },
    { title: 'כמות', width: '5%', field: 'amount' },
    { title: 'מס. מסמך', width: '10%', renderer: (income) => income.findDocument()?.getDocumentNumber() },
    sumColumn('10%'),
    kindColumn('סוג'),
  ];

  protected override build(): void {
    this.title = 'הכנסות';
    super.build();
  }

  protected override load() {
    // Both conditions are on the entry, which holds the status and the start. The range takes in
    // both of its ends: for March, 00:00:00 on the 1st and 23:59:59 on the 31st are listed, and
    // 00:00:00 on April 1st is not.
    const isListed = { status: { not: [Entry.STATUS_CANCELLED] }, start: { between: this.seconds } };
    return incomesManager.loadIncomesByConfig({
      associations: { ...associations, entry: { fields: { conditions: isListed, order: newestFirst } } },
    });
  }

  protected override actions(income: Income) {
    const { id: incomeId, client, clientId } = income;
    return [
      { text: 'עריכה', icon: 'Pencil', tap: () => this.edit(new IncomeEditionRequested({ incomeId })) },
      { text: 'ביטול', icon: 'Cancel-2', isAllowed: () => this.#canCancel(income), tap: () => this.#cancel(income) },
      { text: 'שליחה למייל', icon: 'Message', tap: () => this.#mail(income) },
      { text: 'הדפסה', icon: 'print', tap: () => this.#send(income, printClientDocument) },
      ...this.contacts(client, ['התקשר ללקוח', 'שלח מסרון ללקוח']),
      { text: 'כרטסת לקוח', icon: 'Bill', tap: () => this.fire(new ClientCardFileRequested({ clientId })) },
    ];
  }

  /** As it is stored now: its document may have gone out from another screen. */
  #loadAnew({ id }: Income): Promise<Income | undefined> {
    return incomesManager.loadIncomeByIdAndConfig(id, { associations: { ...associations, entry: {} } });
  }

  /**
   * Needs an income that still exists, a receipt that isn't printed and the income's own consent.
   * Where there is no document or no receipt, the optional chain gives undefined, which counts as
   * not printed.
   */
  async #canCancel(listed: Income): Promise<boolean> {
    const income = await this.#loadAnew(listed);
    return !!income && !income.findDocument()?.getReceipt()?.isPrinted() && income.canEntryBeCancelled();
  }

  async #cancel(listed: Income): Promise<void> {
    // An income that is gone from the store has no status to change, yet its row is still removed.
    // If the change of status throws, the row stays. The removal takes the listed object, since
    // the one loaded here is another instance that the records don't hold.
    const income = await this.#loadAnew(listed);
    if (income) await incomesManager.changeStatus(income, Entry.STATUS_CANCELLED);
    this.records?.remove(listed);
    this.filter();
  }

  async #mail(income: Income): Promise<void> {
    if (await canMail()) await this.#send(income, sendClientDocumentViaEmail);
  }

  /** Sends the document as it is stored. Once it has gone out, it can't be cancelled. */
  async #send({ id }: Income, send: (income: Income) => Promise<boolean>): Promise<void> {
    // Loads by the configuration for documents, which differs from the associations that the list
    // uses.
    const income = await incomesManager.loadIncomeByIdAndConfig(id, configs.income);
    if (!income) throw new UserError('המסמך כבר אינו קיים');
    if (await send(income)) await this.reload();
  }

  protected override addItem() {
    return this.edit(new IncomeCreationRequested());
  }
}
