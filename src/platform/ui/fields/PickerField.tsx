import { Field } from './Field';

/** The base of fields whose value is picked and not typed, so they never raise a keyboard. */
export abstract class PickerField<V> extends Field<V> {
  static override readonly tag: string = 'picker-field';
  protected override readonly control = (
    <button type="button" class="field-button" role="combobox" aria-haspopup="dialog" aria-expanded="false" />
  ) as HTMLButtonElement;

  /** What it shows while there is no value. */
  placeholder = '';
  /** One that is read only still tells of taps. */
  readOnly = false;

  protected abstract textOf(value: V): string;

  /** Lets the user pick; answers undefined when nothing was picked. */
  protected abstract pick(): Promise<V | undefined>;

  protected override display(value: V): void {
    const text = this.textOf(value);
    this.control.textContent = text || this.placeholder;
    this.control.classList.toggle('unset', !text);
  }

  protected override reach(): void {
    this.control.click();
  }

  async #open(): Promise<void> {
    if (this.readOnly || this.control.ariaExpanded === 'true') return;
    this.control.ariaExpanded = 'true';
    const picked = await this.pick();
    this.control.ariaExpanded = 'false';
    if (picked !== undefined && !this.isDestroyed) this.picked(picked);
  }

  protected picked(value: V): void {
    this.value = value;
  }

  protected override build(children: Node[]): void {
    super.build(children);
    this.control.addEventListener('click', () => void this.#open());
  }
}
