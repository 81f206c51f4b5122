/*
 * Builds one sponsor's account card: the current balance, then a table of invoices and receipts,
 * newest first, with the opening balance as the last row. Set `sponsorId` before calling `load`,
 * which fetches the balance and the documents and lets `reckonBalances` work out the balance
 * beside each row from `effectOf`. Holding a cell leads through `#hold` to mailing, cancelling or
 * demanding payment. Those actions start from the id in the row and fetch the document again, so a
 * card that has been open for a while doesn't act on old data.
 */
import { toCents } from '../../core/money';
import { UserError } from '../../core/UserError';
import { invoicesManager } from '../../managers/InvoicesManager';
import { receiptsManager } from '../../managers/ReceiptsManager';
import * as configs from '../../managers/reports/documentConfigs';
import { sponsorsManager } from '../../managers/SponsorsManager';
import { Entry } from '../../model/Entry';
import { SponsorInvoice } from '../../model/SponsorInvoice';
import type { SponsorReceipt } from '../../model/SponsorReceipt';
import { formatDate } from '../../platform/formatDate';
import { ActionSheet, alert, Component, confirm, create, GeneralCardEntry, RowList } from '../../platform/ui';
import { balanceClass, drawAmount } from '../../ui/amounts';
import { canMail, sendCardReceiptViaEmail, sendSponsorInvoiceViaEmail } from '../../ui/printOrMail';
import { type RunOptions, run } from '../../ui/run';
import { during } from '../cardFiles/during';
import { type CardRow, reckonBalances } from '../cardFiles/reckon';
import { sendPaymentDemand } from './sendPaymentDemand';
import '../cardFiles/CardTable.css';
import './SponsorCard.css';

type SponsorDocument = SponsorInvoice | SponsorReceipt;

/**
 * Header and rows share these widths, so that their cells line up. The keys are also the column
 * names that `#hold` receives.
 */
const columns = { balance: 80, price: 72, type: 82, date: 66 };
const headings = { balance: 'יתרה', price: 'סכום', type: 'סוג', date: 'מועד' };

/** By how many cents it changed the balance. An invoice-receipt of old bills and is paid at once. */
function effectOf(document: SponsorDocument): number {
  // A receipt raises the balance and an invoice lowers it: 30.3 received counts as +3030, 200.2
  // billed as -20020. A credit invoice of -20 therefore gives +2000. Counting in whole cents keeps
  // fractions from drifting over a long card.
  if (!(document instanceof SponsorInvoice)) return toCents(document.getSum());
  return document.getDocument().isInvoiceAndReceipt() ? 0 : -toCents(document.getSum());
}

function typeOf(document: SponsorDocument): string {
  const type = document instanceof SponsorInvoice ? 'חשבונית' : 'קבלה';
  // The sign of the sum alone makes a document a credit one, for invoices and receipts alike; a
  // sum of 0 keeps the plain name.
  return document.getSum() < 0 ? `${type} זיכוי` : type;
}

/** The documents that stand, newest first; of two at one time the invoice first. */
async function loadDocuments(sponsorId: number): Promise<SponsorDocument[]> {
  // The same conditions serve both loads, but the entry sits one level deeper, under `invoice` or
  // `receipt`, so `associations` is nested separately in each.
  const fields = { conditions: { sponsorId: { equals: sponsorId } } };
  const associations = { entry: during(undefined, Entry.STATUS_COMPLETE) };
  const invoices = await sponsorsManager.loadSponsorInvoicesByConfig({
    associations: { invoice: { associations } },
    fields,
  });
  const receipts = await sponsorsManager.loadSponsorReceiptsByConfig({
    associations: { receipt: { associations, custom: { loadReceiptNumber: true } } },
    fields,
  });
  // A receipt that an invoice carries has no number of its own, and is on the card with the invoice.
  const alone = receipts.records.filter((receipt) => receipt.getDocument().receiptNumber !== undefined);
  // The sort is stable, so at equal start times the invoices stay ahead because they are spread in
  // first. Swapping the two spreads would reverse such pairs and change the balance shown between
  // them.
  return [...invoices, ...alone].sort((a, b) => b.getEntry().start - a.getEntry().start);
}

/** What a sponsor was billed for and has paid, with the balance after each. Shows nothing before `load`. */
export class SponsorCard extends Component {
  static override readonly tag: string = 'sponsor-card';

  sponsorId = 0;

