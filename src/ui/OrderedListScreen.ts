import type { BusEvent } from '../core/events/event';
import type { Model } from '../data/Model';
import type { RecordStore } from '../platform/RecordStore';
import type { Action } from '../platform/ui/ActionSheet';
import { ListScreen } from './ListScreen';

type Placed = Model & { orderIndex: number };

/** A list in an order of the user's own: he moves records up and down, and the bar's confirm button stores it. */
export abstract class OrderedListScreen<R extends Placed> extends ListScreen<R> {
  static override readonly tag: string = 'ordered-list-screen';

  protected abstract saveOrder(records: RecordStore<R>): unknown;

  /** What tells the others that the order is another. */
  protected abstract completion(): BusEvent;

  /** The order in which the records stand. */
  protected compare(a: R, b: R): number {
    return a.orderIndex - b.orderIndex;
  }

  /** Moves that aren't stored yet stay. Each record gets a place of its own: two that share one couldn't change places. */
  protected override arrange(records: RecordStore<R>): void {
    for (const record of records.allRecords) {
      const shown = this.records?.getById(record.id);
      if (shown?.isChanged('orderIndex')) record.orderIndex = shown.orderIndex;
    }
    records.sort((a, b) => this.compare(a, b));
    const { allRecords } = records;
    if (new Set(allRecords.map(({ orderIndex }) => orderIndex)).size === allRecords.length) return;
    for (const [index, record] of allRecords.entries()) record.orderIndex = index;
  }

  /** The two actions that move a record past its neighbours on show. They leave the menu open for the next step. */
  protected moves(record: R): Action[] {
    return [
      { text: 'הזז למטה', icon: 'down', staysOpen: true, tap: () => this.#move(record, 1) },
      { text: 'הזז למעלה', icon: 'up', staysOpen: true, tap: () => this.#move(record, -1) },
    ];
  }

  #move(record: R, steps: number): void {
    const { items } = this.list;
    const neighbour = items[items.indexOf(record) + steps];
    if (!neighbour) return;
    const swap = () => {
      [record.orderIndex, neighbour.orderIndex] = [neighbour.orderIndex, record.orderIndex];
    };
    swap();
    // Records that the list keeps apart, as those out of use, aren't passed: their places may lie anywhere.
    if (this.compare(record, neighbour) * steps < 0) swap();
    this.list.sort((a, b) => this.compare(a, b));
    this.list.reveal(record);
  }

  protected override initialize(): void {
    super.initialize();
    this.confirmButtonVisible = true;
  }

  protected override async confirm(): Promise<void> {
    const { records } = this;
    if (records && (await this.run(() => this.saveOrder(records)))) this.complete(this.completion());
  }
}
