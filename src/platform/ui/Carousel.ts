import { Component, type ComponentEvents } from './Component';
import './Carousel.css';

/** 1 towards the page at the left, -1 towards the one at the right, 0 for one that slid back. */
export type Turn = -1 | 0 | 1;

const SLIDE = 250;
/** How far a finger moves before it is known to swipe, in pixels. */
const SLIP = 10;
/** What makes a turn of a swipe: a share of the width, or pixels per millisecond. */
const FAR = 0.3;
const FAST = 0.4;

/**
 * Pages side by side, the first at the left, of which one is seen. Only the user's own turns fire `activeitemchange`;
 * its listener may add and remove pages at either end without moving the one that is seen.
 */
export class Carousel<Page extends HTMLElement = HTMLElement> extends Component {
  static override readonly tag: string = 'carousel';
  declare readonly events: ComponentEvents & {
    dragstart: [towards: Turn];
    activeitemchange: [carousel: Carousel<Page>, page: Page, old: Page];
    carouselAnimationEnded: [turn: Turn];
  };

  #pages: Page[] = [];
  #active: Page | undefined;
  #finish: (() => void) | undefined;

  get pages(): readonly Page[] {
    return this.#pages;
  }

  get activePage(): Page | undefined {
    return this.#active;
  }

  /** Replaces all pages; the old ones are destroyed. */
  setPages(pages: readonly Page[], active: Page | undefined = pages[0]): void {
    this.#finish?.();
    for (const page of this.#pages) if (!pages.includes(page)) discard(page);
    this.#pages = [...pages];
    this.replaceChildren(...pages);
    this.#active = active;
    this.#arrange();
  }

  /** Adds a page as the first, as the last, or at a position. */
  insertPage(page: Page, where: 'first' | 'last' | number): void {
    const index = where === 'first' ? 0 : where === 'last' ? this.#pages.length : where;
    this.insertBefore(page, this.#pages[index] ?? null);
    this.#pages.splice(index, 0, page);
    this.#active ??= page;
    this.#arrange();
  }

  /** Takes a page away and destroys it. */
  removePage(page: Page): void {
    this.#pages = this.#pages.filter((one) => one !== page);
    if (page === this.#active) this.#active = this.#pages[0];
    discard(page);
    this.#arrange();
  }

  /** Shows a page at once, which is no turn of the user's. */
  activate(page: Page): void {
    this.#finish?.();
    this.#active = page;
    this.#arrange();
  }

  #pageAt(turn: Turn): Page | undefined {
    return this.#pages[this.#pages.indexOf(this.#active!) - turn];
  }

  #arrange(): void {
    const active = this.#pages.indexOf(this.#active!);
    for (const [index, page] of this.#pages.entries()) {
      page.style.left = `${(index - active) * 100}%`;
      page.inert = index !== active;
    }
  }

  #shift(pixels: number): void {
    for (const page of this.#pages) page.style.transform = pixels ? `translateX(${pixels}px)` : '';
  }

  /** Ends at once the turn that is under way. */
  settle(): void {
    this.#finish?.();
  }

  /** Turns a page as the user does. */
  turn(wanted: Turn, from = 0): void {
    this.#finish?.();
    const page = this.#pageAt(wanted);
    const turn = page ? wanted : 0;
    const end = { transform: `translateX(${turn * this.clientWidth}px)` };
    // The page's thread draws the last frames of an animation itself, so this one stands still at its end until it is cut.
    const frames = [{ transform: `translateX(${from}px)`, easing: 'ease-out' }, { ...end, offset: 0.5 }, end];
    this.#shift(0);
    const slides = this.#pages.map((one) => one.animate(frames, { duration: 2 * SLIDE, fill: 'forwards' }));
    const timer = setTimeout(() => this.#finish?.(), SLIDE);
    this.#finish = () => {
      this.#finish = undefined;
      clearTimeout(timer);
      for (const slide of slides) slide.cancel();
      const old = this.#active;
      if (turn && page && old && this.#pages.includes(page)) {
        const hadFocus = old.contains(document.activeElement);
        this.#active = page;
        this.#arrange();
        this.emit('activeitemchange', this, page, old);
        if (hadFocus) takeFocus(page);
      }
      this.emit('carouselAnimationEnded', turn);
    };
  }

  /** Turns where an arrow key leads. */
  protected steer({ key, target, repeat }: KeyboardEvent): void {
    if ((target as Element).matches('input, textarea') || (repeat && this.#finish)) return;
    if (key === 'ArrowLeft') this.turn(1);
    if (key === 'ArrowRight') this.turn(-1);
  }

  protected override build(children: Node[]): void {
    this.setPages(children as Page[]);
    this.#followPointer();
    this.addEventListener('keydown', (event) => this.steer(event));
    this.whenDestroyed(() => {
      this.#finish = undefined;
    });
  }

  #followPointer(): void {
    let start: PointerEvent | undefined;
    let last = { x: 0, time: 0, speed: 0 };
    let swiping = false;

    this.addEventListener('pointerdown', (event) => {
      if (!event.isPrimary || event.button) return;
      start = event;
      swiping = false;
      last = { x: event.clientX, time: event.timeStamp, speed: 0 };
    });
    this.addEventListener('pointermove', (event) => {
      // A hold may have opened another screen, where the button was let go unheard.
      if (event.pointerType === 'mouse' && !event.buttons) start = undefined;
      if (!start || event.pointerId !== start.pointerId) return;
      const moved = event.clientX - start.clientX;
      if (!swiping) {
        if (Math.abs(event.clientY - start.clientY) > Math.max(SLIP, Math.abs(moved))) start = undefined;
        if (!start || Math.abs(moved) <= SLIP) return;
        swiping = true;
        this.#finish?.();
        this.setPointerCapture(event.pointerId);
        this.emit('dragstart', moved > 0 ? 1 : -1);
      }
      const time = Math.max(1, event.timeStamp - last.time);
      last = { x: event.clientX, time: event.timeStamp, speed: (event.clientX - last.x) / time };
      this.#shift(this.#pageAt(moved > 0 ? 1 : -1) ? moved : moved / 3);
    });
    const end = (event: PointerEvent) => {
      if (!start || event.pointerId !== start.pointerId) return;
      const moved = event.clientX - start.clientX;
      start = undefined;
      if (!swiping) return;
      swiping = false;
      // The click that may end a swipe presses nothing.
      this.addEventListener('click', swallow, { capture: true });
      setTimeout(() => this.removeEventListener('click', swallow, { capture: true }), 50);
      const towards = moved > 0 ? 1 : -1;
      const turns =
        event.type === 'pointerup' &&
        (Math.abs(moved) > this.clientWidth * FAR || last.speed * towards > FAST) &&
        last.speed * towards > -FAST;
      this.turn(turns ? towards : 0, moved);
    };
    this.addEventListener('pointerup', end);
    this.addEventListener('pointercancel', end);
  }
}

/** So the keyboard can turn on. */
function takeFocus(page: HTMLElement): void {
  page.tabIndex = -1;
  page.focus({ preventScroll: true });
}

const swallow = (event: Event) => event.stopPropagation();

function discard(page: HTMLElement): void {
  if (page instanceof Component) page.destroy();
  else page.remove();
}
