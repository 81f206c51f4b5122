import { Button } from './Button';
import { create } from './Component';
import { Overlay } from './Overlay';
import { texts } from './texts';
import './Mask.css';

/** Lies over the whole screen, panels included, while something works; message boxes stand above it. */
class Mask extends Overlay {
  static override readonly tag: string = 'mask';
  override closable = false;
  protected override readonly level = 1;
  readonly #text = (<p role="status" />) as HTMLElement;
  readonly #cancel = create(Button, { text: texts.cancel, onTap: () => this.#onCancel?.() });
  readonly #progress = (<progress max="100" hidden />) as HTMLProgressElement;
  #onCancel: (() => void) | undefined;

  /** Shows a text in the style of its class. */
  say(text: string, textClass: string): void {
    this.#text.textContent = text;
    this.#text.className = textClass;
  }

  /** Shows how far the work is, in percent, where that is known. */
  advance(percent: number | undefined): void {
    this.#progress.hidden = percent === undefined;
    this.#progress.value = percent ?? 0;
  }

  /** Offers a way out of the work, where there is one. */
  offer(onCancel: (() => void) | undefined): void {
    this.#onCancel = onCancel;
    this.#cancel.hidden = !onCancel;
  }

  protected override build(): void {
    super.build([<div class="mask-wheel" />, this.#text, this.#progress, this.#cancel]);
  }
  protected override async animateIn(): Promise<void> {}
  protected override async animateOut(): Promise<void> {}
}

export interface MaskOptions {
  /** Blocks the screen without showing anything. */
  transparent?: boolean;
  /** Whether the turning wheel shows; it does unless this is false. */
  indicator?: boolean;
  /** A style class for the text. */
  textClass?: string;
  /** How much of the work is done, in percent. */
  progress?: number;
  /** Adds a button that gives the work up. */
  onCancel?: (() => void) | undefined;
}

let current: Mask | undefined;

/** Blocks the screen until `unmask`. There is one mask, and it doesn't count: a further call replaces the text. */
export function mask(
  text: string = texts.wait,
  { transparent = false, indicator = true, textClass = '', progress, onCancel }: MaskOptions = {},
): void {
  current ??= create(Mask, { ariaLabel: texts.wait });
  current.show();
  current.say(transparent ? '' : text, textClass);
  current.advance(progress);
  current.offer(onCancel);
  current.classList.toggle('transparent', transparent);
  current.classList.toggle('still', !indicator);
}

export function unmask(): void {
  current?.destroy();
  current = undefined;
}

export function isMasked(): boolean {
  return current !== undefined;
}
