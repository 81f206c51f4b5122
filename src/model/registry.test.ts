/*
 * Holds the registered models against the fixture of the database schema, so that a wrong column,
 * table name or foreign key fails here. Each model becomes a test of its own, named after its
 * file.
 */
import { expect, test } from 'vitest';
import { linksOf } from '../data/associations';
import type { ModelClass } from '../data/Model';
import { tables } from '../schema/currentSchema.fixture';
import { isModelName, type ModelName, modelClassOf, paymentClassOf } from './registry';

/**
 * Only the paths are used: "./Bank.ts" becomes "Bank". The filter drops helpers such as periods,
 * and tests only what the registry knows.
 */
const names = Object.keys(import.meta.glob('./*.ts'))
  .map((path) => path.slice(2, -3))
  .filter(isModelName);

const columnsOf = (table: string) => {
  const found = Object.entries(tables).find(([name]) => name.toLowerCase() === table.toLowerCase());
  // "id INTEGER, name TEXT" would give id and name. An unknown table gives one empty name, which
  // no field matches.
  return (found?.[1] ?? '').split(', ').map((column) => column.split(' ')[0]);
};

test.each(names)('%s has a table with its columns, and foreign keys that exist', (name: ModelName) => {
  const modelClass: ModelClass = modelClassOf(name);
  const columns = Object.keys(modelClass.fields).filter((field) => modelClass.fields[field]!.persist !== false);
  expect(modelClass.modelName).toBe(name);
  // The table may have more columns than the model, but not fewer.
  expect(columnsOf(modelClass.table)).toEqual(expect.arrayContaining(columns));
  const record = new modelClass();
  for (const [property, { many, key, association }] of linksOf(modelClass)) {
    expect(Object.hasOwn(record, property), `"declare" is missing before ${property}`).toBe(false);
    const other = association.model();
    expect(key.toLowerCase(), property).toBe(other.modelName.toLowerCase());
    // The foreign key lies on the other model for a "many" link, else on this one.
    expect(Object.keys((many ? other : modelClass).fields), property).toContain(association.foreignKey);
  }
});

test('classes are found by text', () => {
  expect(paymentClassOf('cheque').modelName).toBe('ChequePayment');
  expect(isModelName('toString')).toBe(false);
});
