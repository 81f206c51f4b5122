/*
 * Edits an income or an expense together with its document and payments. Filling shows the stored
 * values, after which the pressed type and sign decide whether the sum is typed or follows the
 * payments. Reading carries the fields into the item, its document and its receipt, creating the
 * document first for a new item, and the payments are kept only once storing has succeeded. The
 * two bars hold the state from which the kind is derived whenever it is needed. Subclasses supply
 * the rows and attach a new document to its item.
 */
import { roundToCents } from '../../core/money';
import { getDataForSelectFromStore } from '../../core/selectOptions';
import { EntryEditor } from '../../entries/EntryEditor';
import { TimeFields } from '../../entries/TimeFields';
import { settingsManager } from '../../managers/SettingsManager';
import { teachersManager } from '../../managers/TeachersManager';
import { vehiclesManager } from '../../managers/VehiclesManager';
import type { Expense } from '../../model/Expense';
import type { Income } from '../../model/Income';
import { Invoice } from '../../model/Invoice';
import { Receipt } from '../../model/Receipt';
import {
  type Child,
  create,
  FieldSet,
  Form,
  NumberField,
  SegmentedButton,
  SelectField,
  Tab,
  TabPanel,
  TextField,
} from '../../platform/ui';
import type { Refusal } from '../../ui/refuse';
import type { DocumentKind } from '../documents/kinds';
import { newDocument } from '../documents/newDocument';
import { PartnerPayments } from '../payments/PartnerPayments';
import { ChoiceRow } from './ChoiceRow';

/**
 * The keys must equal the names of the options of the type bar, since the kind is looked up by the
 * pressed name. The cast made there would hide a mismatch from the type checker.
 */
const kinds = {
  typeInvoiceReceipt: { isInvoice: true, hasPayments: true },
  typeReceipt: { isInvoice: false, hasPayments: true },
  typeInvoice: { isInvoice: true, hasPayments: false },
};

/** What incomes and expenses say of whether they buy for use or for years. */
export const essences = [
  { name: 'regular', text: 'רגיל' },
  { name: 'equipment', text: 'ציוד ונכסים קבועים' },
];

/**
 * The base of the editors of incomes and expenses: one document of a client or a supplier, and on a tab of its own how it
 * was paid. Sums are typed above 0 and stored below where the document pays back.
 */
export abstract class MoneyItemEditor<R extends Income | Expense> extends EntryEditor<R> {
  static override readonly tag: string = 'money-item-editor';

