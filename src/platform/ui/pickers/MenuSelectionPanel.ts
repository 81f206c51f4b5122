import { type ComponentEvents, create } from '../Component';
import { SearchField } from '../fields/SearchField';
import { List } from '../lists/List';
import { Panel } from '../Panel';
import { texts } from '../texts';
import type { Option } from './options';

/** A floating list of texts. A tap on one closes it and fires `select`, with the text's value even where that is ''. */
export class MenuSelectionPanel<V = string> extends Panel {
  static override readonly tag: string = 'menu-selection-panel';
  declare readonly events: ComponentEvents & { select: [value: V] };

  #data: readonly Option<V>[] = [];
  readonly #list: List<Option<V>> = create(List<Option<V>>, {
    selectable: true,
    emptyText: texts.noMatch,
    row: ({ text }: Option<V>) => text,
    rowClass: (option: Option<V>) => `${option.class ?? ''} ${option.value === '' ? 'without-value' : ''}`,
    onItemtap: ({ value }: Option<V>) => {
      void this.hide();
      this.emit('select', value);
    },
  });

  get data(): readonly Option<V>[] {
    return this.#data;
  }
  set data(data: readonly Option<V>[]) {
    this.#data = data;
    this.#list.records = data;
  }
  /** The value that is chosen already. */
  set selected(value: V | undefined) {
    this.#list.selected = this.#data.find((option) => option.value === value);
  }
  /** Adds a field that shows only the texts which hold what is typed, letter for letter. */
  set searchable(searchable: boolean) {
    this.top = searchable && create(SearchField, { onChange: (_, typed) => this.filter(typed) });
  }

  filter(typed: string): void {
    this.#list.records = this.#data.filter(({ text }) => text.includes(typed));
  }

  override show(beside?: Element): void {
    this.#list.ariaLabel = this.title || texts.choose;
    this.ariaLabel ||= texts.choose;
    super.show(beside);
    this.#list.querySelector('[aria-selected=true]')?.scrollIntoView({ block: 'center' });
  }

  protected override build(children: Node[]): void {
    super.build([...children, this.#list]);
  }
}
