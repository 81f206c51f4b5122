import { type Child, Component, create, toNodes } from '../Component';
import { icon } from '../icons';
import { texts } from '../texts';
import { isSource, type ListEvents, type Records } from './RecordList';
import { RowList } from './RowList';
import { roomFor } from './room';
import './ColumnList.css';

export interface Column<R> {
  title: string;
  /** Its share of the width, such as "30%". */
  width: string;
  /** The record's field shown, by which a tap on the header sorts. */
  field?: keyof R & string;
  /** What is shown and sorted by where that is no field but worked out. */
  value?: (record: R) => string | number | undefined;
  /** What is shown in place of the value. */
  renderer?: (record: R) => Child;
  /** Whether the header sorts; it does where there is a field or a value. */
  sortable?: boolean;
  /** Where a row is folded: stands in its first line, or at the end of that. The first column does where none is. */
  main?: boolean | 'end';
  class?: string;
}

type Value = string | number;

const order = (a: Value, b: Value) => (a === b ? 0 : a < b ? -1 : 1);

const sortValue = <R,>({ field, value }: Column<R>, record: R) =>
  ((value ? value(record) : field && record[field]) ?? '') as Value;

const contentOf = <R,>(column: Column<R>, record: R): Child =>
  column.renderer ? column.renderer(record) : String(sortValue(column, record));

/**
 * Records in columns, below a header that sorts them and a toolbar that stays. Where the columns' words don't fit side
 * by side, each row folds: its main columns stand in the first line, the others below with their titles.
 */
export class ColumnList<R> extends Component {
  static override readonly tag: string = 'column-list';
  declare readonly events: ListEvents<R>;

