import { roundToCents, toCents } from '../../core/money';
import { replaceOwned } from '../../data/replaceOwned';
import type { Receipt } from '../../model/Receipt';
import type { RecordStore } from '../../platform/RecordStore';
import { Button, Component, type ComponentEvents, create } from '../../platform/ui';
import type { ComponentClass } from '../../platform/ui/Component';
import type { Refusal } from '../../ui/refuse';
import type { Payer } from './earlierPayments';
import { methodNames, methodOf, type Payment } from './methods';
import { PaymentLine } from './PaymentLine';
import './PaymentLines.css';

/** How a document was paid, in one line or several. Sums are shown and typed above 0, also where they are paid back. */
export class PaymentLines extends Component {
  static override readonly tag: string = 'payment-lines';
  declare readonly events: ComponentEvents & { totalchange: [] };

  /** Whose earlier payments new lines begin with; none for a stored document. */
  payer: Payer | undefined;
  /** Asked before a card is charged: afterwards the document must be stored. */
  mayCharge: (() => boolean | Promise<boolean>) | undefined;

  #isCredit = false;
  protected readonly lineClass: ComponentClass<PaymentLine> = PaymentLine;
  /** What stands below the lines. */
  protected readonly foot = (
    <div class="payment-lines-more">
      <Button text="הוסף אמצעי תשלום נוסף" icon="add" onTap={() => this.add()} />
    </div>
  ) as HTMLElement;

  /** For the documents that pay back: their payments are stored below 0. */
  get isCredit(): boolean {
    return this.#isCredit;
  }
  set isCredit(isCredit: boolean) {
    this.#isCredit = isCredit;
    for (const line of this.lines) line.isCredit = isCredit;
  }

  /** But for one that is just being removed. */
  protected get lines(): PaymentLine[] {
    return this.all(PaymentLine).filter(({ isDestroyed }) => !isDestroyed);
  }

  /** What all lines come to. */
  get total(): number {
    return roundToCents(this.lines.reduce((cents, { sum }) => cents + toCents(sum), 0) / 100);
  }

  /** Shows the payments of a document: those of a stored receipt, or an empty line. */
  assign(receipt?: Receipt): void {
    for (const line of this.lines) line.destroy();
    for (const method of methodNames) {
      for (const payment of receipt?.[methodOf(method).list] ?? []) this.add().assign(method, payment);
    }
    if (!this.lines.length) this.add();
  }

  /** Writes the lines into their receipt. Stored payments that are no longer shown are marked as deleted. */
  write(receipt: Receipt): void {
    const payments = this.lines.map((line) => line.read());
    for (const method of methodNames) {
      const { list, record } = methodOf(method);
      replaceOwned(
        receipt[list] as RecordStore<Payment>,
        payments.filter((payment) => payment instanceof record),
      );
    }
    receipt.readonly_sum = this.isCredit ? -this.total : this.total;
  }

  /** What is wrong with the lines, if anything. */
  check(): Refusal | undefined {
    for (const line of this.lines) {
      const refusal = line.check();
      if (refusal) return refusal;
    }
    return undefined;
  }

  /** Asks what came of the payments by card. False when the document can't be stored yet; the user knows why. */
  async settle(): Promise<boolean> {
    for (const { card } of this.lines) if (!(await card.settle())) return false;
    return true;
  }

  /** A card pays, or has paid: the document is to be what was paid. */
  get isPaying(): boolean {
    return this.lines.some(({ card }) => card.isPending);
  }

  /** Whether the user may leave without storing the document: not once a card was charged. */
  async release(): Promise<boolean> {
    for (const { card } of this.lines) if (card.isPending && !(await card.release())) return false;
    return true;
  }

  /** The document is stored: no card is left without one. */
  keep(): void {
    for (const { card } of this.lines) card.keep();
  }

  /** Adds an empty line. */
  add(): PaymentLine {
    const line = create(this.lineClass, { isCredit: this.isCredit, payer: () => this.payer });
    line.card.mayCharge = () => this.mayCharge?.() ?? true;
    line.card.getPayer = () => this.payer?.name ?? '';
    const follow = () => {
      if (this.isDestroyed) return;
      this.limitRemoval();
      this.emit('totalchange');
    };
    line.on('sumchange', follow);
    line.on('destroy', follow);
    line.card.on('change', follow);
    this.foot.before(line);
    this.limitRemoval();
    return line;
  }

  /** The first line stays. */
  protected limitRemoval(): void {
    for (const [index, line] of this.lines.entries()) line.isRemovable = index > 0;
  }

  protected override build(): void {
    this.append(this.foot);
  }
}
