import type { Income } from '../../model/Income';
import type { Invoice } from '../../model/Invoice';
import type { SponsorInvoice } from '../../model/SponsorInvoice';
import { addDays, today, toSeconds } from '../../platform/DateUtils';
import { type Child, create, DateTimePickerField, FieldSet, Form, NumberField, TextAreaField } from '../../platform/ui';
import { EditorScreen } from '../../ui/EditorScreen';
import type { Refusal } from '../../ui/refuse';
import { loadVatPercent } from '../documents/vatPercent';
import { type Billable, type BillableGroup, BillableItems } from './BillableItems';

/**
 * The base of the screens that issue one invoice for many things: for all that was done up to a day and never billed,
 * but for what the user unticks. The invoice carries the moment at which it is confirmed.
 */
export abstract class BillingEditor<R extends SponsorInvoice | Income, I extends Billable> extends EditorScreen<R> {
  static override readonly tag: string = 'billing-editor';

  protected override readonly ownFields: readonly string[] = ['all', 'option'];
  protected readonly items = create(BillableItems<I>);
  protected readonly comment = create(TextAreaField, { name: 'comment', label: 'הערה' });
  readonly #lastDay = create(DateTimePickerField, { label: 'הצג רשומות עד', dateFormat: 'j/n/y', value: today() });
  readonly #vat = create(NumberField, { label: 'מע"מ', disabled: true, children: '%' });

  protected abstract readonly instructions: string;
  /** What took place before the limit. */
  protected abstract loadGroups(limit: Date): Promise<readonly BillableGroup<I>[]>;
  /** What is wrong with the fields of the screen's own. */
  protected check?(): Promise<Refusal | undefined>;

  /** What stands above the fields that all of these screens have, and between these. */
  protected readonly head: Child = undefined;
  protected readonly details: Child = undefined;

  protected override build(): void {
    this.append(
      <Form>
        {this.head}
        <FieldSet instructions={this.instructions}>
          {this.#lastDay}
          {this.#vat}
          {this.details}
          {this.comment}
        </FieldSet>
        {this.items}
      </Form>,
    );
  }

  protected override initialize(): void {
    super.initialize();
    this.#lastDay.on('change', () => this.run(() => this.#list()));
    // Some of it may have been done, or billed, only now.
    this.whenBack(() => void this.run(async () => this.items.renew(await this.#loadDay()), { mask: false }));
  }

  #loadDay(): Promise<readonly BillableGroup<I>[]> {
    return this.loadGroups(addDays(this.#lastDay.value ?? today(), 1));
  }

  async #list(): Promise<void> {
    // Nothing of another day may be billed, should this one not load.
    this.items.groups = [];
    this.items.groups = await this.#loadDay();
  }

  /** Another screen may have billed or changed some of it meanwhile. */
  async #refuseChanges(): Promise<Refusal | undefined> {
    const groups = await this.#loadDay();
    const prices = new Map(groups.flatMap(({ items }) => items.map(({ id, price }) => [id, price] as const)));
    if (this.items.ticked.every(({ id, price }) => prices.get(id) === price)) return undefined;
    this.items.renew(groups);
    return 'חלק מהרשומות השתנו או חויבו בינתיים. יש לבדוק את הרשימה המעודכנת';
  }

  protected override shown(record: R) {
    const document = record.getDocument();
    return [record, document, document.getEntry()];
  }

  protected override async fill(record: R): Promise<void> {
    await super.fill(record);
    const { isZeroVat } = record.getDocument() as Invoice;
    this.#vat.value = await loadVatPercent(new Date(), isZeroVat === 1);
    await this.#list();
  }

  protected override async validate(): Promise<Refusal | undefined> {
    if (!this.items.ticked.length) return 'אין רשומות לחיוב';
    const refusal = (await this.#refuseChanges()) ?? (await this.check?.());
    return refusal ?? (this.items.total === 0 ? 'הסכום לא יכול להיות 0' : undefined);
  }

  protected override read(record: R): void {
    super.read(record);
    const invoice = record.getDocument() as Invoice;
    const now = toSeconds(new Date());
    invoice.sum = this.items.total;
    invoice.getEntry().setData({ start: now, finish: now });
  }
}
