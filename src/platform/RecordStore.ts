export interface Identified {
  id: number | string;
}

export interface StoreChange<R> {
  added?: readonly R[];
  removed?: readonly R[];
}

/**
 * An ordered list of records that screens share. A filter hides records without removing them; listeners hear of
 * every change of what is visible.
 */
export class RecordStore<R extends Identified> implements Iterable<R> {
  #all: R[];
  #visible: R[] | undefined;
  #filter: ((record: R) => boolean) | undefined;
  readonly #listeners = new Set<(change: StoreChange<R>) => void>();

  constructor(records: Iterable<R> = []) {
    this.#all = [...records];
  }

  /** The visible records, in order. */
  get records(): readonly R[] {
    this.#visible ??= this.#filter ? this.#all.filter(this.#filter) : this.#all;
    return this.#visible;
  }

  /** Every record, filtered out or not. */
  get allRecords(): readonly R[] {
    return this.#all;
  }

  [Symbol.iterator](): Iterator<R> {
    return this.records[Symbol.iterator]();
  }

  getCount(): number {
    return this.records.length;
  }

  getAt(index: number): R | undefined {
    return this.records[index];
  }

  /** Finds a record by its id, filtered out or not. */
  getById(id: number | string): R | undefined {
    return this.#all.find((record) => record.id === id);
  }

  first(): R | undefined {
    return this.records[0];
  }

  /** Adds records at the end; one whose id is already here takes the place of the old one. */
  add(...records: R[]): void {
    for (const record of records) {
      const index = record.id ? this.#all.findIndex(({ id }) => id === record.id) : -1;
      if (index < 0) this.#all.push(record);
      else this.#all[index] = record;
    }
    this.#changed({ added: records });
  }

  insert(index: number, record: R): void {
    this.#all.splice(index, 0, record);
    this.#changed({ added: [record] });
  }

  remove(...records: R[]): void {
    const removed = this.#all.filter((record) => records.includes(record));
    if (!removed.length) return;
    this.#all = this.#all.filter((record) => !records.includes(record));
    this.#changed({ removed });
  }

  removeAt(index: number): void {
    const record = this.records[index];
    if (record) this.remove(record);
  }

  removeAll(): void {
    this.setRecords([]);
  }

  setRecords(records: Iterable<R>): void {
    const removed = this.#all;
    this.#all = [...records];
    this.#changed({ removed, added: this.#all });
  }

  filterBy(filter: (record: R) => boolean): void {
    this.#filter = filter;
    this.#changed({});
  }

  clearFilter(): void {
    if (!this.#filter) return;
    this.#filter = undefined;
    this.#changed({});
  }

  sort(compare: (a: R, b: R) => number): void {
    this.#all.sort(compare);
    this.#changed({});
  }

  /** Tells the listeners that records of this store have new values. */
  refresh(): void {
    this.#changed({});
  }

  /** Calls `listener` after each change; the answer ends that. */
  onChange(listener: (change: StoreChange<R>) => void): () => void {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }

  #changed(change: StoreChange<R>): void {
    this.#visible = undefined;
    for (const listener of [...this.#listeners]) listener(change);
  }
}
