import { Button } from './Button';
import { Component, type ComponentEvents, create } from './Component';
import './SegmentedButton.css';

/**
 * Buttons of which one is pressed, or several with `allowMultiple`. A tap on the pressed one releases it only with
 * `allowDepress`. `toggle` fires for each button that goes up or down, by tap or by code.
 */
export class SegmentedButton extends Component {
  static override readonly tag: string = 'segmented-button';
  declare readonly events: ComponentEvents & { toggle: [group: SegmentedButton, button: Button, pressed: boolean] };

  allowMultiple = false;
  allowDepress = false;
  #pressed: string | readonly string[] = [];
  #disabled = false;

  /** Fills the group from names, texts and icons. */
  set options(options: readonly {
    name: string;
    text?: string;
    icon?: string;
    ariaLabel?: string;
    hidden?: boolean;
  }[]) {
    for (const button of this.buttons) button.destroy();
    this.append(...options.map((option) => create(Button, option)));
    for (const button of this.buttons) this.#adopt(button);
  }

  /** Shows the pressed buttons with a strong highlight. */
  set isEmphasized(emphasized: boolean) {
    this.classList.toggle('emphasized', emphasized);
  }

  get disabled(): boolean {
    return this.#disabled;
  }
  set disabled(disabled: boolean) {
    this.#disabled = disabled;
    for (const button of this.buttons) button.disabled = disabled;
  }

  get buttons(): Button[] {
    return this.all(Button);
  }

  /** The names of the pressed buttons. */
  get pressedNames(): string[] {
    return this.buttons.filter(({ pressed }) => pressed).map(({ name }) => name);
  }

  /** The name of the pressed button, or '' where none is. */
  get pressed(): string {
    return this.pressedNames[0] ?? '';
  }
  /** Presses these and releases all others. */
  set pressed(names: string | readonly string[]) {
    this.#pressed = names;
    this.setPressed(names);
  }

  setPressed(names: string | readonly string[], { silent = false } = {}): void {
    const down = typeof names === 'string' ? [names] : names;
    const changed = this.buttons.filter((button) => button.pressed !== down.includes(button.name));
    for (const button of changed) button.pressed = !button.pressed;
    if (silent) return;
    // The released ones first, so whoever follows the group ends with what is pressed.
    for (const button of changed.sort((a, b) => Number(a.pressed) - Number(b.pressed))) {
      this.emit('toggle', this, button, button.pressed === true);
    }
  }

  protected override build(children: Node[]): void {
    this.role = 'group';
    this.append(...children);
    for (const child of children) if (child instanceof Button) this.#adopt(child);
    this.setPressed(this.#pressed, { silent: true });
  }

  #adopt(button: Button): void {
    button.pressed ??= false;
    if (this.#disabled) button.disabled = true;
    button.on('tap', () => {
      const others = this.allowMultiple ? this.pressedNames.filter((name) => name !== button.name) : [];
      const down = !button.pressed || !this.allowDepress;
      this.setPressed(down ? [...others, button.name] : others);
    });
  }
}
