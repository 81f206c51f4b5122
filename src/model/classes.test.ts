/*
 * Holds every model class found in this folder against the schema fixture: its table must have a
 * column for each persisted field, and each link must name a foreign key that exists. The glob
 * collects the classes, so a new model file joins the check without being listed here.
 */
import { expect, test } from 'vitest';
import { linksOf } from '../data/associations';
import type { ModelClass } from '../data/Model';
import { tables } from '../schema/currentSchema.fixture';

const files = import.meta.glob<Record<string, ModelClass>>(['./*.ts', '!./*.test.ts'], { eager: true });

/** The class of records that a file is named after; some files hold none. */
const classes = Object.entries(files).flatMap(([path, file]) => {
  // "./Entry.ts" gives "Entry", so the class must be exported under its file's name to be found.
  const name = path.slice(2, -3);
  const found = file[name];
  return found && 'modelName' in found ? [[name, found] as const] : [];
});

const columnsOf = (table: string) => {
  const found = Object.entries(tables).find(([name]) => name.toLowerCase() === table.toLowerCase());
  return (found?.[1] ?? '').split(', ').map((column) => column.split(' ')[0]);
};

test.each(classes)('%s has a table with its columns, and foreign keys that exist', (name, modelClass) => {
  const columns = Object.keys(modelClass.fields).filter((field) => modelClass.fields[field]!.persist !== false);
  expect(modelClass.modelName).toBe(name);
  expect(columnsOf(modelClass.table)).toEqual(expect.arrayContaining(columns));
  const record = new modelClass();
  for (const [property, { many, key, association }] of linksOf(modelClass)) {
    expect(Object.hasOwn(record, property), `"declare" is missing before ${property}`).toBe(false);
    const other = association.model();
    expect(key.toLowerCase(), property).toBe(other.modelName.toLowerCase());
    // A to-many link keeps its key in the other class, a to-one link in this one.
    expect(Object.keys((many ? other : modelClass).fields), property).toContain(association.foreignKey);
  }
});
