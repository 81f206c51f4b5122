import type { Sql } from '../platform/sqlite/Connection';
import type { Progress } from './step';

const ROWS = 1000;

/**
 * Walks a table in the order of its row ids, at most a thousand rows at a time: `work` gets the ids between which the
 * page lies, to be read with `_ROWID_ > ? AND _ROWID_ <= ?`, and is awaited before the next page begins. Nothing here
 * reads the rows themselves, which can be large.
 */
export async function eachPage(
  sql: Sql,
  table: string,
  progress: Progress,
  work: (after: number, upTo: number) => Promise<unknown>,
): Promise<void> {
  const ids = `SELECT (SELECT min(_ROWID_) FROM ${table}), (SELECT max(_ROWID_) FROM ${table})`;
  const [lowest = null, highest = null] = (await sql.query(ids)).rows[0] ?? [];
  const next = `SELECT min(_ROWID_) FROM ${table} WHERE _ROWID_ > ?`;
  for (let first = lowest; first !== null; ) {
    const after = Number(first) - 1;
    const upTo = after + ROWS;
    progress((Number(first) - Number(lowest)) / (Number(highest) - Number(lowest) + 1));
    await work(after, upTo);
    first = (await sql.query(next, [upTo])).rows[0]?.[0] ?? null;
  }
}
