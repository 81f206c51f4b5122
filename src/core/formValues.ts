import type { Component } from '../platform/ui/Component';
import { findField, getFieldValue, setFieldValue } from '../platform/ui/fields/Form';

/** What a form needs of a record. */
interface Fielded {
  readonly modelClass: { readonly fields: object };
  get(name: string): unknown;
  set(name: string, value: unknown): void;
}

const namesOf = <R extends Fielded>(record: R, excluded: readonly (keyof R)[]) =>
  ['id', ...Object.keys(record.modelClass.fields)].filter((name) => !excluded.includes(name as keyof R));

/** Shows a record's values in the fields of the same names. */
export function setFormFieldsFromModel<R extends Fielded>(
  record: R,
  form: Component,
  excluded: readonly (keyof R)[] = [],
): void {
  for (const name of namesOf(record, excluded)) setFieldValue(form, name, record.get(name));
}

/** Writes what the form shows into the record; what the form has no field for stays. */
export function setModelFieldsFromForm<R extends Fielded>(
  form: Component,
  record: R,
  excluded: readonly (keyof R)[] = [],
): void {
  for (const name of namesOf(record, excluded)) {
    if (findField(form, name)) record.set(name, getFieldValue(form, name));
  }
}
