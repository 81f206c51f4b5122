import { Component, type ComponentEvents } from './Component';
import { icon } from './icons';
import { onPress } from './press';
import './Button.css';

/** `plain` stands in bars and rows, `soft` beside others, `strong` is the one to press, `danger` destroys something. */
export type ButtonLook = 'plain' | 'soft' | 'strong' | 'danger';

/** A button with a text, an icon or both; one without a text needs an `ariaLabel`. A hold doesn't count as a tap. */
export class Button extends Component {
  static override readonly tag: string = 'button';
  declare readonly events: ComponentEvents & { tap: [button: Button]; hold: [button: Button] };

  readonly #label = (<span class="button-text" />) as HTMLElement;
  readonly #button = (<button type="button">{this.#label}</button>) as HTMLButtonElement;
  #look: ButtonLook = 'soft';
  #icon = '';

  get text(): string {
    return this.#label.textContent ?? '';
  }
  set text(text: string) {
    this.#label.textContent = text;
  }

  get icon(): string {
    return this.#icon;
  }
  set icon(name: string) {
    this.#icon = name;
    this.#button.querySelector('.icon')?.remove();
    this.#button.prepend(icon(name));
  }

  get look(): ButtonLook {
    return this.#look;
  }
  set look(look: ButtonLook) {
    this.#look = look;
    this.dataset.look = look;
  }

  get disabled(): boolean {
    return this.#button.disabled;
  }
  set disabled(disabled: boolean) {
    this.#button.disabled = disabled;
  }

  /** One of type `submit` is pressed by Enter in a field of its form too. */
  set type(type: 'button' | 'submit') {
    this.#button.type = type;
  }

  /** Whether the button is down, for buttons that stay so; undefined for all others. */
  get pressed(): boolean | undefined {
    const pressed = this.#button.ariaPressed;
    return pressed === null ? undefined : pressed === 'true';
  }
  set pressed(pressed: boolean | undefined) {
    this.#button.ariaPressed = pressed === undefined ? null : String(pressed);
  }

  override get ariaLabel(): string | null {
    return this.#button.ariaLabel;
  }
  override set ariaLabel(label: string | null) {
    this.#button.ariaLabel = label;
  }

  override get title(): string {
    return this.#button.title;
  }
  override set title(title: string) {
    this.#button.title = title;
  }

  override focus(options?: FocusOptions): void {
    this.#button.focus(options);
  }

  override click(): void {
    this.#button.click();
  }

  protected override build(children: Node[]): void {
    this.dataset.look = this.#look;
    this.#button.append(...children);
    this.append(this.#button);
    onPress(this.#button, { tap: () => this.emit('tap', this), hold: () => this.emit('hold', this) });
  }
}
