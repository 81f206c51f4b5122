/*
 * Edits an expense type together with the shares of its VAT that are recognised over time. The
 * record is loaded with its shares, which fill hands to the share rows; validate and read collect
 * them again before the save. The exemption toggle is not stored as such: it is derived from the
 * shares on the way in and turned into a single share on the way out.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { replaceOwned } from '../../data/replaceOwned';
import { expensesManager } from '../../managers/ExpensesManager';
import { ExpenseType } from '../../model/ExpenseType';
import { ExpenseTypeVat } from '../../model/ExpenseTypeVat';
import { OPEN_END } from '../../model/periods';
import { create, FieldSet, Form, Section, TextField, ToggleField } from '../../platform/ui';
import { EditorScreen } from '../../ui/EditorScreen';
import { VatShares } from './VatShares';

const { ExpenseTypeCreated, ExpenseTypeEdited } = controllerEvents;

export class ExpenseTypeEditor extends EditorScreen<ExpenseType> {
  static override readonly tag: string = 'expense-type-editor';

  readonly #shares = create(VatShares);
  readonly #ranges = create(Section, { title: 'אחוז מע"מ מוכר לפי טווח תאריכים', children: this.#shares });
  readonly #exempt = create(ToggleField, {
    name: 'exemptExpenseTypeFromVat',
    label: 'פטור ממע"מ',
    onChange: (_field, isExempt) => {
      this.#ranges.hidden = isExempt === 1;
    },
  });
  /**
   * The names of the exemption toggle and of the fields inside the share rows. Fill and read deal
   * with these here, as they belong to the shares and not to the type itself.
   */
  protected override readonly ownFields = [
    'exemptExpenseTypeFromVat',
    'startDateToggle',
    'start',
    'endDateToggle',
    'finish',
    'percentage',
  ];

  protected override build(): void {
    this.title = this.recordId ? 'ערוך סוג הוצאה' : 'צור סוג הוצאה';
    this.append(
      <Form>
        <FieldSet>
          <TextField name="name" label="שם" placeholder="Name" required />
          <ToggleField name="isActive" label="פעיל" value={1} />
          {this.#exempt}
        </FieldSet>
        {this.#ranges}
      </Form>,
    );
  }

  protected override load() {
    return this.recordId
      ? expensesManager.loadExpenseTypeByIdAndConfig(this.recordId, { associations: { expenseTypeVat: {} } })
      : new ExpenseType();
  }

  protected override async fill(type: ExpenseType): Promise<void> {
    await super.fill(type);
    // The rows need this order: the first is shown without a first day, whatever its start, and
    // each later one ends the day before the next begins.
    const shares = type.expenseTypeVats.allRecords.toSorted((a, b) => a.start - b.start);
    // One share of 0 counts as exempt, even if it was typed as 0 percent. Two shares, such as 0
    // and then 0.25, do not.
    this.#exempt.value = shares.length === 1 && shares[0]!.percentage === 0 ? 1 : 0;
    this.#shares.assign(shares.length ? shares : [new ExpenseTypeVat()]);
  }

  protected override async validate() {
    // Rows of an exempt type are not stored, so a mistake in them must not block the save.
    return (await super.validate()) ?? (this.#exempt.value ? undefined : this.#shares.check());
  }

  protected override read(type: ExpenseType): void {
    super.read(type);
    replaceOwned(type.expenseTypeVats, this.#exempt.value ? [this.#exemption(type)] : this.#shares.read());
  }

  /** An exempt type has one share, of nothing, over all time. */
  #exemption({ expenseTypeVats }: ExpenseType): ExpenseTypeVat {
    // Takes over a share that the type already has, and makes a new one only where there is none.
    const share = expenseTypeVats.allRecords[0] ?? new ExpenseTypeVat();
    share.setData({ percentage: 0, start: 0, finish: OPEN_END });
    return share;
  }

  protected override save(type: ExpenseType) {
    return expensesManager.saveExpenseType(type);
  }

  protected override completion({ id: expenseTypeId }: ExpenseType, isNew: boolean) {
    return isNew ? new ExpenseTypeCreated({ expenseTypeId }) : new ExpenseTypeEdited({ expenseTypeId });
  }
}
