import { Component } from '../Component';
import './FieldSet.css';

/** Fields that belong together, on one card with a title above and instructions below. */
export class FieldSet extends Component {
  static override readonly tag: string = 'field-set';
  readonly #title = (<legend class="field-set-title" />) as HTMLElement;
  readonly #fields = (<fieldset>{this.#title}</fieldset>) as HTMLFieldSetElement;
  readonly #instructions = (<p class="field-set-instructions" />) as HTMLElement;

  override get title(): string {
    return this.#title.textContent ?? '';
  }
  override set title(title: string) {
    this.#title.textContent = title;
  }
  set instructions(text: string) {
    this.#instructions.textContent = text;
  }
  get disabled(): boolean {
    return this.#fields.disabled;
  }
  set disabled(disabled: boolean) {
    this.#fields.disabled = disabled;
  }

  /** Puts fields at the end, or before one that is here. */
  add(fields: Node | readonly Node[], before: Node | null = null): void {
    for (const field of [fields].flat()) this.#fields.insertBefore(field, before);
  }

  protected override build(children: Node[]): void {
    this.#fields.append(...children);
    this.append(this.#fields, this.#instructions);
  }
}
