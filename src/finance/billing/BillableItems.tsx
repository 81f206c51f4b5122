import { toCents } from '../../core/money';
import { CheckboxField, Component, create, FieldSet, SelectFieldSet } from '../../platform/ui';

/** Something that was done and can be billed. */
export interface Billable {
  id: number | string;
  text: string;
  price: number;
}

export interface BillableGroup<I extends Billable> {
  title: string;
  items: readonly I[];
}

/** Groups of what can be billed, all of it ticked at first. */
export class BillableItems<I extends Billable> extends Component {
  static override readonly tag: string = 'billable-items';

  /** The title above a box for all groups together; without one there is no such box. */
  titleForAll = '';
  #sets: SelectFieldSet<I>[] = [];

  set groups(groups: readonly BillableGroup<I>[]) {
    this.#show(groups, new Set());
  }

  /** Lists what can be billed by now. What the user has unticked stays so. */
  renew(groups: readonly BillableGroup<I>[]): void {
    const ticked = new Set(this.ticked);
    const unticked = this.#sets.flatMap(({ store }) =>
      [...(store as readonly I[])].filter((item) => !ticked.has(item)),
    );
    this.#show(groups, new Set(unticked.map(({ id }) => id)));
  }

  #show(groups: readonly BillableGroup<I>[], unticked: ReadonlySet<I['id']>): void {
    this.#sets = groups.map(({ title, items }) => {
      const selectedIndices = items.map(({ id }) => id).filter((id) => !unticked.has(id));
      return create(SelectFieldSet<I>, { title, store: items, selectedIndices, labelFn: ({ text }) => text });
    });
    this.replaceChildren(...(this.titleForAll && groups.length ? [this.#makeBoxForAll()] : []), ...this.#sets);
  }

  #makeBoxForAll(): FieldSet {
    const boxes = this.#sets.map((set) => set.get(CheckboxField, 'all'));
    const all = create(CheckboxField, { label: 'הכל', value: boxes.every(({ checked }) => checked) });
    all.on('change', (_, checked) => {
      for (const box of boxes) box.checked = checked;
    });
    for (const set of this.#sets) {
      set.on('change', () =>
        all.setValue(
          boxes.every(({ checked }) => checked),
          { silent: true },
        ),
      );
    }
    return create(FieldSet, { title: this.titleForAll, children: all });
  }

  get ticked(): I[] {
    return this.#sets.flatMap((set) => {
      const ids = new Set(set.getSelected());
      return (set.store as readonly I[]).filter(({ id }) => ids.has(id));
    });
  }

  get total(): number {
    return this.ticked.reduce((cents, { price }) => cents + toCents(price), 0) / 100;
  }
}