  #columns: readonly Column<R>[] = [];
  #rooms: { least: number; wish: number }[] = [];
  #sorted: { column: Column<R>; descending: boolean } | undefined;
  #unfollow: (() => void) | undefined;
  readonly #toolbar = (<div class="column-list-toolbar" />) as HTMLElement;
  readonly #header = (<div class="column-list-row" role="row" data-title={texts.sortBy} />) as HTMLElement;
  readonly #rows: RowList<R> = create(RowList<R>, {
    roles: ['rowgroup', 'row'],
    makeRow: () => (<div class="column-list-row" role="presentation" />) as HTMLElement,
    fillRow: (row: HTMLElement, record: R) =>
      row.replaceChildren(...this.#columns.map((column, index) => this.#makeCell(column, index, record))),
    onItemtap: (record: R, row: HTMLElement) => this.emit('itemtap', record, row),
    onItemhold: (record: R, row: HTMLElement) => this.emit('itemhold', record, row),
  });

  readonly #table = (
    <div class="column-list-table" role="table">
      <div class="column-list-header" role="rowgroup">
        {this.#header}
      </div>
      {this.#rows}
    </div>
  ) as HTMLElement;

  override get ariaLabel(): string | null {
    return this.#table.ariaLabel;
  }
  override set ariaLabel(label: string | null) {
    this.#table.ariaLabel = label;
  }

  set columns(columns: readonly Column<R>[]) {
    this.#columns = columns;
    this.#rooms = [];
    this.#arrange(this.items);
    this.#rows.refresh();
  }

  get records(): Records<R> {
    return this.#rows.records;
  }
  /** Other records come as they are sorted, and are shown from the first. */
  set records(records: Records<R>) {
    this.#sorted = undefined;
    this.#rooms = [];
    this.renew(records);
    this.scrollToTop();
  }

  /** Shows the same records loaded anew: sorted as the user has sorted them, and at the same place. */
  renew(records: Records<R>): void {
    this.#unfollow?.();
    const arrange = () => this.#arrange(isSource(records) ? records.records : records);
    arrange();
    this.#unfollow = isSource(records) ? records.onChange(({ added }) => added && arrange()) : undefined;
    this.#rows.records = records;
    this.#sortAgain();
  }

  /** The records in the order shown. */
  get items(): readonly R[] {
    return this.#rows.items;
  }

  /** What stays above the header. */
  set toolbar(content: Child) {
    this.#toolbar.replaceChildren(...toNodes(content));
  }

  set emptyText(text: string) {
    this.#rows.emptyText = text;
    this.#rows.refresh();
  }

  /** Lets one record stand out, or none. */
  mark(record?: R): void {
    this.#rows.mark(record);
  }

  /** Brings a record into view, if it isn't. */
  reveal(record: R): void {
    this.#rows.reveal(record);
  }

  refresh(): void {
    this.#rows.refresh();
  }

  scrollToTop(): void {
    this.#rows.scrollToTop();
  }

  #attributes(column: Column<R>, index: number, name = '') {
    const { least, wish } = this.#rooms[index]!;
    const main = this.#columns.some((one) => one.main) ? column.main : index === 0;
    return {
      class: `column-list-cell ${main ? 'main-column' : ''} ${main === 'end' ? 'end' : ''} ${name}`,
      style: `--width: ${column.width}; --least: ${least}rem; --wish: ${wish}rem`,
    };
  }

  #makeCell(column: Column<R>, index: number, record: R): Node {
    return (
      <div role="cell" data-title={column.title} {...this.#attributes(column, index, column.class)}>
        {contentOf(column, record)}
      </div>
    );
  }

  /** Learns what the columns need, and folds the rows where the screen has less. */
  #arrange(items: readonly R[]): void {
    this.#rooms = this.#columns.map((column, index) => {
      const known = this.#rooms[index];
      const { least, wish } = roomFor(
        column.title,
        items.slice(0, 200).map((record) => contentOf(column, record)),
      );
      return { least: Math.max(least, known?.least ?? 0), wish: Math.max(wish, known?.wish ?? 0) };
    });
    this.#drawHeader();
    this.#fold();
  }

  #fold(): void {
    const room = this.clientWidth / Number.parseFloat(getComputedStyle(document.documentElement).fontSize);
    const isFolded = this.#rooms.reduce((sum, { least }) => sum + least, 1) > room;
    if (!room || isFolded === this.classList.contains('folded')) return;
    this.classList.toggle('folded', isFolded);
    this.#rows.refresh();
  }

  /** There is none where no column has a title. */
  #drawHeader(): void {
    this.#header.hidden = this.#columns.every(({ title }) => !title);
    this.#header.replaceChildren(
      ...this.#columns.map((column, index) => {
        const { title, field, value, sortable = Boolean(field || value) } = column;
        const direction = this.#sorted?.column === column && (this.#sorted.descending ? 'descending' : 'ascending');
        return (
          <div role="columnheader" aria-sort={direction} {...this.#attributes(column, index)}>
            {sortable ? (
              <button type="button" class="repeats" onclick={() => this.#sortBy(column)}>
                {title}
                {direction && icon(direction === 'ascending' ? 'up' : 'down')}
              </button>
            ) : (
              title
            )}
          </div>
        );
      }),
    );
  }

  /** The first sort is descending; each further one runs the other way, whichever column it is. */
  #sortBy(column: Column<R>): void {
    this.#sorted = { column, descending: !this.#sorted?.descending };
    this.#sortAgain();
    this.#drawHeader();
  }

  #sortAgain(): void {
    if (!this.#sorted) return;
    const { column, descending } = this.#sorted;
    const sign = descending ? -1 : 1;
    this.#bringInOrder((a, b) => sign * order(sortValue(column, a), sortValue(column, b)));
  }

  /** Sorts by something else than a column. */
  sort(compare: (a: R, b: R) => number): void {
    this.#sorted = undefined;
    this.#bringInOrder(compare);
    this.#drawHeader();
  }

  #bringInOrder(compare: (a: R, b: R) => number): void {
    const { records } = this;
    if (isSource(records)) records.sort(compare);
    else this.#rows.records = records.toSorted(compare);
  }

  protected override build(children: Node[]): void {
    this.append(this.#toolbar, this.#table, ...children);
    const resized = new ResizeObserver(() => this.#fold());
    resized.observe(this);
    this.whenDestroyed(() => {
      resized.disconnect();
      this.#unfollow?.();
    });
  }
}
