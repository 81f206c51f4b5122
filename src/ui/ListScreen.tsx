import type { BusEvent } from '../core/events/event';
import type { Model } from '../data/Model';
import type { RecordStore } from '../platform/RecordStore';
import { type Action, ActionBar, type ActionSheet } from '../platform/ui/ActionSheet';
import { type Child, type ComponentClass, create } from '../platform/ui/Component';
import { SearchField } from '../platform/ui/fields/SearchField';
import { type Column, ColumnList } from '../platform/ui/lists/ColumnList';
import { SegmentedButton } from '../platform/ui/SegmentedButton';
import { type Deletion, deleteRecord } from './deleteRecord';
import { activityChoices } from './people';
import { Screen } from './Screen';

/**
 * A screen that lists records of one kind and offers what can be done with the one that is tapped. A list gives its
 * columns and what follows.
 */
export abstract class ListScreen<R extends Model> extends Screen {
  static override readonly tag: string = 'list-screen';

  /** What is listed, once it has been loaded. */
  protected records: RecordStore<R> | undefined;
  protected readonly list: ColumnList<R> = create(ColumnList<R>);
  /** The latest load. */
  #loading: Promise<unknown> | undefined;

  protected abstract readonly columns: readonly Column<R>[];

  /** All records, those out of use too. */
  protected abstract load(): Promise<RecordStore<R>>;

  /** Brings what was loaded into the order in which it begins. */
  protected arrange(_records: RecordStore<R>): void {}

  /** What can be done with a record. */
  protected actions(_record: R): readonly Action[] {
    return [];
  }

  /** How the actions are offered: side by side, or one below the other as an `ActionSheet`. */
  protected readonly menu: ComponentClass<ActionSheet> = ActionBar;

  /** What a hold on a record does. */
  protected hold?(record: R): unknown;

  /** How a record is deleted, with what the others are told then. */
  protected deletion?(record: R): Deletion & { event?: BusEvent };

  /** For records that go out of use: whether this one is in use. The user then chooses which are shown. */
  protected isActive?(record: R): boolean;

  /** The texts that a search looks through; with them, the list has a search field. */
  protected searchTexts?(record: R): readonly (string | undefined)[];
  protected readonly searchPlaceholder: string | undefined;

  /** What stands above the list, such as the month that it shows. */
  protected toolbar(): Child {
    return undefined;
  }

  /** A filter of the list's own; call `filter` when its answers have changed. */
  protected isShown(_record: R): boolean {
    return true;
  }

  /**
   * Opens an editor, and brings a new record into view once it has closed. Nobody waits for that: the list may come to
   * the front with the editor open beneath it.
   */
  protected edit(request: BusEvent): void {
    const known = this.records;
    const follow = async () => {
      await this.ask(request);
      await this.#loading;
      if (this.isDestroyed) return;
      // Who is quicker than the screens slide has never left the list.
      if (this.records === known) await this.reload();
      const added = this.records?.allRecords.find(({ id }) => !known?.getById(id));
      if (!added) return;
      if (!this.list.items.includes(added)) this.down(SearchField, 'search')?.reset();
      this.list.reveal(added);
    };
    void this.run(follow, { mask: false });
  }

  /** The action that takes a record out of use, or back into it. Where that isn't stored, it stays as it was. */
  protected activation<A extends R & { isActive: number }>(record: A, save: (record: A) => unknown): Action {
    const { isActive } = record;
    const change = async () => {
      record.isActive = isActive ? 0 : 1;
      try {
        await save(record);
      } catch (error) {
        record.isActive = isActive;
        throw error;
      } finally {
        this.filter();
      }
    };
    return { text: isActive ? 'קבע כלא פעיל' : 'קבע כפעיל', icon: 'Checkmark', tap: change };
  }

  /** Deletes a record as `deletion` says, unless it has to stay. */
  protected async delete(record: R): Promise<void> {
    const deletion = this.deletion!(record);
    if (!(await deleteRecord(record, deletion))) return;
    this.records?.remove(record);
    this.filter();
    if (deletion.event) this.fire(deletion.event);
  }

  /** Loads the records anew; the user's sorting and place in the list stay. */
  async reload(): Promise<void> {
    const records = await this.load();
    this.arrange(records);
    this.records = records;
    this.filter();
    this.list.renew(this.records);
  }

  /** Shows the records that the user has asked for. */
  protected filter(): void {
    const { records } = this;
    if (!records) return;
    const state = this.down(SegmentedButton, 'states')?.pressed;
    const sought = this.down(SearchField, 'search')?.value.toLowerCase();
    this.list.emptyText = records.allRecords.length ? 'לא נמצאו רשומות' : this.emptyText;
    records.filterBy(
      (record) =>
        (!state || state === 'all' || this.isActive?.(record) === (state === 'active')) &&
        (!sought || this.searchTexts!(record).some((text) => text?.toLowerCase().includes(sought))) &&
        this.isShown(record),
    );
  }

  /** What a list without any records says. */
  protected get emptyText(): string {
    return this.addButtonVisible ? 'הרשימה ריקה. כדי להוסיף, יש להקיש על + למעלה.' : 'הרשימה ריקה';
  }

  /** What a tap on a record does. */
  protected tap(record: R): void {
    const actions = this.actions(record).map((action) => ({
      ...action,
      tap: () => void this.run(() => action.tap?.(), { mask: false }),
    }));
    if (!actions.length) return;
    this.list.mark(record);
    create(this.menu, { actions, onHide: () => this.list.mark() }).show();
  }

  protected override build(): void {
    const filter = () => this.filter();
    const turn = () => {
      this.down(SearchField, 'search')?.reset();
      filter();
    };
    this.list.columns = this.columns;
    this.list.ariaLabel = this.title;
    this.list.toolbar = [
      this.toolbar(),
      this.isActive && <SegmentedButton name="states" options={activityChoices} pressed="active" onToggle={turn} />,
      this.searchTexts && <SearchField name="search" placeholder={this.searchPlaceholder} onChange={filter} />,
    ];
    this.list.on('itemtap', (record) => this.tap(record));
    if (this.hold) this.list.on('itemhold', (record) => void this.run(() => this.hold!(record), { mask: false }));
    this.append(this.list);
  }

  protected override initialize(): void {
    super.initialize();
    const reload = () => {
      this.#loading = this.run(() => this.reload(), { mask: false });
    };
    reload();
    // Other screens may have changed what is listed.
    this.whenBack(reload);
  }
}
