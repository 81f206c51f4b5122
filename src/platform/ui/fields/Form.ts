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

/** A scrolling page of field sets. Any component may hold fields; a form also knows whether they were changed. */
export class Form extends Component {
  static override readonly tag: string = 'form';
  #clean = '';

  get fields(): Field[] {
    return this.all(Field);
  }

  field(name: string): Field | undefined {
    return findField(this, name);
  }

  /** The values of all named fields, as records hold them. */
  getValues(): Record<string, unknown> {
    const names = new Set(this.fields.map(({ name }) => name).filter(Boolean));
    return Object.fromEntries([...names].map((name) => [name, getFieldValue(this, name)]));
  }

  /** Shows these values; what the form has now counts as unchanged. */
  setValues(values: Readonly<Record<string, unknown>>): void {
    for (const [name, value] of Object.entries(values)) setFieldValue(this, name, value);
    this.markClean();
  }

  /** Whether a value differs from what it was when the form was made, filled or last marked clean. */
  get isDirty(): boolean {
    return JSON.stringify(this.getValues()) !== this.#clean;
  }

  markClean(): void {
    this.#clean = JSON.stringify(this.getValues());
  }

  protected override initialize(): void {
    this.markClean();
  }
}
