import { roundToCents, toCents } from '../../core/money';
import type { Receipt } from '../../model/Receipt';
import { Button, Component, create } from '../../platform/ui';
import type { Refusal } from '../../ui/refuse';
import type { Payer } from './earlierPayments';
import { type MethodName, methodNames, methodOf } from './methods';
import { PaymentLine } from './PaymentLine';
import './PaymentLines.css';

/** How a document was paid, in one line or several. Sums are shown and typed above 0, also where they are paid back. */
export class PaymentLines extends Component {
  static override readonly tag: string = 'payment-lines';

  /** Whose earlier payments new lines begin with; none for a stored document. */
  payer: Payer | undefined;
  /** For the documents that pay back: their payments are stored below 0. */
  isCredit = false;
  /** Asked before a card is charged: afterwards the document must be stored. */
  mayCharge: (() => boolean | Promise<boolean>) | undefined;

  readonly #more = (
    <div class="payment-lines-more">
      <Button text="הוסף אמצעי תשלום נוסף" icon="add" onTap={() => this.#add()} />
    </div>
  ) as HTMLElement;

  get #lines(): PaymentLine[] {
    return this.all(PaymentLine);
  }

  /** What all lines come to. */
  get total(): number {
    return roundToCents(this.#lines.reduce((cents, { sum }) => cents + toCents(sum), 0) / 100);
  }

  /** Shows the payments of a document: those of a stored receipt, or an empty line. */
  assign(receipt?: Receipt): void {
    for (const line of this.#lines) line.destroy();
    for (const method of methodNames) {
      for (const payment of receipt?.[methodOf(method).list] ?? []) this.#add().assign(method, payment);
    }
    if (!this.#lines.length) this.#add();
  }

  /** Writes the lines into their receipt. Stored payments that are no longer shown are marked as deleted. */
  write(receipt: Receipt): void {
    const payments = this.#lines.map((line) => line.read());
    for (const method of methodNames) this.#writeMethod(receipt, method, new Set(payments));
    receipt.readonly_sum = this.isCredit ? -this.total : this.total;
  }

  #writeMethod(receipt: Receipt, method: MethodName, payments: Set<unknown>): void {
    const { list, record } = methodOf(method);
    const kept = receipt[list];
    const stored = [...kept.allRecords].filter(({ phantom }) => !phantom);
    for (const payment of stored) payment.isDeleted = payments.has(payment) ? 0 : 1;
    const added = [...payments].filter((payment) => payment instanceof record && !stored.includes(payment as never));
    kept.setRecords([...stored, ...added] as never);
  }

  /** What is wrong with the lines, if anything. */
  check(): Refusal | undefined {
    for (const line of this.#lines) {
      const refusal = line.check();
      if (refusal) return refusal;
    }
    return undefined;
  }

  /** Asks what came of the payments by card. False when the document can't be stored yet; the user knows why. */
  async settle(): Promise<boolean> {
    for (const { card } of this.#lines) if (!(await card.settle())) return false;
    return true;
  }

  /** Whether the user may leave without storing the document: not once a card was charged. */
  async release(): Promise<boolean> {
    for (const { card } of this.#lines) if (card.isPending && !(await card.release())) return false;
    return true;
  }

  #add(): PaymentLine {
    const { payer, isCredit } = this;
    const line = create(PaymentLine, { payer, isCredit, isRemovable: this.#lines.length > 0 });
    line.card.mayCharge = () => this.mayCharge?.() ?? true;
    this.#more.before(line);
    return line;
  }

  protected override build(): void {
    this.append(this.#more);
  }
}
