/*
 * Edits one price agreement: the form holds its basic fields, and a button for each clause opens
 * that clause's dated prices in an editor of their own. A new agreement is a draft, and opening
 * its first clause stores it early, because the price ranges refer to its id. After a clause has
 * been edited, the ranges are loaded again and the buttons drawn anew from them. On saving,
 * prepare notes whether students' entries must be priced again, and conclude carries that out.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { setModelFieldsFromForm } from '../../core/formValues';
import { agreementsManager } from '../../managers/AgreementsManager';
import { Agreement } from '../../model/Agreement';
import type { AgreementDateRange } from '../../model/AgreementDateRange';
import { OPEN_END } from '../../model/periods';
import { fromSeconds } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import { RecordStore } from '../../platform/RecordStore';
import {
  alert,
  Button,
  create,
  Field,
  FieldSet,
  Form,
  getFieldValue,
  NumberField,
  SelectField,
  TextAreaField,
  ToggleField,
} from '../../platform/ui';
import { icon } from '../../platform/ui/icons';
import { EditorScreen } from '../../ui/EditorScreen';
import type { Refusal } from '../../ui/refuse';
import { agreementTypes, type Clause, clausesOf, termsOf } from './clauses';
import { reprice } from './reprice';
import './AgreementEditor.css';

const { AgreementCreated, AgreementDateRangeEditRequested, AgreementEdited } = controllerEvents;

/** They must be there before prices can be set. */
const BASICS = ['description', 'agreementPrice', 'lessonDuration'];

/** What decides about the prices of students' entries. */
const PRICING = ['agreementPrice', 'lessonDuration'] as const;

const byStart = { associations: { agreementDateRange: { fields: { order: { start: 'asc' } } } } } as const;

/** A price agreement: its name, its length of a lesson, and what lessons and tests cost. */
export class AgreementEditor extends EditorScreen<Agreement> {
  static override readonly tag: string = 'agreement-editor';

  /** Entered here and not confirmed yet. It has its row as soon as it gets prices, since these need one. */
  #isDraft = false;
  /**
   * Set by prepare while the record still holds the old values, and read by conclude when these
   * are no longer there to compare with.
   */
  #isRepriced = false;
  readonly #clauses = create(FieldSet, { title: 'פרטי ההסכם *' });

  /**
   * The type can be chosen only for a draft; an agreement that already exists gets no such field,
   * and its type is read from the record.
   */
  protected override build(): void {
    this.#isDraft = !this.recordId;
    this.title = this.#isDraft ? 'הקמת הסכם חדש' : 'עריכת הסכם';
    this.append(
      <Form>
        <FieldSet instructions="שדות המסומנים בכוכבית הם שדות חובה">
          <TextAreaField name="description" label="תאור *" />
          <ToggleField name="isActive" label="פעיל" value={1} onChange={() => this.#protectDefault()} />
          <ToggleField name="isDefault" label="ברירת מחדל" />
          <NumberField name="agreementPrice" label="מחיר ההסכם *" value={0} minValue={0} />
          <NumberField name="lessonDuration" label="משך שיעור בדקות *" value={40} minValue={0} />
          {this.#isDraft && (
            <SelectField
              name="agreementType"
              label="צורת התחשבנות"
              options={agreementTypes}
              onChange={() => this.#showClauses()}
            />
          )}
        </FieldSet>
        {this.#clauses}
      </Form>,
    );
  }

  protected override initialize(): void {
    super.initialize();
    // A clause can't be opened without these values, so a change to one of them enables or
    // disables the buttons at once.
    for (const name of BASICS) this.get(Field, name).on('change', () => this.#allowPrices());
    this.whenDestroyed(() => this.#dropDraft());
  }

  protected override load() {
    return this.recordId ? agreementsManager.loadAgreementByIDAndConfig(this.recordId, byStart) : new Agreement();
  }

  protected override async fill(agreement: Agreement): Promise<void> {
    await super.fill(agreement);
    const isDefault = this.get(ToggleField, 'isDefault');
    // New students need a default agreement, so the first one is it, and the mark only passes on to another.
    if (agreement.phantom && !(await agreementsManager.loadDefaultAgreementId())) isDefault.value = 1;
    // The mark can be set here but not taken off; to move it, another agreement has to be made the
    // default.
    isDefault.disabled = isDefault.value === 1;
    this.#showClauses();
  }

  get #type(): number {
    return Number(getFieldValue(this, 'agreementType') ?? this.record?.agreementType);
  }

  /**
   * Turns the active switch back on when the default agreement is switched off. If setting the
   * value raises another change event, that one ends at the first check.
   */
  #protectDefault(): void {
    const isActive = this.get(ToggleField, 'isActive');
    if (isActive.value || !this.get(ToggleField, 'isDefault').value) return;
    isActive.value = 1;
    void alert('שגיאה', 'הסכם זה הוא ברירת המחדל יש לקבוע תחילה הסכם ברירת מחדל אחר');
  }

  #rangesOf({ type }: Clause): AgreementDateRange[] {
    return this.record!.dateRanges.records.filter(({ clauseType }) => clauseType === type);
  }

  /** Every clause has prices, and these hold all that the agreement's type needs. */
  get #isComplete(): boolean {
    // Zero is a valid price, and a negative value stands for one that is missing. A range with 150
    // for one term and -1 for another makes the agreement incomplete, and so does a clause without
    // ranges.
    return clausesOf(this.#type).every((clause) => {
      const ranges = this.#rangesOf(clause);
      const terms = termsOf(this.#type, clause.type);
      return ranges.length > 0 && ranges.every((range) => terms.every(({ name }) => range[name] >= 0));
    });
  }

