import type { Sql } from '../platform/sqlite/Connection';
import type { Progress } from './step';

const ROWS = 1000;

/**
 * Walks a table in the order of its row ids, a page of rows at a time: `work` gets the ids between which the page
 * lies, to be read with `_ROWID_ > ? AND _ROWID_ <= ?`, and is awaited before the next page begins.
 */
export async function eachPage(
  sql: Sql,
  table: string,
  progress: Progress,
  work: (after: number, upTo: number) => Promise<unknown>,
): Promise<void> {
  const count = Number((await sql.query(`SELECT count(*) FROM ${table}`)).rows[0]?.[0]);
  const end = `SELECT max(id) FROM (SELECT _ROWID_ AS id FROM ${table} WHERE _ROWID_ > ? ORDER BY _ROWID_ LIMIT ${ROWS})`;
  let after = Number.MIN_SAFE_INTEGER;
  for (let done = 0; done < count; done += ROWS) {
    progress(done / count);
    const upTo = Number((await sql.query(end, [after])).rows[0]?.[0]);
    await work(after, upTo);
    after = upTo;
  }
}
