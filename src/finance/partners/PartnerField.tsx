import type { SelectOption } from '../../core/selectOptions';
import type { PersonRole } from '../../model/kinds/PersonRole';
import { Button, Component, type ComponentEvents, create, TextAreaField } from '../../platform/ui';
import { run } from '../../ui/run';

export type Partner = PersonRole & { isActive: number };

/** How clients or suppliers are chosen, entered and changed. */
export interface PartnerKind<P extends Partner> {
  label: string;
  newText: string;
  chooseText: string;
  loadById: (id: number) => Promise<P | undefined>;
  /** Those in use. */
  loadOptions: () => Promise<readonly SelectOption<P>[]>;
  choose: (options: readonly SelectOption<P>[], beside: Element) => Promise<P | undefined>;
  /** Open the editor, and answer whom it has stored: 0 where he was deleted there, undefined where the user left it. */
  create: (asker: Component) => Promise<number | undefined>;
  edit: (asker: Component, id: number) => Promise<number | undefined>;
  isLocked?: (partner: P) => boolean;
}

/** Whom an income is from or an expense goes to. */
export class PartnerField<P extends Partner> extends Component {
  static override readonly tag: string = 'partner-field';
  /** Comes for what the user chooses, and once the chosen one was edited: then it is no other. */
  declare readonly events: ComponentEvents & { choice: [partner: P | undefined, isOther: boolean] };

  kind!: PartnerKind<P>;

  #partner: P | undefined;
  #options: readonly SelectOption<P>[] | undefined;
  readonly #pencil = create(Button, {
    icon: 'Pencil',
    look: 'plain',
    disabled: true,
    onTap: () => this.#run(() => this.#edit()),
  });
  readonly field = create(TextAreaField, { name: 'partner', readOnly: true, children: this.#pencil });

  get partner(): P | undefined {
    return this.#partner;
  }
  set partner(partner: P | undefined) {
    this.#partner = partner;
    this.field.value = partner?.getFormattedName() ?? '';
    this.#pencil.disabled = !partner || (this.kind.isLocked?.(partner) ?? false);
  }

  #run(work: () => unknown): void {
    void run(work, { mask: false });
  }

  #pick(partner: P | undefined): void {
    const isOther = partner?.id !== this.#partner?.id;
    this.partner = partner;
    this.emit('choice', partner, isOther);
  }

  async #choose(button: Button): Promise<void> {
    this.#options ??= await this.kind.loadOptions();
    const chosen = await this.kind.choose(this.#options, button);
    if (chosen) this.#pick(chosen);
  }

  /** Takes whom the editor has stored, unless he is out of use. */
  async #take(id: number | undefined): Promise<void> {
    if (id === undefined) return;
    this.#options = undefined;
    if (!id) return this.#pick(undefined);
    const partner = await this.kind.loadById(id);
    if (partner?.isActive) this.#pick(partner);
  }

  async #edit(): Promise<void> {
    await this.#take(await this.kind.edit(this, this.#partner!.id));
  }

  protected override build(): void {
    const { label, newText, chooseText } = this.kind;
    this.field.label = label;
    this.#pencil.ariaLabel = `ערוך ${label}`;
    const enter = async () => this.#take(await this.kind.create(this));
    this.append(
      this.field,
      <div class="field-set-buttons">
        <Button text={newText} onTap={() => this.#run(enter)} />
        <Button text={chooseText} onTap={(button: Button) => this.#run(() => this.#choose(button))} />
      </div>,
    );
  }
}