  /**
   * Runs again when the type, the record or its ranges change, so the old buttons go first. The
   * new ones know nothing of the basic fields, which is why these are checked last.
   */
  #showClauses(): void {
    if (!this.record) return;
    for (const button of this.#clauses.all(Button)) button.destroy();
    this.#clauses.add(clausesOf(this.#type).map((clause) => this.#makeButton(clause)));
    this.#allowPrices();
  }

  /** Says what the clause's present prices are; a tap opens them. */
  #makeButton(clause: Clause): Node {
    const current = this.#rangesOf(clause).find(({ finish }) => finish === OPEN_END);
    const terms = termsOf(this.#type, clause.type).map(({ name, label }) => {
      const value = current && current[name] >= 0 ? String(current[name]) : 'חסר';
      return [label, value];
    });
    if (current?.start) terms.push(['מתאריך', formatDate(fromSeconds(current.start), 'j/n/y')]);
    return (
      <Button class="agreement-clause" look="plain" onTap={() => this.#openClause(clause)}>
        <b>{clause.name} *</b>
        <span class="agreement-terms">
          {terms.map(([label, value]) => (
            <span>
              {label} <b>{value}</b>
            </span>
          ))}
        </span>
        {icon('forward')}
      </Button>
    );
  }

  #allowPrices(): void {
    // Only null and empty text count as not filled in. The initial price of 0 and the 40 minutes
    // are enough, so on a new agreement it is the description that is left to enter.
    const isReady = BASICS.every((name) => ![null, ''].includes(getFieldValue(this, name) as string | null));
    for (const button of this.#clauses.all(Button)) button.disabled = !isReady;
  }

  async #openClause(clause: Clause): Promise<void> {
    const { record: agreement } = this;
    if (!agreement) return;
    // A phantom has no row yet, and the ranges need the id that storing gives it. Unless run
    // reports success, the clause isn't opened.
    if (agreement.phantom && !(await this.run(() => this.#storeDraft(agreement)))) return;
    const request = new AgreementDateRangeEditRequested({
      dateRangeOfAgreement: new RecordStore(this.#rangesOf(clause)),
      issue: clause.type,
      agreementFields: [this.#type, String(getFieldValue(this, 'description')), agreement.id],
    });
    if (!(await this.ask(request)) || this.isDestroyed) return;
    await this.run(async () => {
      if (this.#isDraft) await this.#storeDraft(agreement);
      const stored = await agreementsManager.loadAgreementByIDAndConfig(agreement.id, byStart);
      // Only the ranges are replaced, so what has been typed into the form and not saved yet stays
      // as it is.
      agreement.dateRanges.setRecords(stored?.dateRanges ?? []);
      this.#showClauses();
    });
  }

  /** A draft takes the default mark from no other agreement. */
  async #storeDraft(agreement: Agreement): Promise<void> {
    setModelFieldsFromForm(this, agreement, ['id', 'isDefault']);
    // Lists that were opened before it had its first price have cleared it away.
    agreement.markChanged();
    await agreementsManager.saveAgreementWithoutAssociations(agreement);
  }

  #dropDraft(): void {
    if (!this.#isDraft || !this.record?.id || this.#isComplete) return;
    void this.run(() => agreementsManager.deleteAgreement(this.recordId), { mask: false });
  }

  protected override validate(): Refusal | undefined {
    // A lesson of 0 minutes counts as missing, just like no description. A phantom is refused too:
    // it has no row, and so can't have any prices.
    const missing = ['description', 'lessonDuration'].find((name) => !getFieldValue(this, name));
    if (missing || this.record!.phantom) return { message: 'חסרים שדות חובה', field: missing };
    return this.lacks('agreementPrice', 'אין מחיר להסכם') ?? (this.#isComplete ? undefined : 'חסרים פרטי ההסכם');
  }

  protected override prepare(agreement: Agreement): boolean | Promise<boolean> {
    // This must compare before the form is written to the record. Changing a lesson from 40 to 45
    // minutes makes it true, and then the answer of forceRetroactiveCalculature is passed on as
    // the result. A draft is never repriced.
    this.#isRepriced = !this.#isDraft && PRICING.some((name) => getFieldValue(this, name) !== agreement[name]);
    return !this.#isRepriced || agreementsManager.forceRetroactiveCalculature(agreement.id, agreement.description);
  }

  protected override save(agreement: Agreement) {
    return agreementsManager.confirmAgreement(agreement);
  }

  protected override async conclude(agreement: Agreement): Promise<void> {
    // Remembered before the flag is cleared, as the choice of the completion event depends on it.
    // Clearing the flag keeps dropDraft from deleting the agreement that was just confirmed.
    const isNew = this.#isDraft;
    this.#isDraft = false;
    // Awaited before the screen concludes, so that the new prices are in place by then.
    if (this.#isRepriced) await reprice(agreement.id);
    super.conclude(agreement, isNew);
  }

  protected override completion(agreement: Agreement, isNew: boolean) {
    return isNew ? new AgreementCreated({ agreement }) : new AgreementEdited({ agreementId: agreement.id });
  }
}
