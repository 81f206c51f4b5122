import { controllerEvents } from '../../core/events/controllerEvents';
import { roundToCents } from '../../core/money';
import { TimeSpan } from '../../core/TimeSpan';
import { UserError } from '../../core/UserError';
import type { Expense } from '../../model/Expense';
import { Invoice } from '../../model/Invoice';
import { endOfDay } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import { alert, Button, type Child, create, DockedBar, GeneralCardEntry, RowList } from '../../platform/ui';
import { balanceClass, drawAmount } from '../../ui/amounts';
import { canMail } from '../../ui/printOrMail';
import { Screen } from '../../ui/Screen';
import { nameOfVehicle } from '../partners/nameOfVehicle';
import { amountOf, type CardItem, type CardRow, effectOf, reckonBalances, sumPaid } from './reckon';
import './CardTable.css';
import './CardFile.css';

const { DateSelected, DateSelectionRequested } = controllerEvents;

const headings = {
  date: 'תאריך',
  type: 'סוג',
  description: 'תאור',
  expense: 'הוצאה',
  supplier: 'ספק',
  vehicle: 'רכב',
  vat: 'מע"מ מ.',
  price: 'סכום',
  balance: 'יתרה',
};
export type Column = keyof typeof headings;

const drawType = (item: CardItem): string => {
  const document = item.findDocument();
  const type = document instanceof Invoice ? (document.isInvoiceAndReceipt() ? '.חש./קב' : '.חש') : '.קב';
  return amountOf(item) < 0 ? `${type} ז.` : type;
};

/** The recognised part of the VAT that an invoice includes, by the share of today. */
function recognizedVat({ expenseType }: Expense, document: Invoice): number {
  const { vat = 0 } = document;
  const share = expenseType?.getCurrentExpenseTypeVat()?.percentage ?? 0;
  return roundToCents((document.sum * vat * share) / (1 + vat));
}

/** The columns that cards of suppliers and of expense types have in common. */
export const expenseCells = (expense: Expense): Partial<Record<Column, Child>> => {
  const document = expense.findDocument();
  return {
    vehicle: nameOfVehicle(expense),
    vat: drawAmount(document instanceof Invoice ? recognizedVat(expense, document) : 0),
  };
};

/** The base of the cards: all documents of a partner or of an expense type over some time, newest first. */
export abstract class CardFile<P, R extends CardItem> extends Screen {
  static override readonly tag: string = 'card-file';

  protected party: P | undefined;
  protected items: readonly R[] = [];
  protected balance = 0;
  /** The chosen period, which stays while all movements are shown. */
  #chosen = new TimeSpan(new Date(new Date().getFullYear(), 0), endOfDay(new Date()));
  /** What the rows are of; nothing while all movements are shown. */
  #shown: TimeSpan | undefined = this.#chosen;
  #latest = 0;

  readonly #period = (<p />) as HTMLElement;
  readonly #summary = (<div class="card-file-summary" />) as HTMLElement;
  protected readonly rows = create(RowList<CardRow<R> | number>, {
    emptyText: 'אין תנועות',
    makeRow: () => (<div />) as HTMLElement,
    fillRow: (place, row) => place.replaceChildren(typeof row === 'number' ? this.#drawOpening(row) : this.#draw(row)),
  });

  /** The columns in their order, with their relative widths. */
  protected abstract readonly columns: Readonly<Record<string, number>>;
  protected abstract loadParty(): Promise<P | undefined>;
  protected abstract titleOf(party: P): string;
  protected abstract loadItems(span: TimeSpan | undefined): Promise<readonly R[]>;
  /** The balance at the end of the period; none for what has no balance. */
  protected loadBalance?(date: Date | undefined): Promise<number>;
  /** What the sum of the payments is called. */
  protected readonly paidText: string = '';
  /** What differs from card to card. */
  protected abstract cellsOf(item: R): Partial<Record<Column, Child>>;
  protected abstract send(party: P, period: TimeSpan | null): Promise<boolean>;

  /** What stands between the summary and the table. */
  protected buildSearch(): Child {
    return undefined;
  }

  /** The rows that are to be seen, in their order. */
  protected choose(rows: CardRow<R>[]): CardRow<R>[] {
    return rows;
  }

  protected hold?(item: R, column: string): unknown;

  #draw({ item, balance }: CardRow<R>): GeneralCardEntry {
    const colour = this.loadBalance ? balanceClass(balance) : '';
    const entry = create(GeneralCardEntry, {
      flexObject: this.columns,
      clsObject: { price: colour, balance: colour },
      data: {
        date: formatDate(item.getEntry().start, 'j/n/y H:i'),
        type: drawType(item),
        price: drawAmount(amountOf(item)),
        balance: drawAmount(balance),
        ...this.cellsOf(item),
      },
    });
    if (this.hold) entry.on('cellhold', (column) => this.run(() => this.hold!(item, column), { mask: false }));
    return entry;
  }

