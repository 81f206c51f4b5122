import { create } from '../../platform/ui/Component';
import { FieldSet } from '../../platform/ui/fields/FieldSet';
import { ToggleField } from '../../platform/ui/fields/ToggleField';

/** What a report is to hold, each thing with a switch of its own. Without a value all are on. */
export class TogglesFieldSet<K extends string> extends FieldSet {
  static override readonly tag: string = 'toggles-field-set';

  labels = {} as Readonly<Record<K, string>>;
  #value: Partial<Readonly<Record<K, boolean>>> = {};

  get value(): Record<K, boolean> {
    return Object.fromEntries(this.all(ToggleField).map(({ name, value }) => [name, value === 1])) as Record<
      K,
      boolean
    >;
  }
  set value(value: Partial<Readonly<Record<K, boolean>>>) {
    this.#value = value;
  }

  protected override build(children: Node[]): void {
    const toggles = Object.entries<string>(this.labels).map(([name, label]) =>
      create(ToggleField, { name, label, value: Number(this.#value[name as K] ?? true) }),
    );
    super.build([...toggles, ...children]);
  }
}
