import { type CardAnswer, type CardTransaction, receiptsManager } from '../../managers/ReceiptsManager';
import type { CreditPayment } from '../../model/CreditPayment';
import { alert, ask, Button, Component, type ComponentEvents, create, Frame } from '../../platform/ui';
import { toast } from '../../platform/ui/toast';
import { requireNetwork } from '../../ui/requireNetwork';
import { run } from '../../ui/run';
import { clearingAddress, getTerminal, newTransactionId } from './clearingAddress';
import { CLEARED, forgetCharge, rememberCharge } from './openCharges';
import './CardClearing.css';

/**
 * Charges a card on the gateway's own page. That page tells only the server what came of it, so whoever needs to know
 * asks: whenever that page moves on, before the line is stored, and before it goes. Another payment is offered only once
 * this one was refused or given up; else the card might be charged twice.
 */
export class CardClearing extends Component {
  static override readonly tag: string = 'card-clearing';
  declare readonly events: ComponentEvents & { change: [] };

  /** Asked before a card is charged: afterwards the document must be stored. */
  mayCharge: (() => boolean | Promise<boolean>) | undefined;
  /** Whose payment it is, as people read it. */
  getPayer: () => string = () => '';

  #sum = 0;
  /** Names the latest payment. */
  #guid = '';
  #transaction: CardTransaction | undefined;
  #isStored = false;
  /** The refusal may have come while the user was confirming the document, so it is told again before that is stored. */
  #isRefused = false;
  /** The gateway's page, as long as the answer isn't known. */
  #frame: Frame | undefined;
  readonly #button = create(Button, {
    text: 'סליקה',
    icon: 'Money',
    onTap: () => run(() => this.#begin(), { mask: false }),
  });
  readonly #bar = (<div class="field-set-buttons">{this.#button}</div>) as HTMLElement;

  set sum(sum: number) {
    this.#sum = sum;
    this.#refresh();
  }
  /** A payment has begun, and may have charged the card. */
  get isOpen(): boolean {
    return this.#frame !== undefined;
  }
  get isCleared(): boolean {
    return this.#transaction !== undefined;
  }
  /** Leaving now could lose money that the card paid. */
  get isPending(): boolean {
    return !this.#isStored && (this.isOpen || this.isCleared);
  }

  /** Shows a stored payment. One that wasn't cleared then isn't cleared later. */
  assign({ isPaymentClearing, transactionConfirmCode, lastCreditDigits }: CreditPayment): void {
    this.#isStored = true;
    if (isPaymentClearing) this.#end({ response: CLEARED, transactionConfirmCode, lastCreditDigits });
    else this.#bar.hidden = true;
  }

  /** Marks a payment that was cleared. */
  write(payment: CreditPayment): void {
    if (!this.#transaction) return;
    const { transactionConfirmCode, lastCreditDigits } = this.#transaction;
    payment.setData({ isPaymentClearing: 1, transactionConfirmCode, lastCreditDigits });
  }

  /** The document is stored, with what the card paid. */
  keep(): void {
    this.#isStored = true;
    void forgetCharge(this.#guid);
  }

  #refresh(): void {
    this.#button.text = this.isCleared ? 'שולם בסליקה' : 'סליקה';
    this.#button.disabled = this.isOpen || this.isCleared || !(this.#sum > 0) || !getTerminal();
  }

  async #begin(): Promise<void> {
    // A second tap would charge the card once more.
    this.#button.disabled = true;
    try {
      await this.#open();
    } finally {
      this.#refresh();
    }
  }

  async #open(): Promise<void> {
    if (this.mayCharge && !(await this.mayCharge())) return;
    // A page that never came can't be told from one that charged the card.
    if (!(await requireNetwork())) return;
    const guid = newTransactionId();
    await rememberCharge(guid, this.#sum, this.getPayer());
    this.#guid = guid;
    this.#isRefused = false;
    this.#frame = create(Frame, { title: 'תשלום בכרטיס אשראי', address: clearingAddress(this.#sum, guid) });
    this.#frame.on('load', () => this.#follow());
    this.prepend(this.#frame);
    this.emit('change');
    this.#frame.scrollIntoView({ block: 'center' });
  }

  /** Once the card has paid, the page goes: the device's back button would lead to it again, and it would charge twice. */
  async #follow(): Promise<void> {
    const guid = this.#guid;
    const answer = await receiptsManager.getTransactionResponseByGuid(guid);
    if (!this.isOpen || guid !== this.#guid || typeof answer !== 'object') return;
    if (this.#accept(answer)) return;
    this.#isRefused = true;
    toast('התשלום נדחה, הכרטיס לא חויב', 4000);
  }

  /** Whether the card has paid. */
  #accept(answer: CardTransaction): boolean {
    const isCleared = answer.response === CLEARED;
    if (!isCleared) void forgetCharge(this.#guid);
    this.#end(isCleared ? answer : undefined);
    return isCleared;
  }

  #end(transaction?: CardTransaction): void {
    this.#transaction = transaction;
    this.#frame?.destroy();
    this.#frame = undefined;
    this.#refresh();
    this.emit('change');
  }

  /** Asks for the answer until there is one, or the user decides without it; undefined: goes back to the payment. */
  async #learn(decision: string): Promise<'cleared' | 'declined' | 'unknown' | undefined> {
    for (;;) {
      if (this.isCleared) return 'cleared';
      let answer = 'unanswered' as CardAnswer;
      await run(async () => {
        answer = await receiptsManager.getTransactionResponseByGuid(this.#guid);
      });
      if (typeof answer === 'object') return this.#accept(answer) ? 'cleared' : 'declined';
      const reason = answer === 'unknown' ? 'עוד לא התקבלה תשובה על התשלום.' : 'אין תשובה מהשרת.';
      const choice = await ask<'again' | 'unknown' | undefined>({
        title: 'לא ידוע אם הכרטיס חויב',
        message: `${reason} ייתכן שהכרטיס חויב או יחויב.`,
        choices: [
          { text: 'בדוק שוב', value: 'again', look: 'strong' },
          { text: decision, value: 'unknown' },
          { text: 'חזור לתשלום', value: undefined },
        ],
      });
      // The card may have paid while the user was asked.
      if (!choice || (choice === 'unknown' && !this.isCleared)) return choice;
    }
  }

  /** Whether the document may be stored. The user has heard why not, or says that it is stored as not cleared. */
  async settle(): Promise<boolean> {
    if (this.hidden || !(this.isOpen || this.#isRefused)) return true;
    const outcome = this.isOpen ? await this.#learn('שמור ללא סליקה') : 'declined';
    if (outcome === 'declined') {
      this.#isRefused = false;
      await alert('התשלום נדחה', 'הכרטיס לא חויב. ניתן לנסות שוב או לבחור אמצעי תשלום אחר.');
    }
    return outcome === 'cleared' || outcome === 'unknown';
  }

  /** Whether the payment may go without a document. One that charged the card may not. */
  async release(): Promise<boolean> {
    const outcome = this.isOpen ? await this.#learn('ותר על התשלום') : this.isCleared ? 'cleared' : 'declined';
    if (outcome === 'cleared') await alert('הכרטיס חויב', 'התשלום עבר, ולכן השורה נשארת במסמך. יש לשמור אותו.');
    if (outcome === 'unknown') {
      // Should the card pay after all, the next start tells of it.
      this.#guid = '';
      this.#end();
    }
    return outcome === 'declined' || outcome === 'unknown';
  }

  protected override build(): void {
    this.append(this.#bar);
    this.#refresh();
    // A page that is closed or loaded anew would forget what the card paid.
    const keep = (event: Event) => this.isPending && event.preventDefault();
    window.addEventListener('beforeunload', keep);
    this.whenDestroyed(() => window.removeEventListener('beforeunload', keep));
  }
}
