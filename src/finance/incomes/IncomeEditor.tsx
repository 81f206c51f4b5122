/*
 * Lets the user enter or change one income together with its invoice or receipt. A stored or new
 * income comes from load and is spread over the fields by fill; after validate, read writes the
 * fields back, save stores them, and conclude offers the document for printing or mailing. The
 * client affects the payer of the payments and the VAT flag, while the kind of document affects
 * the number shown and the dates allowed. The fields for tests must be set before the screen
 * loads, as they decide what a new income starts with.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { database } from '../../database/Database';
import { incomesManager } from '../../managers/IncomesManager';
import * as configs from '../../managers/reports/documentConfigs';
import { settingsManager } from '../../managers/SettingsManager';
import { testOtherStudentsIncomesManager } from '../../managers/TestOtherStudentsIncomesManager';
import { testsOtherStudentsManager } from '../../managers/TestsOtherStudentsManager';
import { userInterfaceManager } from '../../managers/UserInterfaceManager';
import type { Client } from '../../model/Client';
import { Entry } from '../../model/Entry';
import { Income } from '../../model/Income';
import { IncomeDescription } from '../../model/IncomeDescription';
import { IncomeInvoice } from '../../model/IncomeInvoice';
import { IncomeReceipt } from '../../model/IncomeReceipt';
import { Invoice } from '../../model/Invoice';
import type { Receipt } from '../../model/Receipt';
import type { TestOtherStudents } from '../../model/TestOtherStudents';
import { TestOtherStudentsIncome } from '../../model/TestOtherStudentsIncome';
import { fromSeconds, toSeconds } from '../../platform/DateUtils';
import { alert, Button, create, NumberField, TextAreaField, TextField, ToggleField } from '../../platform/ui';
import { handlePrintingOrSendingEmailForClientFinancialDocument } from '../../ui/printOrMail';
import { type DocumentKind, loadLatestNumber, loadNeighbours } from '../documents/kinds';
import { loadVatPercent } from '../documents/vatPercent';
import { ChoiceRow } from '../partners/ChoiceRow';
import { MoneyItemEditor } from '../partners/MoneyItemEditor';
import { PartnerField } from '../partners/PartnerField';
import { clientKind } from './clientKind';
import { refuseIncomeDate } from './refuseIncomeDate';

const { IncomeCreated, IncomeEdited } = controllerEvents;

/**
 * The order of the checks matters: an invoice with payments belongs to the combined series even
 * when it is a credit, and only one without payments has a series of its own for credits.
 */
function seriesOf({ isInvoice, hasPayments, isCredit }: DocumentKind): string {
  if (!isInvoice) return 'קב.';
  if (hasPayments) return 'חש./קב.';
  return isCredit ? 'חש.ז' : 'חש.';
}

/** What a client pays the school, with the document that the school issues for it. */
export class IncomeEditor extends MoneyItemEditor<Income> {
  static override readonly tag: string = 'income-editor';

  /** A new income of an internal test, with its usual sum and client. */
  internalTestIncome = false;
  /** An income that pays the test of another school's student; a new one is linked to it. */
  isTestOtherStudentIncome = false;
  /**
   * Looked at only when isTestOtherStudentIncome is set, so the two have to be given together.
   */
  testOtherStudentsId = 0;

