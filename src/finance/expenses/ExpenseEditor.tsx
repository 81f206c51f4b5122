/*
 * Lets the user enter or change one expense, and shows how much of its VAT is recognised. A stored
 * or new expense comes from load, fill spreads it over the fields, validate checks them, and read
 * writes them back before save. The figures depend on three things that change independently: the
 * VAT rate of the chosen date, kept in #vat, the chosen type and the payments. A change in any of
 * them leads to #showRecognized, which works the figures out again.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { toPercent } from '../../core/money';
import { expensesManager } from '../../managers/ExpensesManager';
import * as configs from '../../managers/reports/documentConfigs';
import { settingsManager } from '../../managers/SettingsManager';
import { vatManager } from '../../managers/VatManager';
import { Entry } from '../../model/Entry';
import { Expense } from '../../model/Expense';
import { ExpenseInvoice } from '../../model/ExpenseInvoice';
import { ExpenseReceipt } from '../../model/ExpenseReceipt';
import { Invoice } from '../../model/Invoice';
import type { Receipt } from '../../model/Receipt';
import type { Supplier } from '../../model/Supplier';
import { today } from '../../platform/DateUtils';
import { create, TextField } from '../../platform/ui';
import { ChoiceRow } from '../partners/ChoiceRow';
import { MoneyItemEditor } from '../partners/MoneyItemEditor';
import { PartnerField } from '../partners/PartnerField';
import { ExpenseTypeField } from './ExpenseTypeField';
import { expenseDeletion } from './expenseDeletion';
import { supplierKind } from './supplierKind';

const { ExpenseCreated, ExpenseEdited } = controllerEvents;

/**
 * Takes a fraction, not a percentage: 0.5 becomes 50.00%.
 */
const percent = (fraction: number) => `${toPercent(fraction).toFixed(2)}%`;
const figure = (name: string, label: string, value: string) =>
  create(TextField, { name, label, value, labelWidth: '50%', disabled: true });

/** What the school pays a supplier, and how much of the VAT in it is recognised. */
export class ExpenseEditor extends MoneyItemEditor<Expense> {
  static override readonly tag: string = 'expense-editor';

  /**
   * A fraction, like the share. It stays 0 until #loadVat has its first answer, so the recognised
   * VAT is 0 up to then.
   */
  #vat = 0;
  readonly #supplier = create(PartnerField<Supplier>, { kind: supplierKind });
  readonly #type = create(ExpenseTypeField);
  readonly #vatLabel = figure('vatLabel', 'מע"מ', percent(0));
  readonly #share = figure('recognizedVatPercLabel', 'אחוז מע"מ מוכר', '---');
  readonly #recognized = figure('recognizedVatExpenseLabel', 'מע"מ מוכר', '0 ₪');

  protected override buildRows() {
    return [
      this.#supplier,
      this.amount,
      this.sum,
      this.#type,
      create(ChoiceRow, { label: 'מהות:', bar: this.essence }),
      this.kindRows,
      this.attribution,
      this.#vatLabel,
      this.#share,
      this.#recognized,
      this.manualNumber,
      this.comment,
    ];
  }

  protected override build(): void {
    this.title = this.recordId ? 'ערוך הוצאה' : 'הוצאה חדשה';
    this.times.dateFormat = 'd/m/Y';
    super.build();
  }

