import { animate } from './animate';
import { Component } from './Component';
import { DOUBLE_TAP } from './secondTaps';
import './Overlay.css';

/** What lies open above the screens, the highest last. */
const open: Overlay[] = [];

/**
 * Answers the phone's back button and Escape: the highest overlay closes if it may, and nothing beneath it moves.
 * False where no overlay is open.
 */
export function closeTopOverlay(): boolean {
  const top = open.at(-1);
  if (top?.closable) top.dismiss();
  return top !== undefined;
}

addEventListener('keydown', (event) => {
  if (event.key !== 'Escape' || !open.length) return;
  event.preventDefault();
  closeTopOverlay();
});

// A phone that is turned takes along what stands beside something.
addEventListener('resize', () => {
  for (const overlay of open) overlay.place();
});

/**
 * Something that floats above the screens and has the user's whole attention. It adds itself to the page when shown,
 * and is destroyed after it has hidden, unless it is `reusable`. `hide` fires when it is out of sight.
 */
export class Overlay extends Component {
  static override readonly tag: string = 'overlay';

  /** Whether Escape and the back button, and a tap beside it, close it. */
  closable = true;
  /** Whether it stays for the next `show` after it has hidden; its maker then destroys it. */
  reusable = false;
  /** Higher ones stay above the lower, whichever was opened first. */
  protected readonly level: number = 0;
  /** Where it comes from and goes to. */
  protected readonly away: Keyframe = { opacity: 0, transform: 'scale(0.92)' };

  protected readonly box = (<dialog class="overlay-box" closedby="none" />) as HTMLDialogElement;
  #hiding: Promise<void> | undefined;
  #shownAt = 0;
  #beside: Element | undefined;

  get isOpen(): boolean {
    return this.box.open;
  }

  override get ariaLabel(): string | null {
    return this.box.ariaLabel;
  }
  override set ariaLabel(label: string | null) {
    this.box.ariaLabel = label;
  }

  protected override build(children: Node[]): void {
    this.box.append(...children);
    this.append(this.box);
    let pressedOutside = false;
    this.box.addEventListener('pointerdown', (event) => {
      // Two quick taps on a button would close unread what the first one has opened.
      pressedOutside = this.#isOutside(event) && performance.now() - this.#shownAt > DOUBLE_TAP;
    });
    this.box.addEventListener('click', (event) => {
      if (this.closable && pressedOutside && this.#isOutside(event)) this.dismiss();
    });
    this.box.addEventListener('cancel', (event) => {
      if (event.target === this.box) event.preventDefault();
    });
  }

  #isOutside({ target, clientX: x, clientY: y }: MouseEvent): boolean {
    const { left, right, top, bottom } = this.box.getBoundingClientRect();
    return target === this.box && (x < left || x > right || y < top || y > bottom);
  }

  /** Opens it, beside an element where one is given. */
  override show(beside?: Element): void {
    if (this.isDestroyed || (this.isOpen && !this.#hiding)) return;
    if (this.#hiding) this.#close();
    if (!this.isConnected) document.body.append(this);
    this.hidden = false;
    const above = open.filter(({ level }) => level > this.level);
    open.splice(open.length - above.length, 0, this);
    this.box.showModal();
    this.#shownAt = performance.now();
    for (const { box } of above) {
      const focused = document.activeElement;
      box.close();
      box.showModal();
      if (focused instanceof HTMLElement && box.contains(focused)) focused.focus();
    }
    this.#beside = beside;
    this.place();
    this.emit('show');
    void this.animateIn();
  }

  /** Puts it beside its element, or where its style has it. */
  place(): void {
    this.box.style.inset = '';
    if (!this.#beside) return;
    const gap = 8;
    const anchor = this.#beside.getBoundingClientRect();
    const { offsetWidth: width, offsetHeight: height } = this.box;
    const within = (value: number, size: number, room: number) => Math.max(gap, Math.min(value, room - size - gap));
    const below = anchor.bottom + gap;
    const top = below + height <= innerHeight - gap ? below : anchor.top - gap - height;
    this.box.style.inset = `${within(top, height, innerHeight)}px auto auto ${within(anchor.right - width, width, innerWidth)}px`;
  }

  /** Closes it and resolves when it is out of sight. */
  override hide(): Promise<void> {
    if (!this.isOpen) return Promise.resolve();
    this.#hiding ??= this.animateOut().then(() => {
      if (this.#hiding) this.#close();
    });
    return this.#hiding;
  }

  /** What a tap beside it, Escape and the back button do. */
  dismiss(): void {
    void this.hide();
  }

  #close(): void {
    this.#hiding = undefined;
    open.splice(open.indexOf(this), 1);
    this.box.close();
    this.emit('hide');
    if (!this.reusable) this.destroy();
  }

  override destroy(): void {
    if (this.isOpen && !this.isDestroyed) {
      this.reusable = true;
      this.#close();
    }
    super.destroy();
  }

  protected animateIn(): Promise<void> {
    return animate(this.box, [this.away, {}]);
  }

  protected async animateOut(): Promise<void> {
    this.box.classList.add('leaving');
    await animate(this.box, [{}, this.away]);
    this.box.classList.remove('leaving');
  }
}