  readonly #client = create(PartnerField<Client>, { kind: clientKind });
  readonly #description = create(TextAreaField, { name: 'description', label: 'תאור', placeholder: 'Description' });
  readonly #vat = create(NumberField, { name: 'vat', label: 'אחוז מע"מ', disabled: true });
  readonly #isZeroVat = create(ToggleField, { name: 'isZeroVat', label: '? מע"מ 0' });
  readonly #number = create(TextField, {
    name: 'documentNumberField',
    label: 'מספר חש/קב קודמת שהוזנה',
    labelWidth: '70%',
    disabled: true,
  });
  /**
   * Whether the client followed last was exempt. #followClient compares with it to notice a change
   * from one sort of client to the other.
   */
  #isExempt = false;

  protected override get owners() {
    return { לקוח: this.#client.partner };
  }

  protected override buildRows() {
    const choose = (button: Button) => this.run(() => this.#chooseDescription(button), { mask: false });
    return [
      this.#client,
      this.#description,
      <div class="field-set-buttons">
        <Button text="בחר תאור מרשימה..." onTap={choose} />
      </div>,
      this.amount,
      this.sum,
      this.kindRows,
      this.#vat,
      this.#isZeroVat,
      create(ChoiceRow, { label: 'סוג הכנסה', bar: this.essence }),
      this.attribution,
      this.#number,
      this.manualNumber,
      this.comment,
    ];
  }

  protected override build(): void {
    this.title = this.recordId ? 'ערוך הכנסה' : 'הכנסה חדשה';
    super.build();
  }

  protected override initialize(): void {
    super.initialize();
    this.#client.on('choice', () => this.#followClient());
    this.#isZeroVat.on('change', () => this.run(() => this.#showVat(), { mask: false }));
  }

  protected override load() {
    if (this.recordId) {
      // The client is taken out of the shared configuration so that it can be made optional here
      // without altering the original. The invoice entry further down replaces the one spread in
      // with the rest.
      const { client, ...income } = configs.income.associations!;
      return incomesManager.loadIncomeByIdAndConfig(this.recordId, {
        associations: {
          ...income,
          client: { ...client, optional: true },
          incomeInvoice: { associations: { invoice: configs.editedInvoice } },
          vehicle: { optional: true },
          teacher: { optional: true, associations: { person: {} } },
        },
      });
    }
    const income = new Income();
    income.entry = new Entry({ status: Entry.STATUS_COMPLETE });
    return income;
  }

  protected override async fill(income: Income): Promise<void> {
    await super.fill(income);
    // The sign can be chosen while the income is new and is fixed once it has been stored.
    this.sign.disabled = !income.phantom;
    // For another school's student, #fillTest writes both texts itself.
    this.#description.readOnly = this.comment.readOnly = this.isTestOtherStudentIncome;
    if (income.phantom) {
      // This setting is also what #followClient returns to when an exempt client is replaced by
      // one who is not.
      this.#isZeroVat.value = settingsManager.getUserSetting('businessLocationEilat');
      this.#number.value = await this.#loadLatestNumber();
      if (this.internalTestIncome || this.isTestOtherStudentIncome) await this.#fillTest();
    } else {
      const document = income.getDocument();
      // A receipt carries no flag, so the toggle shows 0 for it.
      this.#isZeroVat.value = document instanceof Invoice ? document.isZeroVat : 0;
      this.#number.label = `מספר ${document.getEntryTypeShortString()}`;
      this.#number.value = document.getDocumentNumber();
      this.#description.value = income.description;
      this.essence.pressed = income.incomeType ? 'equipment' : 'regular';
      this.#client.partner = income.client;
    }
    // Both branches may have set the client by now, and the payments need him as payer. The rate
    // comes after, because it depends on the VAT toggle, which this call can still change.
    this.#followClient();
    await this.#showVat();
  }

  /**
   * Undefined for an income that has nothing to do with such a test, which save takes as having
   * nothing to mark as paid.
   */
  async #loadTest(): Promise<TestOtherStudents | undefined> {
    if (!this.isTestOtherStudentIncome) return undefined;
    return testsOtherStudentsManager.loadEntryById(this.testOtherStudentsId, {
      associations: { entry: {}, otherStudent: { associations: { person: {} } } },
    });
  }

  /** The usual sum and client of an internal test, and for another school's student who it was. */
  async #fillTest(): Promise<void> {
    if (this.isTestOtherStudentIncome) {
      const student = (await this.#loadTest())?.otherStudent;
      this.#description.value = 'מבחן פנימי';
      this.comment.value = student ? `${student.getFormattedName()} ${student.getIdNum()}` : '';
    }
    this.payments.add().sum = settingsManager.getUserSetting('internalTestsSum');
    const client = await clientKind.loadById(settingsManager.getUserSetting('internalTestsClient'));
    // A usual client who is no longer active is not filled in. The user then has to choose one,
    // since validate refuses an income without a client.
    if (client?.isActive) this.#client.partner = client;
  }

  protected override async open(): Promise<void> {
    await super.open();
    if (this.record?.phantom && (this.internalTestIncome || this.isTestOtherStudentIncome)) this.comment.focus();
  }

  #followClient(): void {
    const { partner } = this.#client;
    // Without a client the payer has the id 0 and an empty name, so a former client does not
    // linger in the payments.
    this.payments.payer = { kind: 'client', id: partner?.id ?? 0, name: partner?.getFormattedName() ?? '' };
    // No client at all counts as not exempt.
    const isExempt = partner?.exemptFromVat === 1;
    // What was issued keeps its VAT, and the user's own choice lasts between clients of one sort.
    if (!this.record!.phantom || isExempt === this.#isExempt) return;
    this.#isExempt = isExempt;
    // Suppose the user turns the toggle on for an ordinary client. Choosing another ordinary
    // client leaves it on, an exempt one sets it to 1, and going back to an ordinary one restores
    // the setting, not the user's earlier choice.
    this.#isZeroVat.value = isExempt ? 1 : settingsManager.getUserSetting('businessLocationEilat');
  }

  async #showVat(): Promise<void> {
    // Only a stored receipt has its rate left blank; a new income shows one even while a receipt
    // is selected.
    const isReceipt = !this.record!.phantom && !this.kind.isInvoice;
    this.#vat.value = isReceipt ? null : await loadVatPercent(this.times.start, this.#isZeroVat.value === 1);
  }

  async #loadLatestNumber(): Promise<string> {
    // Both a missing number and 0 are shown as dashes.
    return String((await loadLatestNumber(this.kind)) || '---');
  }

  protected override followKind(): void {
    super.followKind();
    void this.run(
      async () => {
        // The pressed buttons are noted as text before the query, so that they can be compared
        // with those pressed when the answer arrives. If the user goes from invoice to receipt
        // meanwhile, the invoice's number is not shown under the receipt's label.
        const { type, sign } = this;
        const chosen = `${type.pressed} ${sign.pressed}`;
        const number = await this.#loadLatestNumber();
        // Answers may overtake each other.
        if (chosen !== `${type.pressed} ${sign.pressed}`) return;
        this.#number.label = `מספר ${seriesOf(this.kind)} קודמת שהוזנה`;
        this.#number.value = number;
      },
      { mask: false },
    );
  }

  async #chooseDescription(showBy: Button): Promise<void> {
    const descriptions = await incomesManager.getDescriptionsForPicker();
    if (!descriptions.length) return alert('לא נמצא תאור הכנסה');
    const chosen = await userInterfaceManager.promptUserForSelection(descriptions, { title: 'תאור הכנסה', showBy });
    // Leaving the list without a choice keeps the description already typed.
    if (chosen) this.#description.value = chosen.description;
  }

  /**
   * The first complaint ends the checks: date, then client, then money. A return without a value
   * lets the income through.
   */
  protected override async validate() {
    const { kind, record } = this;
    // Whole seconds are what is stored, and decide which document came first.
    const date = fromSeconds(toSeconds(this.times.start));
    // A stored income is placed among its neighbours by the start of its own document, not by the
    // newly entered date. A new one has no place yet.
    const start = record!.phantom ? undefined : record!.getDocument().getEntry().start;
    const refusal = refuseIncomeDate(date, await loadNeighbours(kind, start), kind);
    if (refusal) return this.about('entryDate', refusal);
    if (!this.#client.partner) return this.about(this.#client.field, 'לא נבחר לקוח');
    if (kind.hasPayments) return this.checkPayments();
    // Without payments the sum is typed by hand. An empty field becomes 0 and text that is no
    // number becomes NaN; neither is greater than 0, so both are refused.
    return Number(this.sum.value) > 0 ? undefined : this.about(this.sum, 'לא ניתן להוציא חשבונית בסכום 0');
  }

  /**
   * Exactly one of the two collections gets a link and the other is emptied, so a changed kind
   * does not leave the income with two documents.
   */
  protected override issue(income: Income, document: Invoice | Receipt): void {
    const isInvoice = document instanceof Invoice;
    const invoiceLink = new IncomeInvoice();
    const receiptLink = new IncomeReceipt();
    if (isInvoice) invoiceLink.invoice = document;
    else receiptLink.receipt = document;
    income.incomeInvoices.setRecords(isInvoice ? [invoiceLink] : []);
    income.incomeReceipts.setRecords(isInvoice ? [] : [receiptLink]);
  }

  protected override read(income: Income): void {
    super.read(income);
    income.setData({
      description: this.#description.value,
      incomeType: this.essence.pressed === 'equipment' ? 1 : 0,
      clientId: this.#client.partner!.id,
    });
    // The assertion relies on validate, which refuses an income without a client.
    income.client = this.#client.partner!;
    const document = income.getDocument();
    if (document instanceof Invoice) document.isZeroVat = this.#isZeroVat.value;
  }

  /** The income, the description for later ones, and what says that it has paid for a test. */
  protected override async save(income: Income): Promise<void> {
    // Its result may have been entered while this screen was open.
    const test = income.phantom ? await this.#loadTest() : undefined;
    const known = await incomesManager.loadDescriptions();
    const { description } = income;
    // An empty description is not kept for later. The comparison is exact, so a text that differs
    // by one space counts as new.
    const isNew = description && !known.allRecords.some((one) => one.description === description);
    // The description, the income, the link and the paid mark are stored together or not at all. A
    // failure at the last step must not leave an income whose test still seems unpaid.
    await database.transaction(async (db) => {
      if (isNew) await db.saveDescription(new IncomeDescription({ description }));
      await incomesManager.saveIncome(income, { db });
      if (!test) return;
      // Needs the id of the income, which a new one has only after saveIncome.
      const link = new TestOtherStudentsIncome({ incomeId: income.id, testOtherStudentsId: test.id });
      await testOtherStudentsIncomesManager.save(link, { db });
      test.isPaid = 1;
      await testsOtherStudentsManager.save(test, { db });
    });
  }

  protected override completion({ id: incomeId }: Income, isNew: boolean) {
    return isNew ? new IncomeCreated({ incomeId }) : new IncomeEdited({ incomeId });
  }

  protected override async conclude(income: Income, isNew: boolean): Promise<void> {
    // Comes after saving, because the document is looked up by the income's id. The screen
    // completes, and reports the income as created or edited, only when this has finished.
    await handlePrintingOrSendingEmailForClientFinancialDocument(income.id);
    this.complete(this.completion(income, isNew));
  }
}