  protected override get owners() {
    return { ספק: this.#supplier.partner, 'סוג הוצאה': this.#type.type };
  }

  protected override initialize(): void {
    super.initialize();
    this.trashButtonVisible = this.recordId > 0;
    // Types may have been added or changed while another screen was on top. Without an argument,
    // load renews the offered types and does not choose a stored one.
    this.whenBack(() => void this.run(() => this.#type.load(), { mask: false }));
    this.#supplier.on('choice', (supplier, isOther) => {
      // The same supplier also comes back after being edited. Suggesting a type then would replace
      // the one that the expense already has.
      if (supplier && isOther) void this.run(() => this.#suggestType(supplier), { mask: false });
    });
    this.#type.on('typechange', () => this.#showRecognized());
    this.times.on('timechange', ({ what }) => {
      // The rate is looked up by date, so a change of the hour alone needs no new query.
      if (what === 'date') void this.run(() => this.#loadVat(), { mask: false });
    });
  }

  protected override load() {
    if (this.recordId) {
      const { receipt, editedInvoice: invoice } = configs;
      const person = { optional: true, associations: { person: {} } };
      return expensesManager.loadExpenseByIdAndConfig(this.recordId, {
        associations: {
          entry: {},
          supplier: person,
          expenseType: { optional: true, associations: { expenseTypeVat: {} } },
          expenseInvoice: { associations: { invoice } },
          expenseReceipt: { associations: { receipt } },
          vehicle: { optional: true },
          teacher: person,
        },
      });
    }
    const expense = new Expense();
    expense.entry = new Entry({ status: Entry.STATUS_COMPLETE });
    this.entryDateAndTime = today();
    // The setting counts minutes from midnight, and setMinutes carries what exceeds 59 into the
    // hours: 450 gives 07:30.
    this.entryDateAndTime.setMinutes(settingsManager.getUserSetting('defaultHourForExpenses'));
    return expense;
  }

  /**
   * The stored type is handed to load so that it is shown even when it is no longer offered.
   * #loadVat comes last because it ends by computing the recognised VAT, for which the type should
   * be known.
   */
  protected override async fill(expense: Expense): Promise<void> {
    await super.fill(expense);
    this.essence.pressed = expense.expenseEssence ? 'equipment' : 'regular';
    this.#supplier.partner = expense.supplier;
    await this.#type.load(expense.expenseType);
    await this.#loadVat();
  }

  /** Most expenses from one supplier are of one type. */
  async #suggestType({ id }: Supplier): Promise<void> {
    const latest = await expensesManager.loadLatestExpenseTypeBySupplierId(id);
    // Another supplier may have been chosen during the query, and the answer no longer concerns
    // him. A type that is out of use is not chosen either, since choose ignores ids that are not
    // offered.
    if (latest && this.#supplier.partner?.id === id) this.#type.choose(latest.id);
  }

  async #loadVat(): Promise<void> {
    const { start } = this.times;
    const vat = await vatManager.getVatForDate(start);
    // Drops a late answer for a start that has been changed meanwhile. The plus signs compare the
    // times as numbers, because two separate Date objects are never equal.
    if (+start !== +this.times.start) return;
    this.#vat = vat;
    this.#vatLabel.value = percent(vat);
    this.#showRecognized();
  }

  /**
   * Without a type, or when the type has no current share, nothing is recognised.
   */
  get #recognizedShare(): number {
    return this.#type.type?.getCurrentExpenseTypeVat()?.percentage ?? 0;
  }

  /** The rate is that of the expense's day, the share that of today. */
  #showRecognized(): void {
    const share = this.#recognizedShare;
    const { hasLines, total } = this.payments;
    // The total includes the VAT, so the VAT in it is total * rate / (1 + rate). With a total of
    // 117 and a rate of 0.17 that is 17, and a share of 0.5 recognises 8.50 of it.
    const recognized = (share * this.#vat * total) / (1 + this.#vat);
    this.#share.value = this.#type.type ? percent(share) : '---';
    // A kind without payments shows 0 ₪ whatever the share, and so does an empty list of payments.
    this.#recognized.value = hasLines && this.kind.hasPayments ? `${recognized.toFixed(2)} ₪` : '0 ₪';
  }

  protected override followPayments(): void {
    super.followPayments();
    this.#showRecognized();
  }

  /** The sum of a stored invoice stays. */
  protected override showKind(): void {
    super.showKind();
    if (!this.record!.phantom) this.sum.disabled = true;
    this.#showRecognized();
  }

  /**
   * Stops at the first complaint. Since read takes the supplier and the type without checking
   * them, both must be refused here when missing.
   */
  protected override validate() {
    if (!this.#supplier.partner) return this.about(this.#supplier.field, 'לא נבחר ספק');
    if (!this.#type.type) return this.about(this.#type.field, 'אין סוג הוצאה');
    return this.checkPayments();
  }

  /**
   * Both collections are replaced, one of them with an empty list. An expense that changes from
   * invoice to receipt therefore does not keep its former link.
   */
  protected override issue(expense: Expense, document: Invoice | Receipt): void {
    const isInvoice = document instanceof Invoice;
    const invoiceLink = new ExpenseInvoice();
    const receiptLink = new ExpenseReceipt();
    if (isInvoice) invoiceLink.invoice = document;
    else receiptLink.receipt = document;
    expense.expenseInvoices.setRecords(isInvoice ? [invoiceLink] : []);
    expense.expenseReceipts.setRecords(isInvoice ? [] : [receiptLink]);
  }

  protected override read(expense: Expense): void {
    const type = this.#type.type!;
    // Must be worked out before the new type is assigned below, as it compares the choice with the
    // type that the expense had.
    const isOfAnotherType = expense.phantom || expense.expenseTypeId !== type.id;
    super.read(expense);
    // Older versions could cancel an expense; one that is confirmed here stands, and its VAT with it.
    expense.getEntry().status = Entry.STATUS_COMPLETE;
    expense.expenseEssence = this.essence.pressed === 'equipment' ? 1 : 0;
    expense.supplier = this.#supplier.partner!;
    expense.expenseType = type;
    const document = expense.getDocument();
    // The flag is set for a new expense or a changed type and otherwise left alone. If a type's
    // share drops from 1 to 0 later, an invoice stored with flag 0 keeps it when the expense is
    // edited. A receipt has no such flag to set.
    if (document instanceof Invoice && isOfAnotherType) document.isZeroVat = this.#recognizedShare > 0 ? 0 : 1;
  }

  protected override save(expense: Expense) {
    return expensesManager.saveExpense(expense);
  }

  protected override completion({ id: expenseId }: Expense, isNew: boolean) {
    return isNew ? new ExpenseCreated({ expenseId }) : new ExpenseEdited({ expenseId });
  }

  /**
   * Its event carries the id 0, since no expense remains to refer to.
   */
  protected override readonly deletion = expenseDeletion;
}
