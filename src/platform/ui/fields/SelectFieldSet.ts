import { type ComponentEvents, create } from '../Component';
import { isSource, type Records } from '../lists/RecordList';
import { texts } from '../texts';
import { CheckboxField, RadioField } from './CheckboxField';
import { FieldSet } from './FieldSet';

interface Identified {
  id: number | string;
}

/**
 * Records to tick, with a box for all of them, or radio buttons for one. Ids stand for the records and 0 for all; a
 * tick on "all" ticks every box, and ticking the last one ticks "all". `change` fires after every change of a box.
 */
export class SelectFieldSet<R extends Identified = Identified> extends FieldSet {
  static override readonly tag: string = 'select-field-set';
  declare readonly events: ComponentEvents & { change: [] };

  allowMultipleChoice = true;
  /** Whether radio buttons begin with one for all. */
  selectAllEnabled = true;
  /** The ids ticked at first. */
  selectedIndices: readonly (number | string)[] = [0];
  labelFn: ((record: R) => string) | undefined;
  /** More style classes of a record's label, such as `inactive-label`. */
  labelClsFn: ((record: R) => string) | undefined;
  labelForAll = texts.all;

  #store: Records<R> = [];
  #isBuilt = false;

  get store(): Records<R> {
    return this.#store;
  }
  /** Offers other records, ticked as at first. */
  set store(store: Records<R>) {
    this.#store = store;
    if (this.#isBuilt) this.#makeBoxes();
  }

  protected get offered(): readonly R[] {
    return isSource(this.#store) ? this.#store.records : this.#store;
  }

  /** The values of what is ticked, in order; 0 comes first where that is all. */
  getSelected(): (number | string)[] {
    return this.all(CheckboxField)
      .filter(({ checked }) => checked)
      .map(({ option }) => option as number | string);
  }

  #makeBoxes(): void {
    for (const box of this.all(CheckboxField)) box.destroy();
    const records = this.offered;
    if (!records.length) return;
    const type = this.allowMultipleChoice ? CheckboxField : RadioField;
    const boxes = records.map((record) =>
      create(type, {
        name: 'option',
        option: record.id,
        label: this.labelFn?.(record) ?? '',
        class: this.labelClsFn?.(record) ?? '',
        value: this.allowMultipleChoice && this.selectedIndices.includes(record.id),
      }),
    );
    const all = create(type, {
      name: this.allowMultipleChoice ? 'all' : 'option',
      option: 0,
      label: this.labelForAll,
      value: !this.allowMultipleChoice,
    });
    this.add(this.allowMultipleChoice || this.selectAllEnabled ? [all, ...boxes] : boxes);
    if (this.allowMultipleChoice) this.#tie(all, boxes);
  }

  #tie(all: CheckboxField, boxes: readonly CheckboxField[]): void {
    all.on('change', (_, checked) => {
      for (const box of boxes) box.checked = checked;
      this.emit('change');
    });
    for (const box of boxes) {
      box.on('change', () => {
        if (!box.checked) all.setValue(false, { silent: true });
        else if (boxes.every(({ checked }) => checked)) all.checked = true;
        this.emit('change');
      });
    }
    all.checked = this.selectedIndices.includes(0) || boxes.every(({ checked }) => checked);
  }

  protected override build(children: Node[]): void {
    super.build(children);
    this.#isBuilt = true;
    this.#makeBoxes();
  }
}
