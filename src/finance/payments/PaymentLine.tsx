import { roundToCents } from '../../core/money';
import { CreditPayment } from '../../model/CreditPayment';
import { Button, create, type Field, NumberField, SelectField } from '../../platform/ui';
import { FieldSet } from '../../platform/ui/fields/FieldSet';
import type { Refusal } from '../../ui/refuse';
import { run } from '../../ui/run';
import { CardClearing } from './CardClearing';
import { loadEarlierPayment, type Payer } from './earlierPayments';
import { type MethodName, methodNames, methodOf, type Payment } from './methods';

const options = methodNames.map((value) => ({ text: methodOf(value).text, value }));

/** One payment: its method, its sum, and what the method needs. */
export class PaymentLine extends FieldSet {
  static override readonly tag: string = 'payment-line';

  /** Whose earlier payments a new line begins with. */
  payer: Payer | undefined;
  /** No card is charged where the school pays back. */
  isCredit = false;
  /** The first line stays. */
  isRemovable = true;

  readonly card = create(CardClearing, { hidden: true });
  readonly #method = create(SelectField<MethodName>, { name: 'paymentMethodType', label: 'אמצעי תשלום', options });
  readonly #sum = create(NumberField, { name: 'sum', label: 'סכום' });
  /** What was typed for a method stays while another is chosen. */
  readonly #details = new Map<MethodName, readonly Field[]>();
  readonly #payments = new Map<MethodName, Payment>();

  get #chosen(): MethodName {
    return this.#method.value ?? 'cash';
  }

  /** Without anything below a cent; 0 while the field is empty. */
  get sum(): number {
    return roundToCents(this.#sum.value ?? 0);
  }

  /** Shows a stored payment, with the sum as it is typed. */
  assign(method: MethodName, payment: Payment): void {
    this.payer = undefined;
    this.#payments.set(method, payment);
    this.#method.setValue(method, { silent: true });
    this.#showDetails();
    for (const field of this.#detailsOf(method)) field.storedValue = payment.get(field.name);
    this.#sum.value = Math.abs(payment.sum);
    if (payment instanceof CreditPayment) this.card.assign(payment);
  }

  /** The payment as it is to be stored; for a line that showed a stored one, that record as long as the method stays. */
  read(): Payment {
    const method = this.#chosen;
    const payment = this.#payments.get(method) ?? new (methodOf(method).record)();
    this.#payments.set(method, payment);
    for (const field of this.#detailsOf(method)) payment.set(field.name, field.storedValue);
    payment.sum = this.isCredit ? -this.sum : this.sum;
    if (payment instanceof CreditPayment) this.card.write(payment);
    return payment;
  }

  check(): Refusal | undefined {
    if (this.sum <= 0) return { message: 'יש להקיש סכום גדול מאפס', field: this.#sum };
    const { needs = {} } = methodOf(this.#chosen);
    const field = this.#detailsOf(this.#chosen).find(({ name, value }) => name in needs && !(Number(value) > 0));
    return field && { message: needs[field.name]!, field };
  }

  #detailsOf(method: MethodName): readonly Field[] {
    const made = this.#details.get(method) ?? methodOf(method).fields?.() ?? [];
    if (!this.#details.has(method)) this.add(made, this.card);
    this.#details.set(method, made);
    return made;
  }

  #showDetails(): void {
    const chosen = this.#chosen;
    this.#detailsOf(chosen);
    for (const [method, fields] of this.#details) for (const field of fields) field.hidden = method !== chosen;
    this.card.hidden = this.isCredit || chosen !== 'credit';
  }

  /** While a card pays or once it has paid, the line is what was paid. */
  #followCard(): void {
    const isFixed = this.card.isOpen || this.card.isCleared;
    this.#sum.disabled = isFixed;
    this.#method.disabled = this.card.isCleared;
    for (const field of this.#detailsOf('credit')) field.hidden = isFixed;
  }

  async #changeMethod(method: MethodName, old: MethodName): Promise<void> {
    if (old === 'credit' && (this.card.isOpen || this.card.isCleared)) {
      this.#method.setValue(old, { silent: true });
      if (!(await this.card.release())) return;
      this.#method.setValue(method, { silent: true });
    }
    this.#showDetails();
    if (!this.payer) return;
    const earlier: Record<string, unknown> = { ...(await loadEarlierPayment(method, this.payer)) };
    for (const field of this.#detailsOf(method)) {
      if (!field.value && field.name in earlier) field.storedValue = earlier[field.name];
    }
  }

  async #remove(): Promise<void> {
    if (await this.card.release()) this.destroy();
  }

  protected override build(): void {
    this.title = 'פרטי תשלום';
    super.build([this.#method, this.#sum, this.card]);
    if (!this.isRemovable) return;
    const remove = () => run(() => this.#remove(), { mask: false });
    this.add(
      <div class="field-set-buttons">
        <Button text="הסר אמצעי תשלום זה" icon="delete" look="danger" onTap={remove} />
      </div>,
    );
  }

  protected override initialize(): void {
    this.#method.on('change', (_field, method, old) => {
      void run(() => this.#changeMethod(method ?? 'cash', old ?? 'cash'), { mask: false });
    });
    this.#sum.on('change', () => {
      this.card.sum = this.sum;
    });
    this.card.on('change', () => this.#followCard());
  }
}
