import type { Component } from '../platform/ui/Component';
import { findField, getFieldValue, setFieldValue } from '../platform/ui/fields/Form';

/** What a form needs of a record. */
interface Fielded {
  readonly modelClass: { readonly fields: object };
  get(name: string): unknown;
  set(name: string, value: unknown): void;
}

/** The value of the form's field of that name as records hold it; null where there is none. */
export function getFormField(name: string, form: Component): unknown {
  return getFieldValue(form, name);
}

/** Shows a stored value in the form's field of that name, if there is one. */
export function setFormField(name: string, value: unknown, form: Component): void {
  setFieldValue(form, name, value);
}

export function doesFormHaveField(name: string, form: Component): boolean {
  return findField(form, name) !== undefined;
}

const namesOf = (record: Fielded) => ['id', ...Object.keys(record.modelClass.fields)];
const without = (names: readonly string[], excluded: readonly PropertyKey[]) =>
  names.filter((name) => !excluded.includes(name));

/** Shows a record's values in the fields of the same names. */
export function setFormFieldsFromModel<R extends Fielded>(
  record: R,
  form: Component,
  excluded: readonly (keyof R)[] = [],
): void {
  for (const name of without(namesOf(record), excluded)) setFieldValue(form, name, record.get(name));
}

export function setFormFieldsFromDictionary<D extends object>(
  dictionary: D,
  form: Component,
  excluded: readonly (keyof D)[] = [],
): void {
  const values = dictionary as Record<string, unknown>;
  for (const name of without(Object.keys(values), excluded)) setFieldValue(form, name, values[name]);
}

/** Writes what the form shows into the record; what the form has no field for stays. */
export function setModelFieldsFromForm<R extends Fielded>(
  form: Component,
  record: R,
  excluded: readonly (keyof R)[] = [],
): void {
  for (const name of without(namesOf(record), excluded)) {
    if (doesFormHaveField(name, form)) record.set(name, getFieldValue(form, name));
  }
}

/** Writes what the form shows into the dictionary's own keys; what the form has no field for stays. */
export function setDictionaryValuesFromForm<D extends object>(
  form: Component,
  dictionary: D,
  excluded: readonly (keyof D)[] = [],
): void {
  const values = dictionary as Record<string, unknown>;
  for (const name of without(Object.keys(values), excluded)) {
    if (doesFormHaveField(name, form)) values[name] = getFieldValue(form, name);
  }
}
