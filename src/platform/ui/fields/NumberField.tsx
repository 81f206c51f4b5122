import { texts } from '../texts';
import { InputField } from './InputField';
import { limit } from './TextField';

/** A number within bounds; an empty field is null. */
export class NumberField extends InputField<number | null> {
  static override readonly tag: string = 'number-field';
  protected override readonly empty: number | null = null;
  protected override readonly control = (
    <input type="number" inputmode="decimal" step="any" autocomplete="off" dir="ltr" />
  ) as HTMLInputElement;

  minValue: number | undefined;
  maxValue: number | undefined;
  /** What the number is a multiple of, for the keyboard's arrows: 0.001 for three decimals. */
  set stepValue(step: number) {
    this.control.step = String(step);
  }

  /** Lets the number be typed below 0 everywhere: where phones show number keys alone, some have no minus. */
  set signed(signed: boolean) {
    this.control.inputMode = signed ? 'text' : 'decimal';
  }

  protected override accept(value: number | null): number | null {
    if (value === null || value === undefined || String(value) === '' || Number.isNaN(Number(value))) return this.empty;
    return limit(Number(value), this);
  }
  protected override read(text: string): number | null {
    return this.accept(text.trim() === '' ? null : Number(text));
  }
  protected override display(value: number | null): void {
    this.control.value = String(value ?? '');
  }

  /** What is typed then replaces the number. */
  override focus(options?: FocusOptions): void {
    super.focus(options);
    this.control.select();
  }

  protected override build(children: Node[]): void {
    super.build(children);
    const { control } = this;
    // Typing "15" passes through "1", so a bound shows only when the typing has ended. What says the value already stays:
    // who comes back to "12." types on.
    control.addEventListener('change', () => {
      if (control.valueAsNumber !== this.value) this.display(this.value);
    });
    control.addEventListener('wheel', () => control.blur(), { passive: true });
    // A finger that lands before a 0 would make ten times as much of what is typed. Where the field only gets the focus
    // back, as from a mask, the typing goes on.
    let isComing = false;
    control.addEventListener('pointerdown', () => {
      isComing = document.activeElement !== control;
      // The second tap is for one of the digits, but phones leave selected what they find selected.
      const selection = getSelection();
      if (!isComing && selection?.rangeCount) selection.collapseToEnd();
    });
    control.addEventListener('click', () => isComing && control.select());
  }
}

/** A number with a button for less and one for more; it always has a value. */
export class SpinnerField extends NumberField {
  static override readonly tag: string = 'spinner-field';
  #step = 1;
  #fallback = 0;

  override set stepValue(step: number) {
    super.stepValue = step;
    this.#step = step;
  }
  /** The value of a field that was emptied. */
  set defaultValue(value: number) {
    this.#fallback = value;
  }

  protected override accept(value: number | null): number {
    return super.accept(value) ?? limit(this.#fallback, this);
  }

  override get value(): number {
    return super.value ?? this.accept(null);
  }
  override set value(value: number) {
    super.value = value;
  }

  #turn(direction: 1 | -1): void {
    // 0.1 + 0.2 must not become 0.30000000000000004.
    this.value = Number((this.value + direction * this.#step).toFixed(6));
  }

  protected override buildControl(): Node {
    const button = (direction: 1 | -1) => (
      <button
        type="button"
        class="spinner-button"
        aria-label={`${this.label} ${direction > 0 ? texts.more : texts.less}`}
        onclick={() => !this.disabled && this.#turn(direction)}
      >
        {direction > 0 ? '+' : '−'}
      </button>
    );
    return (
      <span class="spinner">
        {button(-1)}
        {this.control}
        {button(1)}
      </span>
    );
  }
}
