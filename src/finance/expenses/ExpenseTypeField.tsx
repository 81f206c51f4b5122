import { controllerEvents } from '../../core/events/controllerEvents';
import { expensesManager } from '../../managers/ExpensesManager';
import type { ExpenseType } from '../../model/ExpenseType';
import { Button, Component, type ComponentEvents, create, SelectField } from '../../platform/ui';
import { ask } from '../../ui/ask';
import { run } from '../../ui/run';

const { ExpenseTypeCreated, ExpenseTypeCreationRequested, ExpenseTypeEdited, ExpenseTypeEditRequested } =
  controllerEvents;

/** What kind of expense it is: chosen, or entered and changed in the type's own editor. */
export class ExpenseTypeField extends Component {
  static override readonly tag: string = 'expense-type-field';
  declare readonly events: ComponentEvents & { typechange: [] };

  /** Those offered, and the one that is stored. */
  readonly #types = new Map<number, ExpenseType>();
  readonly #pencil = create(Button, {
    icon: 'Pencil',
    look: 'plain',
    ariaLabel: 'ערוך סוג הוצאה',
    disabled: true,
    onTap: () => this.#enter(() => this.#edit()),
  });
  readonly field = create(SelectField<number>, {
    name: 'expenseTypeId',
    label: 'סוג הוצאה',
    placeholder: '(בחר)',
    children: this.#pencil,
  });

  get type(): ExpenseType | undefined {
    return this.#types.get(this.field.value ?? 0);
  }

  /** Offers the types in use, and shows the stored one, which may be out of use by now. */
  async load(stored?: ExpenseType): Promise<void> {
    const { records } = await expensesManager.loadExpenseTypesByConfig({
      associations: { expenseTypeVat: {} },
      fields: { conditions: { isActive: { equals: 1 } }, order: { orderIndex: 'asc' } },
    });
    if (stored) this.#types.set(stored.id, stored);
    for (const type of records) this.#types.set(type.id, type);
    this.field.setOptions(
      records.map(({ id, name }) => ({ text: name, value: id })),
      { silent: true },
    );
    if (stored) this.field.choose({ text: stored.name, value: stored.id });
  }

  /** Chooses one of the types in use; another id changes nothing. */
  choose(id: number): void {
    if (this.field.options.some(({ value }) => value === id)) this.field.value = id;
  }

  async #edit(): Promise<number | undefined> {
    const request = new ExpenseTypeEditRequested({ expenseTypeId: this.type!.id });
    return (await ask(this, request, ExpenseTypeEdited))?.expenseTypeId;
  }

  async #create(): Promise<number | undefined> {
    return (await ask(this, new ExpenseTypeCreationRequested(), ExpenseTypeCreated))?.expenseTypeId;
  }

  /** Takes the type that its editor has stored, unless it is out of use. */
  #enter(open: () => Promise<number | undefined>): void {
    const take = async () => {
      const id = await open();
      if (!id) return;
      await this.load();
      this.choose(id);
      this.emit('typechange');
    };
    void run(take, { mask: false });
  }

  protected override build(): void {
    this.append(
      this.field,
      <div class="field-set-buttons">
        <Button text="סוג הוצאה חדש" onTap={() => this.#enter(() => this.#create())} />
      </div>,
    );
    this.field.on('change', () => {
      this.#pencil.disabled = !this.type;
      this.emit('typechange');
    });
  }
}
