/*
 * Keeps one payment being edited: a method, a sum, the detail fields of each method and a card
 * clearing. Fields and records are made when a method first needs them and then kept per method,
 * so switching back finds both. A stored payment comes in through assign and goes out through
 * read, which also lets the card mark what it cleared. The card's change event locks the line, and
 * leaving credit or removing the line first asks the card to release the payment.
 */
import { roundToCents } from '../../core/money';
import { CreditPayment } from '../../model/CreditPayment';
import { Button, type ComponentEvents, create, type Field, NumberField, SelectField } from '../../platform/ui';
import { FieldSet } from '../../platform/ui/fields/FieldSet';
import type { Refusal } from '../../ui/refuse';
import { run } from '../../ui/run';
import { CardClearing } from './CardClearing';
import { loadEarlierPayment, type Payer } from './earlierPayments';
import { type MethodName, type Methods, methods, type Payment } from './methods';

/** One payment: its method, its sum, and what the method needs. */
export class PaymentLine extends FieldSet {
  static override readonly tag: string = 'payment-line';
  declare readonly events: ComponentEvents & { sumchange: [] };

  /** Whose earlier payments a new line begins with. */
  payer: (() => Payer | undefined) | undefined;
  #isCredit = false;

  readonly card = create(CardClearing, { hidden: true });
  protected readonly methods: Methods = methods;
  protected readonly method = create(SelectField<MethodName>, { name: 'paymentMethodType', label: 'אמצעי תשלום' });
  readonly #sum = create(NumberField, { name: 'sum', label: 'סכום' });
  /** What was typed for a method stays while another is chosen. */
  readonly #details = new Map<MethodName, readonly Field[]>();
  readonly #payments = new Map<MethodName, Payment>();
  readonly #removal = (
    <div class="field-set-buttons">
      <Button
        text="הסר אמצעי תשלום זה"
        icon="delete"
        look="danger"
        onTap={() => run(() => this.#remove(), { mask: false })}
      />
    </div>
  ) as HTMLElement;

  /** No card is charged where the school pays back. */
  get isCredit(): boolean {
    return this.#isCredit;
  }
  set isCredit(isCredit: boolean) {
    this.#isCredit = isCredit;
    this.#showCard();
  }
  set isRemovable(isRemovable: boolean) {
    this.#removal.hidden = !isRemovable;
  }

  get #chosen(): MethodName {
    return this.method.value ?? 'cash';
  }

  /** Without anything below a cent; 0 while the field is empty. */
  get sum(): number {
    return roundToCents(this.#sum.value ?? 0);
  }
  set sum(sum: number) {
    this.#sum.value = sum;
  }

  focusSum(): void {
    this.#sum.focus();
  }

  /** Shows a stored payment, with the sum as it is typed. */
  assign(method: MethodName, payment: Payment): void {
    // Without a payer, a later change of method fills nothing in from earlier payments.
    this.payer = undefined;
    this.#payments.set(method, payment);
    // Silent, since a change event would start #changeMethod.
    this.method.setValue(method, { silent: true });
    this.#showDetails();
    for (const field of this.#detailsOf(method)) field.storedValue = payment.get(field.name);
    // Depends on isCredit, which therefore has to be set before: a stored -80 then shows as 80,
    // and read() turns it back.
    this.#sum.value = this.isCredit ? -payment.sum : payment.sum;
    // Comes after #showDetails, which unhides the credit fields: a cleared payment makes the card
    // emit change, and #followCard hides them again.
    if (payment instanceof CreditPayment) this.card.assign(payment);
  }

  /** The payment as it is to be stored; for a line that showed a stored one, that record as long as the method stays. */
  read(): Payment {
    const method = this.#chosen;
    const payment = this.#payments.get(method) ?? new this.methods[method].record();
    this.#payments.set(method, payment);
    for (const field of this.#detailsOf(method)) payment.set(field.name, field.storedValue);
    payment.sum = this.isCredit ? -this.sum : this.sum;
    if (payment instanceof CreditPayment) this.card.write(payment);
    return payment;
  }

  check(): Refusal | undefined {
    if (this.sum <= 0) return { message: 'יש להקיש סכום גדול מאפס', field: this.#sum };
    const { needs = {} } = this.methods[this.#chosen];
    // Empty, zero, negative and non-numeric values all fail, as Number gives 0 or NaN for them.
    // The first such field is reported.
    const field = this.#detailsOf(this.#chosen).find(({ name, value }) => name in needs && !(Number(value) > 0));
    return field && { message: needs[field.name]!, field };
  }

  /**
   * Makes a method's fields on first use and adds them to the set just once. A method without
   * fields gets an empty list.
   */
  #detailsOf(method: MethodName): readonly Field[] {
    const made = this.#details.get(method) ?? this.methods[method].fields?.() ?? [];
    if (!this.#details.has(method)) this.add(made, this.card);
    this.#details.set(method, made);
    return made;
  }

  #showDetails(): void {
    const chosen = this.#chosen;
    this.#detailsOf(chosen);
    for (const [method, fields] of this.#details) for (const field of fields) field.hidden = method !== chosen;
    this.#showCard();
  }

  #showCard(): void {
    this.card.hidden = this.isCredit || this.#chosen !== 'credit';
  }

  /** While a card pays or once it has paid, the line is what was paid. */
  #followCard(): void {
    // An open payment fixes the sum but leaves the method free, because #changeMethod can still
    // ask the card to release it. Once cleared, both are fixed.
    const isFixed = this.card.isOpen || this.card.isCleared;
    this.#sum.disabled = isFixed;
    this.method.disabled = this.card.isCleared;
    for (const field of this.#detailsOf('credit')) field.hidden = isFixed;
  }

  async #changeMethod(method: MethodName, old: MethodName): Promise<void> {
    if (old === 'credit' && (this.card.isOpen || this.card.isCleared)) {
      // The select already holds the new method here. It goes back to credit while the card is
      // asked, so that a refusal leaves the line as it was.
      this.method.setValue(old, { silent: true });
      if (!(await this.card.release())) return;
      this.method.setValue(method, { silent: true });
    }
    // Has to follow the release: giving up a payment makes #followCard unhide the credit fields,
    // and this hides them again for the new method.
    this.#showDetails();
    const payer = this.payer?.();
    if (!payer) return;
    const earlier: Record<string, unknown> = { ...(await loadEarlierPayment(method, payer)) };
    for (const field of this.#detailsOf(method)) {
      // Only empty fields are filled, so what was typed wins over the earlier payment.
      if (!field.value && field.name in earlier) field.storedValue = earlier[field.name];
    }
  }

  async #remove(): Promise<void> {
    // A card that was never charged releases at once. One that has paid refuses, and the line
    // stays.
    if (await this.card.release()) this.destroy();
  }

  protected override build(): void {
    this.title = 'פרטי תשלום';
    // Reads the table through this.methods, so a subclass that overrides it also changes the
    // choices.
    this.method.options = Object.entries(this.methods).map(([name, { text }]) => ({ text, value: name as MethodName }));
    super.build([this.method, this.#sum, this.card, this.#removal]);
  }

  protected override initialize(): void {
    this.method.on('change', (_field, method, old) => {
      void run(() => this.#changeMethod(method ?? 'cash', old ?? 'cash'), { mask: false });
    });
    this.#sum.on('change', () => {
      // The card gets the rounded sum, the same amount that read() stores, and its button stays
      // disabled until that is above zero.
      this.card.sum = this.sum;
      this.emit('sumchange');
    });
    this.card.on('change', () => this.#followCard());
  }
}
