import { Button, type ButtonLook } from './Button';
import { create } from './Component';
import { Overlay } from './Overlay';
import { texts } from './texts';
import './ActionSheet.css';

export interface Action {
  text: string;
  icon?: string;
  name?: string;
  look?: ButtonLook;
  disabled?: boolean;
  /** For what isn't known at once: the button waits for the answer. */
  isAllowed?: () => Promise<boolean>;
  hidden?: boolean;
  /** Whether the sheet stays for further taps. */
  staysOpen?: boolean;
  tap?: () => void;
}

/** The things to do with what was tapped, one below the other at the bottom edge. A tap outside does none of them. */
export class ActionSheet extends Overlay {
  static override readonly tag: string = 'action-sheet';
  protected override readonly away = { transform: 'translateY(100%)' };
  readonly #buttons = (<div class="action-sheet-buttons" />) as HTMLElement;

  /** Replaces the buttons; a sheet that is `reusable` may get new ones for each record tapped. */
  set actions(actions: readonly Action[]) {
    for (const button of this.buttons) button.destroy();
    this.#buttons.append(...actions.map((action) => this.#makeButton(action)));
  }

  get buttons(): Button[] {
    return [...this.#buttons.children].filter((child) => child instanceof Button);
  }

  #makeButton({ staysOpen, tap, isAllowed, ...action }: Action): Button {
    const button = create(Button, {
      ...action,
      ariaLabel: action.text,
      onTap: () => {
        if (!staysOpen) void this.hide();
        tap?.();
      },
    });
    if (isAllowed) {
      button.disabled = true;
      void isAllowed().then((allowed) => {
        button.disabled = !allowed;
      });
    }
    return button;
  }

  protected override build(children: Node[]): void {
    this.#buttons.append(...children);
    super.build([this.#buttons]);
    this.ariaLabel ||= texts.actions;
  }
}

/** The least space between two buttons. */
const GAP = 8;

/** The actions on a row of a list, side by side; their texts go where they don't fit the screen. */
export class ActionBar extends ActionSheet {
  static override readonly tag: string = 'action-bar';

  override show(): void {
    super.show();
    this.classList.remove('icons-only');
    const width = this.buttons.reduce((sum, button) => sum + button.getBoundingClientRect().width + GAP, GAP);
    this.classList.toggle('icons-only', width > innerWidth);
  }
}

/** Lets the user choose one of a few actions; undefined when none was taken. */
export function chooseAction<T>(choices: readonly (Omit<Action, 'tap'> & { value: T })[]): Promise<T | undefined> {
  return new Promise((resolve) => {
    let chosen: T | undefined;
    const actions = choices.map(({ value, ...action }) => ({
      ...action,
      tap: () => {
        chosen = value;
      },
    }));
    create(ActionSheet, { actions, onHide: () => resolve(chosen) }).show();
  });
}
