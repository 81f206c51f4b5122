import { afterEach, expect, test } from 'vitest';
import { Connection, type Sql } from '../platform/sqlite/Connection';
import type { Statement } from '../platform/sqlite/protocol';
import { currentVersion, upgradeDatabase } from './DatabaseSchema';
import { fillOldSchool, remaining } from './oldSchool.fixture';

const connections: Connection[] = [];
async function oldSchool(version: number) {
  const { connection } = await Connection.open('test', { storage: 'memory' });
  connections.push(connection);
  await upgradeDatabase(connection, { upTo: version });
  await fillOldSchool(connection, version);
  return connection;
}
afterEach(() => {
  for (const connection of connections.splice(0)) connection.terminate();
});

const read = async (sql: Sql, query: string) => (await sql.query(query)).rows;

const discards = { vehiclesVacations: 127, teachersVacations: 133, branches: 141 };

test.each([5, 10, 16, 20, 54, 61, 88, 104, 122, 142, 160])(
  'a school keeps what it had at version %i',
  async (version) => {
    const connection = await oldSchool(version);
    await upgradeDatabase(connection);
    for (const [query, ...rows] of remaining) expect(await read(connection, query), query).toEqual(rows);
    for (const [table, step] of Object.entries(discards)) {
      expect(await read(connection, `SELECT count(*) FROM ${table}`), table).toEqual([[version < step ? 0 : 1]]);
    }
  },
);

/** Fails at the n-th statement, wherever it stands in a list or a transaction. */
function cutShort(sql: Sql, n: number): Sql {
  let left = n;
  const next = (statement: Statement): Statement => (--left ? statement : 'cut short');
  const wrap = (inner: Sql): Sql => ({
    query: (text, values) => inner.query(next(text) as string, values),
    run: (statements, progress) => inner.run(statements.map(next), progress),
    transaction: (work) => inner.transaction((deeper) => work(wrap(deeper))),
  });
  return wrap(sql);
}

async function everything(sql: Sql) {
  const tables = await read(sql, "SELECT name, sql FROM sqlite_master WHERE type = 'table'");
  const contents = tables.map(async ([name, made]) => [made, await read(sql, `SELECT _ROWID_, * FROM ${name}`)]);
  return JSON.stringify([await Promise.all(contents), await read(sql, 'SELECT type, name, sql FROM sqlite_master')]);
}

test('every step can be cut short at any point, and goes on at the next start', async () => {
  const start = 5;
  const undisturbed = await oldSchool(start);
  await upgradeDatabase(undisturbed);

  const connection = await oldSchool(start);
  let interruptions = 0;
  for (let version = start + 1; version <= currentVersion; version++) {
    for (let statements = 3; ; statements = Math.ceil(statements * 1.5)) {
      const failure = await upgradeDatabase(cutShort(connection, statements), { upTo: version }).catch(String);
      if (!failure) break;
      expect(failure).toContain('cut short');
      interruptions++;
    }
  }
  expect(interruptions).toBeGreaterThan(300);
  expect(await everything(connection)).toBe(await everything(undisturbed));
}, 60_000);
