/*
 * Shows the incomes of one client as a card with running balances, which can be sorted and
 * searched by description. The base class drives it: it loads the client, then the balance at the
 * end of the period, then the incomes, and passes the reckoned rows through choose before they are
 * drawn. Sorting and searching only draw the loaded rows again, while a hold on a cell may send a
 * document and then loads the card anew.
 */
import type { TimeSpan } from '../../core/TimeSpan';
import { clientsManager } from '../../managers/ClientsManager';
import { incomesManager } from '../../managers/IncomesManager';
import { lecturesManager } from '../../managers/LecturesManager';
import { reportsManager } from '../../managers/ReportsManager';
import type { Client } from '../../model/Client';
import { Entry } from '../../model/Entry';
import type { Income } from '../../model/Income';
import { isPhone } from '../../platform/phone/device';
import { create, SearchField, SegmentedButton } from '../../platform/ui';
import { handlePrintingOrSendingEmailForClientFinancialDocument } from '../../ui/printOrMail';
import { mailLectureInvoice } from '../mailLectureInvoice';
import { CardFile } from './CardFile';
import { during } from './during';
import type { CardRow } from './reckon';

const orders = () => [
  { name: 'asc', text: isPhone() ? '↑' : 'סדר עולה', ariaLabel: 'סדר עולה' },
  { name: 'desc', text: isPhone() ? '↓' : 'סדר יורד', ariaLabel: 'סדר יורד' },
];

/** What a client has been billed and has paid. */
export class ClientCardFile extends CardFile<Client, Income> {
  static override readonly tag: string = 'client-card-file';

  /**
   * Has to be set before the screen is initialized, since loading the client, the balance and the
   * incomes all go by it.
   */
  clientId = 0;

  protected override readonly columns = { date: 130, type: 70, description: 130, price: 65, balance: 50 };
  protected override readonly paidText = 'סך הכל תשלומים שהתקבלו';
  readonly #order = create(SegmentedButton, {
    options: orders(),
    ariaLabel: 'מיון לפי תאור',
    onToggle: () => this.showRows(),
  });
  readonly #search = create(SearchField, { placeholder: 'חפש לפי תאור', onChange: () => this.showRows() });

  protected override buildSearch() {
    return (
      <div class="card-file-search">
        {this.#order}
        {this.#search}
      </div>
    );
  }

  protected override loadParty() {
    return clientsManager.loadClientByIdAndConfig(this.clientId, { associations: { person: {} } });
  }

  protected override titleOf(client: Client) {
    return `כרטסת ללקוח: ${client.getFormattedName()}`;
  }

  /**
   * Takes the end of the period, or undefined when all movements are shown. That this method
   * exists also makes the base show the summary, the balance colours and the opening row.
   */
  protected override loadBalance(date: Date | undefined) {
    return clientsManager.loadBalanceByDate(this.clientId, date);
  }

  /**
   * Only completed entries are asked for. The invoices and receipts are loaded along with their
   * own entries, since the rows take type and amount from the document.
   */
  protected override async loadItems(span: TimeSpan | undefined) {
    const incomes = await incomesManager.loadEntries({
      associations: {
        entry: during(span, Entry.STATUS_COMPLETE),
        incomeInvoice: { associations: { invoice: { associations: { entry: {} } } } },
        incomeReceipt: { associations: { receipt: { associations: { entry: {} } } } },
      },
      fields: { conditions: { clientId: { equals: this.clientId } } },
    });
    return incomes.records;
  }

  protected override cellsOf({ description }: Income) {
    return { description };
  }

  /** The balances are those by date, whatever is sought and however it is sorted. */
  protected override choose(rows: CardRow<Income>[]) {
    const sought = this.#search.value;
    const shown = rows.filter(({ item }) => item.description.includes(sought));
    const { pressed } = this.#order;
    if (!pressed) return shown;
    const direction = pressed === 'asc' ? 1 : -1;
    // For 'desc' the direction is -1, so a smaller description yields 1 and goes after the larger.
    // Equal ones yield 0 and keep the order they came in, as the sort is stable.
    const compare = (a: string, b: string) => (a < b ? -direction : a > b ? direction : 0);
    return shown.sort((a, b) => compare(a.item.description, b.item.description));
  }

  /** A hold on the type sends the document, one on the sum as the original. */
  protected override async hold(income: Income, column: string): Promise<void> {
    if (column !== 'type' && column !== 'price') return;
    const asOriginal = column === 'price';
    if (await lecturesManager.checkingIfIncomeIsLecture(income.id)) {
      await mailLectureInvoice(income.id, income.isPrinted(), asOriginal);
    } else {
      await handlePrintingOrSendingEmailForClientFinancialDocument(income.id, asOriginal);
    }
    // Loads the same period again, so that the rows don't keep the state from before the sending.
    await this.run(() => this.load());
  }

  /**
   * Hands over all loaded incomes of the period, not just those the search has left; period is
   * null for all movements.
   */
  protected override send(client: Client, period: TimeSpan | null) {
    return reportsManager.sendIncomesByClient({ period, rows: this.items, client, balance: this.balance });
  }
}
