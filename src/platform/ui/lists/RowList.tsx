import { Component } from '../Component';
import { RecordList } from './RecordList';
import './RowList.css';

/** How much above and below the visible part is ready, in pixels. */
const AHEAD = 300;

/** A record loaded anew is the same one. */
const subjectOf = (record: unknown): unknown => (record as { id?: unknown }).id ?? record;

/**
 * A long list of rows of any height. Only the rows in view exist: `makeRow` makes one, and `fillRow` shows a record in
 * it, again and again, as rows that scroll out are used for those that come in.
 */
export class RowList<R, Row extends HTMLElement = HTMLElement> extends RecordList<R> {
  static override readonly tag: string = 'row-list';

  makeRow: (() => Row) | undefined;
  fillRow: ((row: Row, record: R) => void) | undefined;
  emptyText = '';
  /** The roles of the list and its rows, where they are parts of something else. */
  roles: readonly [list: string, row: string] = ['list', 'listitem'];

  readonly #space = (<div class="row-list-space" />) as HTMLElement;
  readonly #empty = (<p class="list-empty" hidden />) as HTMLElement;
  /** The rows in view by their position. */
  #inView = new Map<number, HTMLElement>();
  readonly #spare: HTMLElement[] = [];
  /** What each row shows or showed last. */
  readonly #subjects = new WeakMap<HTMLElement, unknown>();
  readonly #heights = new Map<R, number>();
  #typicalHeight = 64;
  /** Where each row begins, and last where all end. */
  #offsets: number[] = [0];
  #width = 0;

  override refresh(): void {
    const anchor = this.#anchor();
    this.#spare.push(...this.#inView.values());
    this.#inView.clear();
    this.#heights.clear();
    this.#empty.textContent = this.emptyText;
    this.#empty.hidden = this.items.length > 0 || !this.emptyText;
    this.#space.role = this.items.length ? this.roles[0] : null;
    this.#place(anchor);
  }

  scrollToTop(): void {
    this.scrollTop = 0;
  }

  /** Brings a record into view, if it isn't, well above what may lie over the lower edge. */
  reveal(record: R): void {
    const index = this.items.indexOf(record);
    if (index < 0) return;
    const above = this.scrollTop - this.#offsets[index]!;
    if (above > 0 || -above > this.clientHeight * 0.6) this.#place({ index, above: -this.clientHeight / 3 });
  }

  /** The row that lies at the upper edge, and how much of it is scrolled away. */
  #anchor(): { index: number; above: number } {
    const index = this.#rowAt(this.scrollTop);
    return { index, above: this.scrollTop - this.#offsets[index]! };
  }

  #rowAt(y: number): number {
    let low = 0;
    let high = this.#offsets.length - 1;
    while (low < high - 1) {
      const middle = (low + high) >> 1;
      if (this.#offsets[middle]! <= y) low = middle;
      else high = middle;
    }
    return low;
  }

  #measure(): void {
    const offsets = [0];
    let end = 0;
    for (const record of this.items) {
      end += this.#heights.get(record) ?? this.#typicalHeight;
      offsets.push(end);
    }
    this.#offsets = offsets;
    this.#space.style.blockSize = `${end}px`;
  }

  /** Brings rows into view. Heights are known only then, so what is above the anchor may move; the anchor doesn't. */
  #place(anchor = this.#anchor()): void {
    const { clientHeight: height, items } = this;
    if (!height || this.isDestroyed) return;
    this.#measure();
    for (let again = true, tries = 0; again && tries < 5; tries++) {
      const top = Math.min(this.#offsets[anchor.index] ?? 0, this.#offsets.at(-1)!) + anchor.above;
      const first = this.#rowAt(Math.max(0, top - AHEAD));
      const last = Math.min(items.length - 1, this.#rowAt(top + height + AHEAD));
      this.#show(first, last);
      again = this.#learnHeights();
      if (again) this.#measure();
      const wanted = (this.#offsets[anchor.index] ?? 0) + anchor.above;
      if (Math.abs(wanted - this.scrollTop) >= 1) this.scrollTop = wanted;
    }
    for (const [index, item] of this.#inView) item.style.transform = `translateY(${this.#offsets[index]}px)`;
  }

  #show(first: number, last: number): void {
    for (const [index, item] of this.#inView) {
      if (index >= first && index <= last) continue;
      this.#inView.delete(index);
      this.#spare.push(item);
    }
    // A row that showed a record goes on with it: a finger that is down on it means that one, whatever moves meanwhile.
    const known = new Map(this.#spare.map((item) => [this.#subjects.get(item), item]));
    for (let index = first; index <= last; index++) {
      const item = this.#inView.has(index) ? undefined : known.get(subjectOf(this.items[index]!));
      if (!item) continue;
      known.delete(this.#subjects.get(item));
      this.#spare.splice(this.#spare.indexOf(item), 1);
      this.#fill(item, index);
      this.#inView.set(index, item);
    }
    let before: Element | null = null;
    for (let index = last; index >= first; index--) {
      let item = this.#inView.get(index);
      if (!item) {
        item = this.#spare.pop() ?? this.#makeItem();
        this.#fill(item, index);
        this.#inView.set(index, item);
      }
      // Kept in the order they are read.
      if (item.nextElementSibling !== before || !item.parentNode) this.#space.insertBefore(item, before);
      before = item;
    }
    for (const item of this.#spare) item.remove();
  }

  #makeItem(): HTMLElement {
    return (
      <div class="row-list-item" tabindex="0">
        {this.makeRow?.()}
      </div>
    ) as HTMLElement;
  }

  #fill(item: HTMLElement, index: number): void {
    const record = this.items[index]!;
    item.role = this.roles[1];
    item.setAttribute(this.roles[1] === 'row' ? 'aria-rowindex' : 'aria-posinset', String(index + 1));
    if (this.roles[1] !== 'row') item.setAttribute('aria-setsize', String(this.items.length));
    this.#subjects.set(item, subjectOf(record));
    this.represent(item, record);
    this.fillRow?.(item.firstElementChild as Row, record);
  }

  #learnHeights(): boolean {
    let learned = false;
    for (const [index, item] of this.#inView) {
      const record = this.items[index]!;
      const height = item.offsetHeight;
      if (this.#heights.get(record) === height) continue;
      if (!this.#heights.size) this.#typicalHeight = height;
      this.#heights.set(record, height);
      learned = true;
    }
    return learned;
  }

  protected override build(children: Node[]): void {
    super.build([...children, this.#space, this.#empty]);
    this.addEventListener('scroll', () => this.#place(), { passive: true });
    const resized = new ResizeObserver(() => {
      if (this.clientWidth !== this.#width) this.#heights.clear();
      this.#width = this.clientWidth;
      this.#place();
    });
    resized.observe(this);
    this.whenDestroyed(() => {
      resized.disconnect();
      for (const item of this.#spare) {
        const row = item.firstElementChild;
        if (row instanceof Component) row.destroy();
      }
    });
  }
}
