/*
 * Builds one radio button for each option and keeps the chosen value beside them. A button that is
 * turned on stores its option's value and passes it on as `change`; a value set by code checks the
 * button that carries it. `options` must be filled before the build.
 */
import { type ComponentEvents, create } from '../Component';
import type { Option } from '../pickers/options';
import { RadioField } from './CheckboxField';
import { FieldSet } from './FieldSet';

/** One of several options, all in view. Without a value that is offered it has the first. */
export class RadioFieldSet<V = number> extends FieldSet {
  static override readonly tag: string = 'radio-field-set';
  declare readonly events: ComponentEvents & { change: [value: V] };

  options: readonly Option<V>[] = [];
  #value: V | undefined;

  get value(): V {
    return (this.options.find(({ value }) => value === this.#value) ?? this.options[0]!).value;
  }
  set value(value: V) {
    this.#value = value;
    for (const radio of this.all(RadioField)) radio.checked = radio.option === value;
  }

  protected override build(children: Node[]): void {
    const radios = this.options.map(({ text, value }) => {
      const radio = create(RadioField, { name: 'option', option: value, label: text, value: value === this.value });
      radio.on('change', (_, checked) => {
        // The radio that is turned off stays quiet, so the old value is never announced as the new
        // one.
        if (!checked) return;
        this.#value = value;
        this.emit('change', value);
      });
      return radio;
    });
    super.build([...radios, ...children]);
  }
}
