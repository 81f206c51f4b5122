import type { BusEvent } from '../core/events/event';
import type { Model } from '../data/Model';
import type { RecordStore } from '../platform/RecordStore';
import { type Action, ActionBar } from '../platform/ui/ActionSheet';
import { create } from '../platform/ui/Component';
import { type Column, ColumnList } from '../platform/ui/lists/ColumnList';
import { SegmentedButton } from '../platform/ui/SegmentedButton';
import { Screen } from './Screen';

const states = [
  { name: 'active', text: 'פעיל' },
  { name: 'inactive', text: 'לא פעיל' },
  { name: 'all', text: 'הכל' },
];

/**
 * A screen that lists records of one kind and offers what can be done with the one that is tapped. A list gives its
 * columns and what follows.
 */
export abstract class ListScreen<R extends Model> extends Screen {
  static override readonly tag: string = 'list-screen';

  /** What is listed, once it has been loaded. */
  protected records: RecordStore<R> | undefined;
  #list: ColumnList<R> | undefined;

  protected abstract readonly columns: readonly Column<R>[];

  /** All records, those out of use too. */
  protected abstract load(): Promise<RecordStore<R>>;

  /** What can be done with a record. */
  protected abstract actions(record: R): readonly Action[];

  /** For records that go out of use: whether this one is in use. The user then chooses which are shown. */
  protected isActive?(record: R): boolean;

  /** Opens an editor, and lists anew once it has stored something. */
  protected async edit(request: BusEvent): Promise<void> {
    if (await this.ask(request)) await this.reload();
  }

  async reload(): Promise<void> {
    this.records = await this.load();
    this.#filter();
    if (this.#list) this.#list.records = this.records;
  }

  #filter(): void {
    const state = this.down(SegmentedButton)?.pressed;
    this.records?.filterBy((record) => !state || state === 'all' || this.isActive?.(record) === (state === 'active'));
  }

  #offer(record: R): void {
    const actions = this.actions(record).map((action) => ({
      ...action,
      tap: () => void this.run(() => action.tap?.(), { mask: false }),
    }));
    if (actions.length) create(ActionBar, { actions }).show();
  }

  protected override build(): void {
    this.#list = create(ColumnList<R>, {
      columns: this.columns,
      ariaLabel: this.title,
      toolbar: this.isActive && <SegmentedButton options={states} pressed="active" onToggle={() => this.#filter()} />,
      onItemtap: (record: R) => this.#offer(record),
    });
    this.append(this.#list);
  }

  protected override initialize(): void {
    super.initialize();
    void this.run(() => this.reload(), { mask: false });
  }
}
