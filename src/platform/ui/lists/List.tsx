import type { Child } from '../Component';
import { type ListEvents, RecordList } from './RecordList';
import './List.css';

/**
 * A short list: a row for each record, in groups where `groupOf` names them. With `selectable`, a tap selects.
 * Long lists are a `RowList`'s work.
 */
export class List<R> extends RecordList<R> {
  static override readonly tag: string = 'list';
  declare readonly events: ListEvents<R> & { select: [record: R] };

  /** What a row shows of its record. */
  row: ((record: R) => Child) | undefined;
  /** More style classes of a row. */
  rowClass: ((record: R) => string) | undefined;
  /** The title that a record stands under; records of one group must follow each other. */
  groupOf: ((record: R) => string) | undefined;
  emptyText = '';
  selectable = false;
  #selected: R | undefined;

  readonly #rows = (<div class="list-rows" />) as HTMLElement;

  override get ariaLabel(): string | null {
    return this.#rows.ariaLabel;
  }
  override set ariaLabel(label: string | null) {
    this.#rows.ariaLabel = label;
  }

  get selected(): R | undefined {
    return this.#selected;
  }
  /** Selects without a `select` event. */
  set selected(record: R | undefined) {
    this.#selected = record;
    for (const [index, row] of this.rowElements.entries()) {
      const isSelected = this.items[index] === record;
      row.ariaSelected = this.selectable ? String(isSelected) : null;
      // Where the keyboard begins on a floating list.
      row.autofocus = isSelected;
    }
  }

  /** The rows in the order of the records. */
  get rowElements(): HTMLElement[] {
    return [...this.#rows.querySelectorAll<HTMLElement>('.list-row')];
  }

  override refresh(): void {
    const { items, groupOf } = this;
    const rows: Node[] = [];
    let group = '';
    for (const record of items) {
      const title = groupOf?.(record) ?? '';
      if (title && title !== group) {
        group = title;
        rows.push(<div class="list-group">{title}</div>);
      }
      rows.push(this.#makeRow(record));
    }
    if (!items.length && this.emptyText) rows.push(<p class="list-empty">{this.emptyText}</p>);
    this.#rows.role = !items.length ? null : this.selectable ? 'listbox' : 'list';
    this.#rows.replaceChildren(...rows);
    if (this.selectable) this.selected = this.#selected;
  }

  #makeRow(record: R): HTMLElement {
    const row = (
      <div
        class={`list-row ${this.rowClass?.(record) ?? ''}`}
        role={this.selectable ? 'option' : 'listitem'}
        tabindex="0"
      >
        {this.row ? this.row(record) : String(record)}
      </div>
    ) as HTMLElement;
    this.represent(row, record);
    return row;
  }

  protected override tapped(record: R, row: HTMLElement): void {
    const isNew = record !== this.#selected;
    if (this.selectable) this.selected = record;
    super.tapped(record, row);
    if (this.selectable && isNew) this.emit('select', record);
  }

  protected override build(children: Node[]): void {
    super.build([...children, this.#rows]);
  }
}
