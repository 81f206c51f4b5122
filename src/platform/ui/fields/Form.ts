import { Component } from '../Component';
import { RadioField } from './CheckboxField';
import { Field } from './Field';

/** The first field of a name below a component, whatever its kind. */
export function findField(form: Component, name: string): Field | undefined {
  return form.all(Field).find((field) => field.name === name);
}

/** The value of a field as records hold it; null where there is no such field. A pair of radios is 0 or 1. */
export function getFieldValue(form: Component, name: string): unknown {
  const field = findField(form, name);
  if (field instanceof RadioField) return Number(radios(form, name)[1]?.checked ?? false);
  return field ? field.storedValue : null;
}

/** Shows a value as records hold it in the field of that name, if there is one. */
export function setFieldValue(form: Component, name: string, value: unknown): void {
  const field = findField(form, name);
  if (field instanceof RadioField) {
    for (const [index, radio] of radios(form, name).slice(0, 2).entries()) radio.checked = Number(value) === index;
  } else if (field) field.storedValue = value;
}

const radios = (form: Component, name: string) => form.all(RadioField).filter((radio) => radio.name === name);

/** A scrolling page of field sets. Any component may hold fields. */
export class Form extends Component {
  static override readonly tag: string = 'form';

  /** The values of all named fields, as records hold them. */
  getValues(): Record<string, unknown> {
    const names = new Set(this.all(Field).flatMap(({ name }) => name || []));
    return Object.fromEntries([...names].map((name) => [name, getFieldValue(this, name)]));
  }
}
