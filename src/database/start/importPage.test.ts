/*
 * Checks the two gates for data from the server: `toStatements` turns rows into inserts by a small
 * hand-made map of columns, and `readPage` gets one good page that the cases spoil in one place
 * each.
 */
import { expect, test } from 'vitest';
import { type ImportPage, readPage, toStatements } from './importPage';

const known = new Map([['places', new Map(Object.entries({ rowid: true, name: false, isDeleted: true }))]]);
const columns = ['rowid', 'name', 'isDeleted'];
/**
 * A good row goes first, so the row under test is the second one: index 1 in the result, row 2 in
 * the message.
 */
const store = (row: unknown[]) =>
  toStatements({ name: 'places', columns, rows: [[1, 'תחנה', 0], row as never] }, known);

test('numbers that come as texts are numbers, and an empty one is none', () => {
  expect(store(['2', '03', ''])[1]?.values).toEqual([2, '03', null]);
});

test.each([
  ['is too short', [2, 0]],
  ['is too long', [2, 'רכבת', 0, 0]],
  ['has a text for a number', [2, 'רכבת', 'לא']],
  ['has a list for a text', [2, ['רכבת'], 0]],
  ['has neither text nor number', [2, 'רכבת', false]],
])('a row that %s is refused with its place', (_, row) => {
  expect(() => store(row)).toThrow('(places, שורה 2)');
});

const page: ImportPage = { schemaVersion: 185, tables: [], pages: 2, last: false };
// Pages count from 0. Of 2 pages, number 1 is the last and number 2 lies beyond the end.
test.each([
  ['without an end', { ...page, last: undefined }, 0],
  ['after the last one', page, 2],
  ['that ends too early', { ...page, last: true }, 0],
  ['without tables', { ...page, tables: undefined }, 0],
  ['with a table that is none', { ...page, tables: [null] }, 0],
  ['with a table without rows', { ...page, tables: [{ name: 'places', columns }] }, 0],
  ['of no version', { ...page, schemaVersion: '185' }, 0],
])('a page %s is refused', (_, reply, number) => {
  expect(readPage(page, 1)).toBe(page);
  expect(() => readPage(reply as never, number)).toThrow('לא ניתן לקרוא');
});
