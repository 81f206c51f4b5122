import { DockedBar } from '../../platform/ui';
import type { Payer } from './earlierPayments';
import { PartnerPaymentLine } from './PartnerPaymentLine';
import type { PaymentLine } from './PaymentLine';
import { PaymentLines } from './PaymentLines';
import './PartnerPayments.css';

/** The payments of an income or an expense, which have a tab of their own and the bar's button for more. */
export class PartnerPayments extends PaymentLines {
  static override readonly tag: string = 'partner-payments';

  /** Nobody in particular, unless an income names its client. */
  override payer: Payer | undefined = { kind: 'client', id: 0, name: '' };

  protected override readonly lineClass = PartnerPaymentLine;
  readonly #total = (<bdi>0</bdi>) as HTMLElement;
  protected override readonly foot = (
    <DockedBar edge="bottom">
      <span>
        סך תשלומים:{'\u00a0'}
        {this.#total}
      </span>
    </DockedBar>
  ) as HTMLElement;

  /** Whether there is a line, be it an empty one. */
  get hasLines(): boolean {
    return this.lines.length > 0;
  }

  /** Lets the user type the only sum. */
  begin(): void {
    if (!this.hasLines) this.add();
    const [line, ...others] = this.lines;
    if (!others.length && !line!.sum) line!.focusSum();
  }

  override add(): PaymentLine {
    const line = super.add();
    line.scrollIntoView({ behavior: 'smooth', block: 'center' });
    return line;
  }

  /** One line stays, whichever. */
  protected override limitRemoval(): void {
    for (const line of this.lines) line.isRemovable = this.lines.length > 1;
  }

  protected override initialize(): void {
    this.on('totalchange', () => {
      this.#total.textContent = String(this.total);
    });
  }
}
