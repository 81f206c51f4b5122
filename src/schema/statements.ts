import type { Binding, BoundStatement } from '../platform/sqlite/protocol';

/** One insert per row, each naming the columns that the row gives; the others stay NULL. */
export function inserts(table: string, rows: readonly Readonly<Record<string, Binding>>[]): BoundStatement[] {
  return rows.map((row) => {
    const columns = Object.keys(row);
    return {
      query: `INSERT INTO ${table}(${columns}) VALUES (${columns.map(() => '?')})`,
      values: Object.values(row),
    };
  });
}

/** One index per column, under the name that follows from table and column. */
export function indexes(table: string, ...columns: string[]): string[] {
  return columns.map((column) => `CREATE INDEX ${table}_${column}_idx ON ${table}(${column})`);
}

/** A new column with the value that the rows already there get; a number, or a text without quotes. */
export function addColumn(table: string, column: string, type: string, value: number | string): string[] {
  const literal = typeof value === 'number' ? value : `'${value}'`;
  return [`ALTER TABLE ${table} ADD COLUMN ${column} ${type}`, `UPDATE ${table} SET ${column} = ${literal}`];
}

/**
 * Gives a table other columns, without its indexes. Its rows keep their ids and every value that the new columns
 * have a place for; `values` says as SQL what a column takes that is new or changes its meaning.
 */
export function recreate(table: string, columns: string, values: Readonly<Record<string, string>> = {}): string[] {
  const names = columns.split(/,\s+/).map((column) => column.split(' ')[0] as string);
  return [
    `CREATE TABLE next_${table}(${columns})`,
    `INSERT INTO next_${table}(_ROWID_, ${names.join(', ')})
     SELECT _ROWID_, ${names.map((name) => values[name] ?? name).join(', ')} FROM ${table}`,
    `DROP TABLE ${table}`,
    `ALTER TABLE next_${table} RENAME TO ${table}`,
  ];
}

/**
 * Frees the row ids 1 to `count` for built-in rows: the rows already there move up by that many, and so does every
 * column that refers to them.
 */
export function makeRoom(table: string, count: number, references: Readonly<Record<string, string>>): string[] {
  return [
    `UPDATE ${table} SET _ROWID_ = -_ROWID_`,
    `UPDATE ${table} SET _ROWID_ = ${count} - _ROWID_`,
    ...Object.entries(references).map(
      ([other, column]) => `UPDATE ${other} SET ${column} = ${column} + ${count} WHERE ${column} > 0`,
    ),
  ];
}
