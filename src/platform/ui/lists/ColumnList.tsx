import { type Child, Component, create, toNodes } from '../Component';
import { icon } from '../icons';
import { isSource, type ListEvents, type Records } from './RecordList';
import { RowList } from './RowList';
import './ColumnList.css';

export interface Column<R> {
  title: string;
  /** Its share of the width, such as "30%". */
  width: string;
  /** The record's field shown, by which a tap on the header sorts. */
  field?: keyof R & string;
  /** What is shown in place of the field's value. */
  renderer?: (record: R) => Child;
  /** Whether the header sorts; it does where there is a field. */
  sortable?: boolean;
  class?: string;
}

const order = (a: unknown, b: unknown) => (a === b ? 0 : (a ?? '') < (b ?? '') ? -1 : 1);

/** Records in columns, below a header that sorts them and a toolbar that stays. */
export class ColumnList<R> extends Component {
  static override readonly tag: string = 'column-list';
  declare readonly events: ListEvents<R>;

  #columns: readonly Column<R>[] = [];
  #sorted: { column: Column<R>; descending: boolean } | undefined;
  readonly #toolbar = (<div class="column-list-toolbar" />) as HTMLElement;
  readonly #header = (<div class="column-list-row" role="row" />) as HTMLElement;
  readonly #rows: RowList<R> = create(RowList<R>, {
    roles: ['rowgroup', 'row'],
    makeRow: () => (<div class="column-list-row" role="presentation" />) as HTMLElement,
    fillRow: (row: HTMLElement, record: R) =>
      row.replaceChildren(...this.#columns.map((column) => this.#makeCell(column, record))),
    onItemtap: (record: R, row: HTMLElement) => this.emit('itemtap', record, row),
    onItemhold: (record: R, row: HTMLElement) => this.emit('itemhold', record, row),
  });

  set columns(columns: readonly Column<R>[]) {
    this.#columns = columns;
    this.#drawHeader();
    this.#rows.refresh();
  }

  get records(): Records<R> {
    return this.#rows.records;
  }
  /** Other records come as they are sorted. */
  set records(records: Records<R>) {
    this.#sorted = undefined;
    this.#drawHeader();
    this.#rows.records = records;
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

  refresh(): void {
    this.#rows.refresh();
  }

  scrollToTop(): void {
    this.#rows.scrollToTop();
  }

  #makeCell({ field, renderer, width, class: name = '' }: Column<R>, record: R): Node {
    return (
      <div class={`column-list-cell ${name}`} role="cell" style={`inline-size: ${width}`}>
        {renderer ? renderer(record) : field && String(record[field] ?? '')}
      </div>
    );
  }

  #drawHeader(): void {
    this.#header.replaceChildren(
      ...this.#columns.map((column) => {
        const { title, width, field, sortable = field !== undefined } = column;
        const direction = this.#sorted?.column === column && (this.#sorted.descending ? 'descending' : 'ascending');
        return (
          <div class="column-list-cell" role="columnheader" aria-sort={direction} style={`inline-size: ${width}`}>
            {sortable && field ? (
              <button type="button" onclick={() => this.#sort(column)}>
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
  #sort(column: Column<R>): void {
    const descending = !this.#sorted?.descending;
    const field = column.field!;
    const compare = (a: R, b: R) => (descending ? order(b[field], a[field]) : order(a[field], b[field]));
    const { records } = this;
    if (isSource(records)) records.sort(compare);
    else this.#rows.records = records.toSorted(compare);
    this.#sorted = { column, descending };
    this.#drawHeader();
  }

  protected override build(children: Node[]): void {
    this.append(
      this.#toolbar,
      <div class="column-list-table" role="table" aria-label={this.ariaLabel ?? undefined}>
        <div class="column-list-header" role="rowgroup">
          {this.#header}
        </div>
        {this.#rows}
      </div>,
      ...children,
    );
  }
}
