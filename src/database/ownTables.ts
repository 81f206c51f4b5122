import type { Sql } from '../platform/sqlite/Connection';
import type { Statement } from '../platform/sqlite/protocol';

/**
 * Makes a table of the connection's own where it isn't there yet: the file stays as it is. Asked each time, since the
 * table goes with a transaction that is undone.
 */
export async function keepOwnTable(sql: Sql, table: string, statements: readonly Statement[]): Promise<void> {
  const { rows } = await sql.query('SELECT 1 FROM temp.sqlite_master WHERE name = ?', [table]);
  if (!rows.length) await sql.run(statements);
}
