import { chooseOption } from '../pickers/chooseOption';
import type { Option } from '../pickers/options';
import { PickerField } from './PickerField';

/**
 * One of several options. Without a value it has the first, unless there is a `placeholder`. A value that is no longer
 * offered stays until the user chooses another.
 */
export class SelectField<V = number | string> extends PickerField<V | null> {
  static override readonly tag: string = 'select-field';

  #options: readonly Option<V>[] = [];
  /** The last option that was shown, which may have left the others since. */
  #last: Option<V> | undefined;

  protected override get empty(): V | null {
    return this.placeholder ? null : (this.#options[0]?.value ?? null);
  }

  get options(): readonly Option<V>[] {
    return this.#options;
  }
  set options(options: readonly Option<V>[]) {
    this.setOptions(options);
  }

  /** Offers others. Where the value follows them, `change` is fired unless this is silent. */
  setOptions(options: readonly Option<V>[], { silent = false } = {}): void {
    const old = this.value;
    this.#options = options;
    this.follow(old, silent);
  }

  /** The option that is chosen. */
  get selected(): Option<V> | undefined {
    const { value } = this;
    return (
      this.#options.find((option) => option.value === value) ?? (this.#last?.value === value ? this.#last : undefined)
    );
  }

  /** Chooses an option that may be among those offered no longer. */
  choose(option: Option<V>, how?: { silent?: boolean }): void {
    this.#last = option;
    this.setValue(option.value, how);
  }

  protected override textOf(): string {
    this.#last = this.selected;
    return this.#last?.text ?? '';
  }

  protected override pick(): Promise<V | undefined> {
    const { selected, label: title } = this;
    const left = selected && !this.#options.includes(selected) ? [selected] : [];
    return chooseOption([...this.#options, ...left], { title, selected: selected?.value, beside: this });
  }

  protected override build(children: Node[]): void {
    this.icon = 'down';
    super.build(children);
  }
}