  /** What there was before the first movement. */
  #drawOpening(opening: number): GeneralCardEntry {
    return create(GeneralCardEntry, {
      flexObject: this.columns,
      data: { type: 'פתיחה', price: drawAmount(opening), balance: drawAmount(opening) },
    });
  }

  /** Shows what was loaded, as the user wants to see it now. */
  protected showRows(): void {
    const { rows, opening } = reckonBalances(this.items, this.balance, effectOf);
    this.rows.records = [...this.choose(rows), ...(this.loadBalance && opening ? [opening] : [])];
  }

  /** Until all of it is there, what was shown stays, with its own dates. */
  async #show(span: TimeSpan | undefined): Promise<void> {
    const question = ++this.#latest;
    const balance = (await this.loadBalance?.(span?.finish)) ?? 0;
    const items = await this.loadItems(span);
    // Answers may overtake each other; the last question counts.
    if (question !== this.#latest) return;
    this.items = items;
    this.balance = balance;
    if (span !== this.#shown) this.rows.scrollToTop();
    this.#shown = span;
    if (span) this.#chosen = span;
    const day = (date: Date) => formatDate(date, 'j/n/Y');
    this.#period.textContent = span ? `מ${day(span.start)} עד ${day(span.finish)}` : 'כל התנועות';
    this.#summary.replaceChildren(
      <p>יתרה נוכחית: {drawAmount(this.balance)}</p>,
      <p>מספר תנועות: {this.items.length}</p>,
      <p>
        {this.paidText}: {drawAmount(sumPaid(this.items))}
      </p>,
    );
    this.showRows();
  }

  protected load(): Promise<void> {
    return this.#show(this.#shown);
  }

  protected loadAll(): Promise<void> {
    return this.#show(undefined);
  }

  async #choosePeriod(): Promise<void> {
    const chosen = await this.ask(new DateSelectionRequested({ timeSpan: this.#chosen }), DateSelected);
    const span = chosen?.selectedDate;
    if (span instanceof TimeSpan) await this.run(() => this.#show(span));
  }

  async #send(): Promise<void> {
    if (!(await canMail())) return;
    if (!this.items.length) return alert('שגיאה', 'אין תנועות');
    let isSent = false;
    await this.run(async () => {
      isSent = await this.send(this.party!, this.#shown ?? null);
    });
    if (!isSent) await alert('כשלון', 'תקלה בשליחת הדוח');
  }

  protected override build(): void {
    this.append(
      <>
        <div class="card-file-period">
          {this.#period}
          <Button text="שינוי" onTap={() => this.run(() => this.#choosePeriod(), { mask: false })} />
          <Button text="הכל" onTap={() => this.run(() => this.loadAll())} />
        </div>
        {this.loadBalance && this.#summary}
        {this.buildSearch()}
        <div class="card-table wide">
          <GeneralCardEntry isHeader flexObject={this.columns} data={headings} />
          {this.rows}
        </div>
        <DockedBar edge="bottom">
          <Button text="שלח" icon="Message" onTap={() => this.run(() => this.#send(), { mask: false })} />
        </DockedBar>
      </>,
    );
  }

  protected override initialize(): void {
    super.initialize();
    void this.#open();
    this.whenBack(() => this.party && void this.run(() => this.load()));
  }

  async #open(): Promise<void> {
    const isOpened = await this.run(async () => {
      this.party = await this.loadParty();
      if (!this.party) throw new UserError('הרשומה כבר אינה קיימת');
      this.title = this.titleOf(this.party);
      await this.load();
    });
    if (!isOpened) await this.close();
  }
}