  protected override readonly times: TimeFields = create(TimeFields, { hasDuration: false });
  protected readonly payments = create(PartnerPayments);
  protected readonly sum = create(NumberField, { name: 'sum', label: 'סכום', value: 0 });
  protected readonly amount = create(NumberField, { name: 'amount', label: 'כמות', value: 1 });
  protected readonly manualNumber = create(TextField, {
    name: 'manualNumber',
    label: 'מספר מסמך ידני',
    labelWidth: '50%',
  });
  protected readonly essence = create(SegmentedButton, { options: essences, pressed: 'regular' });
  protected readonly type = create(SegmentedButton, {
    options: [
      { name: 'typeInvoiceReceipt', text: 'חשבונית/קבלה' },
      { name: 'typeReceipt', text: 'קבלה' },
      { name: 'typeInvoice', text: 'חשבונית' },
    ],
    pressed: 'typeInvoiceReceipt',
  });
  protected readonly sign = create(SegmentedButton, {
    ariaLabel: 'חיוב או זיכוי',
    options: [
      { name: 'type2Normal', text: 'רגיל' },
      { name: 'type2Reimburse', text: 'זיכוי' },
    ],
    pressed: 'type2Normal',
  });
  readonly #teacher = create(SelectField<number>, { name: 'teacherId', label: 'מורה', hidden: true });
  readonly #vehicle = create(SelectField<number>, { name: 'vehicleId', label: 'רכב' });
  readonly #paymentsTab = create(Tab, {
    name: 'payments',
    title: 'אמצעי תשלום',
    icon: 'Money',
    children: this.payments,
  });
  readonly #tabs = create(TabPanel);
  /** The sum of an invoice, while another kind of document shows what its payments come to. */
  #typedSum: number | null = 0;

  /** The document's rows, from the partner down. */
  protected abstract buildRows(): Child;

  /** Gives a new item its document. */
  protected abstract issue(item: R, document: Invoice | Receipt): void;

  /**
   * Worked out anew on each call, so it can't lag behind the bars. With typeReceipt and
   * type2Reimburse pressed it gives isInvoice false, hasPayments true and isCredit true.
   */
  protected get kind(): DocumentKind {
    return { ...kinds[this.type.pressed as keyof typeof kinds], isCredit: this.sign.pressed === 'type2Reimburse' };
  }

  /** Who taught and on what it was earned or spent, for whoever tells them apart. */
  protected readonly attribution: Child = [this.#teacher, this.#vehicle];

  protected get kindRows(): Child {
    return [create(ChoiceRow, { label: 'סוג', bar: this.type }), create(ChoiceRow, { bar: this.sign })];
  }

  protected override buildFields(): Child {
    return (
      <>
        {this.times}
        <FieldSet>{this.buildRows()}</FieldSet>
      </>
    );
  }

  protected override build(): void {
    this.#tabs.add(
      this.#paymentsTab,
      create(Tab, { name: 'general', title: 'כללי', icon: 'About', children: <Form>{this.buildFields()}</Form> }),
    );
    // The payments tab is first in the row, but the editor opens on the general one.
    this.#tabs.active = 'general';
    this.append(this.#tabs);
  }

  protected override initialize(): void {
    super.initialize();
    // The add button adds a payment, so it shows on the payments tab alone. Entering that tab also
    // begins the payments, which gives a new item a line to fill in.
    this.#tabs.on('activeitemchange', (_panel, { name }) => {
      this.addButtonVisible = name === 'payments';
      if (name === 'payments') this.payments.begin();
    });
    this.sum.on('tap', () => this.openPayments());
    this.payments.on('totalchange', () => this.followPayments());
    // A toggle tells of a button going up as well as down, and only the one going down counts.
    // Without a record there is nothing yet to adapt to the kind.
    for (const bar of [this.type, this.sign]) {
      bar.on('toggle', (_bar, _button, isDown) => {
        if (isDown && this.record) this.followKind();
      });
    }
  }

  /** Shows how it was paid, if it was. */
  protected openPayments(): void {
    if (this.kind.hasPayments) this.#tabs.activate('payments');
  }

  protected override addItem(): void {
    this.payments.add();
  }

  /** Once a card pays, the document is what was paid. */
  protected followPayments(): void {
    if (this.kind.hasPayments) this.sum.value = this.payments.total;
    if (this.record?.phantom) this.type.disabled = this.sign.disabled = this.payments.isPaying;
  }

  /** The user has chosen another kind of document. */
  protected followKind(): void {
    this.showKind();
  }

  /** Shows the fields as the kind of the document needs them. */
  protected showKind(): void {
    // A sum that is still enabled was typed, so it is remembered before the total of the payments
    // replaces it. A disabled one already shows a total and must not overwrite what was typed. For
    // example, 50 typed on an invoice gives way to a total of 0 when a receipt is added, and
    // returns when the user goes back. Had the payments come to 30, that 30 would stay, because
    // only an empty sum or 0 is replaced.
    const { hasPayments, isCredit } = this.kind;
    if (hasPayments && !this.sum.disabled) this.#typedSum = this.sum.value;
    else if (!hasPayments) this.sum.value ||= this.#typedSum;
    this.sum.disabled = hasPayments;
    this.#paymentsTab.disabled = !hasPayments;
    this.payments.isCredit = isCredit;
    if (hasPayments) this.sum.value = this.payments.total;
  }

  protected override shown(item: R) {
    const document = item.findDocument();
    // An item may have no document, and a document no receipt. Those are dropped here, before each
    // remaining one is asked for its entry.
    const documents = [document, document?.getReceipt()].filter((one) => one !== undefined);
    return [item, item.getEntry(), ...documents, ...documents.map((one) => one.getEntry())];
  }

  protected override async fill(item: R): Promise<void> {
    await super.fill(item);
    await this.#fillAttribution(item);
    const isExempt = settingsManager.getUserSetting('exemptBusiness') === 1;
    if (item.phantom) {
      // A new item of an exempt business starts as a receipt. A stored invoice keeps its kind, and
      // with it the other buttons stay visible below.
      if (isExempt) this.type.pressed = 'typeReceipt';
    } else {
      this.#fillDocument(item);
    }
    // A business that is exempt from VAT issues receipts alone.
    if (isExempt && !this.kind.isInvoice) {
      for (const button of this.type.buttons) button.hidden = button.name !== 'typeReceipt';
    }
    // Comes last because it relies on the type, the sign and the payments as they were set above.
    this.showKind();
  }

  protected override async offerAnew(): Promise<void> {
    const teachers = getDataForSelectFromStore(await teachersManager.loadActiveTeachers(), (one) =>
      one.getFormattedName(),
    );
    // With fewer than two teachers there is nothing to tell apart. The field is then hidden, and
    // reading leaves the item's teacher as it is.
    this.#teacher.hidden = teachers.length < 2;
    this.#teacher.options = [{ text: 'כל המורים', value: 0 }, ...teachers];
    this.#vehicle.options = [{ text: 'כל הרכבים', value: 0 }, ...vehiclesManager.getFormattedVehiclesIdPickerData()];
  }

  async #fillAttribution({ teacherId, vehicleId, teacher, vehicle, phantom }: R): Promise<void> {
    // The options must be there before one of them is chosen. The name is passed along with the id
    // below, as the active teachers loaded here need not include the one on a stored item.
    await this.offerAnew();
    if (phantom) return;
    if (teacher) this.#teacher.choose({ text: teacher.getFormattedName(), value: teacherId });
    if (vehicle) this.#vehicle.choose({ text: vehicle.toStringDescriptionOrLicensePlate(), value: vehicleId });
  }

  /** The kind of a stored document stays. */
  #fillDocument(item: R): void {
    const document = item.getDocument();
    const isInvoice = document instanceof Invoice;
    const type = !isInvoice ? 'typeReceipt' : document.isInvoiceAndReceipt() ? 'typeInvoiceReceipt' : 'typeInvoice';
    // Silent, so that the toggle doesn't adapt the editor to the new kind while the other fields
    // still wait to be filled.
    this.type.setPressed(type, { silent: true });
    this.type.disabled = true;
    this.sign.setPressed(document.getSum() > 0 ? 'type2Normal' : 'type2Reimburse', { silent: true });
    this.payments.isCredit = this.kind.isCredit;
    this.payments.assign(document.getReceipt());
    this.amount.value = item.amount;
    this.manualNumber.value = document.manualNumber;
    // Shown without its sign, which the sign bar expresses: a stored -100 appears as 100 with the
    // credit pressed.
    this.sum.value = Math.abs(document.getSum());
  }

  /** What is wrong with the payments, if anything. */
  protected checkPayments(): Refusal | undefined {
    // An invoice alone has no payments to check. Where they are needed and there is no line yet,
    // the payments tab is opened before the refusal is returned, so the user is already where one
    // can be added.
    if (!this.kind.hasPayments) return undefined;
    if (this.payments.hasLines) return this.payments.check();
    this.openPayments();
    return 'איו אמצעי תשלום';
  }

  protected override prepare(): Promise<boolean> {
    return this.payments.settle();
  }

  protected override read(item: R): void {
    // Must come first: everything below asks the item for its document, and a new item has none
    // until it is issued here.
    if (item.phantom) this.issue(item, this.#makeDocument());
    super.read(item);
    item.setData({
      amount: this.amount.value || 1,
      vehicleId: this.#vehicle.value ?? 0,
      ...(!this.#teacher.hidden && { teacherId: this.#teacher.value ?? 0 }),
    });
    // Taken after the base has read its fields, and copied to the entries of the document and the
    // receipt so that all of them share one time and comment.
    const { start, finish, comment } = item.getEntry();
    const document = item.getDocument();
    const receipt = document.getReceipt();
    for (const one of [document, receipt]) {
      one?.getEntry().setData({ start, finish, comment });
      one?.setData({ manualNumber: this.manualNumber.value });
    }
    if (receipt) this.payments.write(receipt);
    if (document instanceof Invoice) {
      // The sum of an invoice with payments is their total, and otherwise what was typed, rounded
      // to cents. A credit turns it below 0, so 100 is stored as -100.
      const sum = this.kind.hasPayments ? this.payments.total : roundToCents(this.sum.value ?? 0);
      document.sum = this.kind.isCredit ? -sum : sum;
    }
  }

  #makeDocument(): Invoice | Receipt {
    const { isInvoice, hasPayments } = this.kind;
    if (!isInvoice) return newDocument(Receipt);
    const invoice = newDocument(Invoice);
    // An invoice that is paid at once carries its receipt inside it, so the item is given one
    // document and reaches the receipt through that.
    if (hasPayments) invoice.receipt = newDocument(Receipt);
    return invoice;
  }

  protected override async store(item: R): Promise<boolean> {
    const isStored = await super.store(item);
    // After a save that did not succeed the payments are not marked as kept, so leaving the editor
    // still has to ask about them.
    if (isStored) this.payments.keep();
    return isStored;
  }

  /** A card that was charged needs its document. */
  override mayLeave(): Promise<boolean> {
    return this.payments.release();
  }
}