  readonly #balance = (<p class="sponsor-card-balance" />) as HTMLElement;
  /**
   * A row is either a document with its balance or a bare number, which stands for the opening
   * balance. `fillRow` tells them apart by `typeof`.
   */
  readonly #rows = create(RowList<CardRow<SponsorDocument> | number>, {
    ariaLabel: 'כרטסת',
    makeRow: () => (<div />) as HTMLElement,
    fillRow: (place, row) => place.replaceChildren(typeof row === 'number' ? this.#drawOpening(row) : this.#draw(row)),
  });

  async load(options?: RunOptions): Promise<void> {
    await run(async () => {
      // Both loads finish before anything on the card is replaced, so a failure in either leaves
      // the former balance and rows together.
      const balance = await sponsorsManager.loadSponsorBalanceById(this.sponsorId);
      const { rows, opening } = reckonBalances(await loadDocuments(this.sponsorId), balance, effectOf);
      this.#balance.replaceChildren('יתרה נוכחית: ', drawAmount(balance));
      // The opening balance goes last because the rows run from newest to oldest.
      this.#rows.records = [...rows, opening];
    }, options);
  }

  #draw({ item, balance }: CardRow<SponsorDocument>): GeneralCardEntry {
    return create(GeneralCardEntry, {
      flexObject: columns,
      clsObject: { balance: balanceClass(balance) },
      data: {
        balance: drawAmount(balance),
        price: drawAmount(item.getSum()),
        type: typeOf(item),
        date: formatDate(item.getEntry().start, 'j/n/y H:i'),
      },
      onCellhold: (column) => void run(() => this.#hold(item, column), { mask: false }),
    });
  }

  /**
   * The opening row has no date and no `onCellhold`, since no document stands behind it. Its sum
   * and its balance are the same number.
   */
  #drawOpening(opening: number): GeneralCardEntry {
    return create(GeneralCardEntry, {
      flexObject: columns,
      clsObject: { balance: balanceClass(opening) },
      data: { balance: drawAmount(opening), price: drawAmount(opening), type: 'יתרת פתיחה' },
    });
  }

  /** A hold on the type sends the document, one on the sum as the original. */
  async #hold(document: SponsorDocument, column: string): Promise<void> {
    // Holding the date or the balance does nothing. For an invoice the choice between type and sum
    // matters only to the sending item of the menu; cancelling and demanding payment ignore it.
    if (column !== 'type' && column !== 'price') return;
    const asOriginal = column === 'price';
    if (document instanceof SponsorInvoice) this.#showMenu(document.id, asOriginal);
    else if (await confirm('הדפסה', 'האם לשלוח למייל את הקבלה?')) await this.#sendReceipt(document.id, asOriginal);
  }

  #showMenu(invoiceId: number, asOriginal: boolean): void {
    // Wraps an action twice: the outer call prepares the tap handler, and the action itself runs,
    // through `run`, only when the item is tapped.
    const tap = (action: () => Promise<unknown>) => () => void run(action, { mask: false });
    create(ActionSheet, {
      actions: [
        { text: 'ביטול המסמך', icon: 'Cancel-2', tap: tap(() => this.#cancel(invoiceId)) },
        { text: 'שליחת מסמך כספי', icon: 'Message', tap: tap(() => this.#sendInvoice(invoiceId, asOriginal)) },
        { text: 'שליחת דרישה לתשלום', icon: 'Message', tap: tap(() => sendPaymentDemand(invoiceId)) },
      ],
    }).show();
  }

  async #cancel(id: number): Promise<void> {
    const invoice = await loadInvoice(id);
    // The question is put to the freshly loaded invoice, as its state may have changed since the
    // card was drawn. A refusal leaves the rows as they are, without a reload.
    if (!(await invoice.canEntryBeCancelled())) return alert('שגיאה', 'לא ניתן לבטל חשבונית זו');
    // `id` belongs to the record that links sponsor and invoice, while cancelling needs the id of
    // the invoice itself.
    await sponsorsManager.cancelInvoice(invoice.invoiceId);
    await this.load();
  }

  async #sendInvoice(id: number, asOriginal: boolean): Promise<void> {
    // Mailing is checked first, so the invoice isn't fetched when it can't be sent.
    if (await canMail()) await sendSponsorInvoiceViaEmail(await loadInvoice(id), asOriginal);
  }

  async #sendReceipt(id: number, asOriginal: boolean): Promise<void> {
    if (!(await canMail())) return;
    const receipt = await receiptsManager.loadSponsorReceiptByIdAndConfig(id, configs.sponsorReceipt);
    // The row may outlast the stored receipt, so an empty result is reported to the user instead
    // of being passed on to the mailing.
    if (!receipt) throw new UserError('המסמך כבר אינו קיים');
    await sendCardReceiptViaEmail(receipt, asOriginal);
  }

  protected override build(): void {
    this.append(
      this.#balance,
      <div class="card-table">
        <GeneralCardEntry isHeader flexObject={columns} data={headings} />
        {this.#rows}
      </div>,
    );
  }
}

/** As it is stored now: once it has gone out, it can't be cancelled. */
async function loadInvoice(id: number): Promise<SponsorInvoice> {
  const invoice = await invoicesManager.loadSponsorInvoiceByIdAndConfig(id, configs.sponsorInvoice);
  if (!invoice) throw new UserError('המסמך כבר אינו קיים');
  return invoice;
}
