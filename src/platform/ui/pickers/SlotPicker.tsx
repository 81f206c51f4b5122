import { BottomSheet } from '../BottomSheet';
import { type ComponentEvents, create } from '../Component';
import { List } from '../lists/List';
import { texts } from '../texts';
import type { Option } from './options';
import './SlotPicker.css';

export interface Slot {
  name: string;
  title?: string;
  options: readonly Option[];
  /** What is picked at first. Where it isn't among the options nothing is, unless there is only one. */
  value?: unknown;
}

/** What is picked by itself: there is nothing else. */
const onlyOf = (options: readonly Option[]) => (options.length === 1 ? options[0] : undefined);

/**
 * Columns to pick one value from each, on a sheet. `change` tells the values by the slots' names when the user
 * confirms. With a single slot, a tap is enough.
 */
export class SlotPicker extends BottomSheet {
  static override readonly tag: string = 'slot-picker';
  declare readonly events: ComponentEvents & { confirm: []; change: [values: Readonly<Record<string, unknown>>] };

  readonly #lists = new Map<string, List<Option>>();
  readonly #columns = (<div class="slot-picker-slots" />) as HTMLElement;

  set slots(slots: readonly Slot[]) {
    for (const list of this.#lists.values()) list.destroy();
    this.#lists.clear();
    for (const { name, title = '', options, value } of slots) {
      const list = create(List<Option>, {
        selectable: true,
        emptyText: texts.noMatch,
        ariaLabel: title || texts.choose,
        records: options,
        selected: options.find((option) => option.value === value) ?? onlyOf(options),
        row: ({ text }) => text,
        rowClass: (option) => option.class ?? '',
        onItemtap: () => slots.length === 1 && this.confirm(),
      });
      this.#lists.set(name, list);
      this.#columns.append(list);
    }
  }

  /** Offers others in a slot, of which none is picked but a single one. */
  setOptions(name: string, options: readonly Option[]): void {
    const list = this.#lists.get(name);
    if (!list) return;
    list.records = options;
    list.selected = onlyOf(options);
  }

  /** What is picked, by the slots' names; undefined where nothing is. */
  getValues(): Record<string, unknown> {
    return Object.fromEntries([...this.#lists].map(([name, list]) => [name, list.selected?.value]));
  }

  override confirm(): void {
    this.emit('change', this.getValues());
    super.confirm();
  }

  override show(beside?: Element): void {
    this.ariaLabel ||= texts.choose;
    super.show(beside);
    for (const list of this.#lists.values()) {
      list.querySelector('[aria-selected=true]')?.scrollIntoView({ block: 'center' });
    }
  }

  protected override build(children: Node[]): void {
    super.build([...children, this.#columns]);
  }
}
