import { Component, type ComponentEvents } from '../Component';
import { icon } from '../icons';
import { onPress } from '../press';
import './Field.css';

export interface FieldEvents<V> extends ComponentEvents {
  /** Comes for every change, by the user or by code, unless it was set silently. */
  change: [field: Field<V>, value: V, old: V];
  /** Comes for a disabled field too. */
  tap: [field: Field<V>];
  focus: [field: Field<V>];
  blur: [field: Field<V>];
}

/** What a field is disabled by and labelled at. */
type Control = HTMLInputElement | HTMLTextAreaElement | HTMLButtonElement;

let count = 0;

const same = (a: unknown, b: unknown) => Object.is(a instanceof Date ? +a : a, b instanceof Date ? +b : b);

/**
 * A labelled value in a row: the label, the value, and an icon or buttons behind it. The value it is made with is the
 * one `reset` brings back.
 */
export abstract class Field<V = unknown> extends Component {
  static override readonly tag: string = 'field';
  declare readonly events: FieldEvents<V>;

  /** The value of a field that was given none. */
  protected abstract readonly empty: V;
  protected abstract readonly control: Control;

  readonly #label = (<span class="field-label" id={`field-${++count}`} />) as HTMLElement;
  readonly #end = (<span class="field-end" />) as HTMLElement;
  #value: V | undefined;
  #initial: V | undefined;
  #isBuilt = false;

  get label(): string {
    return this.#label.textContent ?? '';
  }
  set label(label: string) {
    this.#label.textContent = label;
    if (this.#isBuilt) this.#nameControl();
  }
  /** The label's share of the row, where it isn't the usual one. */
  set labelWidth(width: string) {
    this.style.setProperty('--label', width);
  }
  /** The icon at the row's end. */
  set icon(name: string) {
    this.#end.querySelector(':scope > .icon')?.remove();
    this.#end.append(icon(name));
  }

  get disabled(): boolean {
    return this.control.disabled;
  }
  set disabled(disabled: boolean) {
    this.control.disabled = disabled;
  }
  get required(): boolean {
    return this.control.ariaRequired === 'true';
  }
  set required(required: boolean) {
    this.control.ariaRequired = required ? 'true' : null;
    this.classList.toggle('required', required);
  }
  /** Marks a value that can't stay so. */
  get invalid(): boolean {
    return this.control.ariaInvalid === 'true';
  }
  set invalid(invalid: boolean) {
    this.control.ariaInvalid = invalid ? 'true' : null;
    this.classList.toggle('invalid', invalid);
  }
  override get ariaLabel(): string | null {
    return this.control.ariaLabel;
  }
  override set ariaLabel(label: string | null) {
    this.control.ariaLabel = label;
  }

  get value(): V {
    return this.#value ?? this.empty;
  }
  set value(value: V) {
    this.setValue(value);
  }

  /** Sets the value; silently, `change` isn't fired. */
  setValue(value: V, { silent = false } = {}): void {
    const old = this.value;
    this.#value = this.accept(value);
    this.follow(old, silent);
  }

  /** Shows the value, and tells of it where it is another than before. */
  protected follow(old: V, silent = false): void {
    if (!this.#isBuilt) return;
    this.display(this.value);
    if (!silent) this.#tellChange(old);
  }

  /** Takes what the user has just entered. */
  protected enter(value: V): void {
    const old = this.value;
    this.#value = value;
    this.#tellChange(old);
  }

  #tellChange(old: V): void {
    if (!same(this.value, old)) this.emit('change', this, this.value, old);
  }

  reset(): void {
    this.value = this.#initial ?? this.empty;
  }

  /** The value in the form that records hold: flags as 0 and 1, dates as seconds. */
  get storedValue(): unknown {
    return this.value;
  }
  set storedValue(value: unknown) {
    this.value = value as V;
  }

  /** Brings a value that was set into the field's own form. */
  protected accept(value: V): V {
    return value;
  }

  protected abstract display(value: V): void;

  /** What a tap beside the control does. */
  protected reach(): void {
    this.focus();
    this.emit('tap', this);
  }

  override focus(options?: FocusOptions): void {
    this.control.focus(options);
  }

  protected override build(children: Node[]): void {
    const { control } = this;
    this.#nameControl();
    this.#end.append(...children);
    this.append(this.#label, <span class="field-control">{this.buildControl()}</span>, this.#end);
    // Bounds and the like may have come after the value.
    if (this.#value !== undefined) this.#value = this.accept(this.#value);
    this.#initial = this.#value;
    this.#isBuilt = true;
    this.display(this.value);
    control.addEventListener('focus', () => this.emit('focus', this));
    control.addEventListener('blur', () => this.emit('blur', this));
    onPress(this, {
      tap: ({ target }) => {
        if (control.contains(target as Node) || control.matches(':disabled')) this.emit('tap', this);
        else if (!(target as Element).closest('button, input, a')) this.reach();
      },
    });
  }

  #nameControl(): void {
    if (this.label) this.control.setAttribute('aria-labelledby', this.labelledBy(this.#label.id));
  }

  protected labelledBy(label: string): string {
    return label;
  }

  protected buildControl(): Node {
    return this.control;
  }
}
