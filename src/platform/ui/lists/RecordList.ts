import { Component, type ComponentEvents } from '../Component';
import { onPress } from '../press';

/** Where a list's records come from: an array, or a store whose changes the list follows. */
export type Records<R> = readonly R[] | RecordSource<R>;

export interface RecordSource<R> {
  readonly records: readonly R[];
  sort(compare: (a: R, b: R) => number): void;
  onChange(listener: (change: { added?: readonly R[] }) => void): () => void;
}

export const isSource = <R>(records: Records<R>): records is RecordSource<R> => 'onChange' in records;

export interface ListEvents<R> extends ComponentEvents {
  /** A tap on a row, but not on a button inside it. */
  itemtap: [record: R, row: HTMLElement];
  itemhold: [record: R, row: HTMLElement];
}

/** What all lists share: their records, and the taps on their rows. */
export abstract class RecordList<R> extends Component {
  static override readonly tag: string = 'record-list';
  declare readonly events: ListEvents<R>;

  #records: Records<R> = [];
  #unfollow: (() => void) | undefined;
  readonly #shown = new WeakMap<Element, R>();
  #marked: R | undefined;
  #isBuilt = false;

  get records(): Records<R> {
    return this.#records;
  }
  set records(records: Records<R>) {
    this.#unfollow?.();
    this.#records = records;
    this.#unfollow = isSource(records) ? records.onChange(() => this.refresh()) : undefined;
    if (this.#isBuilt) this.refresh();
  }

  /** The records in the order shown. */
  get items(): readonly R[] {
    return isSource(this.#records) ? this.#records.records : this.#records;
  }

  /** Lets one record stand out: the one that a menu is open for. Without a record, none does. */
  mark(record?: R): void {
    this.#marked = record;
    for (const row of this.querySelectorAll<HTMLElement>('[data-row]')) this.#showMark(row);
  }

  #showMark(row: HTMLElement): void {
    row.classList.toggle('marked', this.#marked !== undefined && this.#shown.get(row) === this.#marked);
  }

  /** Draws the rows anew, for records that have changed without a word. */
  abstract refresh(): void;

  /** Makes an element answer for a record when it is tapped. */
  protected represent(row: HTMLElement, record: R): void {
    row.dataset.row = '';
    this.#shown.set(row, record);
    this.#showMark(row);
  }

  protected tapped(record: R, row: HTMLElement): void {
    this.emit('itemtap', record, row);
  }

  /** Answers false where there is no row, or where the target is a button of its own. */
  #withRow(target: EventTarget | null, act: (record: R, row: HTMLElement) => unknown): unknown {
    const row = (target as Element).closest<HTMLElement>('[data-row]');
    if (!row || !this.#shown.has(row)) return false;
    const inner = (target as Element).closest('button, a, input, textarea');
    return (!inner || inner === row || !row.contains(inner)) && act(this.#shown.get(row)!, row);
  }

  #moveFocus(from: HTMLElement, steps: number): void {
    const rows = [...this.querySelectorAll<HTMLElement>('[data-row]')];
    rows[rows.indexOf(from) + steps]?.focus();
  }

  protected override build(children: Node[]): void {
    super.build(children);
    onPress(this, {
      tap: ({ target }) => this.#withRow(target, (record, row) => this.tapped(record, row)),
      hold: ({ target }) => this.#withRow(target, (record, row) => this.emit('itemhold', record, row)),
    });
    this.addEventListener('keydown', (event) => {
      const { key } = event;
      const target = event.target as HTMLElement;
      if (!['Enter', ' ', 'ArrowDown', 'ArrowUp'].includes(key) || !target.matches('[data-row]')) return;
      event.preventDefault();
      if (key.startsWith('Arrow')) this.#moveFocus(target, key === 'ArrowDown' ? 1 : -1);
      else this.#withRow(target, (record, row) => this.tapped(record, row));
    });
    this.whenDestroyed(() => this.#unfollow?.());
  }

  protected override initialize(): void {
    this.#isBuilt = true;
    this.refresh();
  }
}
