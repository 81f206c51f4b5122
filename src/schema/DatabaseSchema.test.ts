/*
 * Runs the schema upgrade against an in-memory database and compares the outcome with the fixture
 * of the current version. The first group looks at what a new database is made of and which rows
 * it holds. The last two tests cover refusal of a newer database and a step that fails midway. One
 * connection is shared by the tests and restarted before each.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { Connection, type Sql } from '../platform/sqlite/Connection';
import { indexes, rows, stages, tables, triggers } from './currentSchema.fixture';
import { currentVersion, NewerDatabaseError, upgradeDatabase } from './DatabaseSchema';

let connection: Connection;
beforeAll(async () => {
  ({ connection } = await Connection.open('test', { storage: 'memory' }));
});
// The tests count on an empty database. If the raised version number from the newer-database test
// were still there, the upgrade in the test after it would be refused.
beforeEach(() => connection.restart());
afterAll(() => connection.terminate());

const read = async (sql: Sql, query: string) => (await sql.query(query)).rows;
/**
 * Writes rows in the notation of the fixture, one per line. NULL becomes the word `null` and an
 * empty text leaves its place blank, so the two stay distinct: `[1, null, 5]` gives `1 | null |
 * 5`.
 */
const lines = (found: readonly (readonly unknown[])[]) => found.map((row) => row.map(String).join(' | ')).join('\n');

/**
 * Reads SQLite's own catalogue. `type` goes into the query as it is, which suits the fixed words
 * passed to it here.
 */
async function made(sql: Sql, type: string) {
  const found = await read(sql, `SELECT name, tbl_name, sql FROM sqlite_master WHERE type = '${type}' ORDER BY name`);
  return found.map(([name, table, text]) => ({ name: String(name), table: String(table), sql: String(text) }));
}

describe('a new database', () => {
  test('has the tables, columns, indexes and triggers of the current version', async () => {
    await upgradeDatabase(connection);

    const columns: Record<string, string> = {};
    for (const { name } of await made(connection, 'table')) {
      // `"notnull" + pk` folds two checks into one number: it is 0 only for a column that is
      // neither NOT NULL nor part of a primary key. The quotes are needed because NOTNULL is also
      // an SQL keyword.
      const found = await read(
        connection,
        `SELECT name, type, dflt_value, "notnull" + pk FROM pragma_table_info('${name}')`,
      );
      // Builds the text used in the fixture: a column `isDeleted` of type INTEGER with default 0
      // becomes `isDeleted INTEGER default 0`. A column without a type is just its name, and an
      // empty default written with double quotes is brought to single quotes.
      columns[name] = found
        .map(([column, type, value, constraints]) => {
          expect(constraints).toBe(0);
          const fallback = value === null ? '' : ` default ${value === '""' ? "''" : value}`;
          return `${column}${type ? ` ${type}` : ''}${fallback}`;
        })
        .join(', ');
    }
    expect(columns).toEqual(tables);

    // `cashPayments: ['receiptId']` becomes `cashPayments_receiptId_idx cashPayments(receiptId)`.
    // Only `idNum` has a name outside this pattern.
    const expected = Object.entries(indexes).flatMap(([table, names]) =>
      names.map(
        (column) => `${column === 'idNum' ? 'idx_people_idNum' : `${table}_${column}_idx`} ${table}(${column})`,
      ),
    );
    // Gives one line per index in the same form. An index on two columns would list both inside
    // the brackets and so match none of the expected lines.
    const found = await read(
      connection,
      `SELECT i.name || ' ' || i.tbl_name || '(' || group_concat(c.name) || ')'
       FROM sqlite_master AS i, pragma_index_info(i.name) AS c WHERE i.type = 'index' GROUP BY i.name`,
    );
    // Both sides are sorted because neither the catalogue nor the fixture promises an order that
    // the other follows.
    expect(found.flat().sort()).toEqual(expected.sort());

    // Keeps only the head of each trigger, with runs of white space made single. The body is not
    // compared.
    const events = (await made(connection, 'trigger')).map(({ name, sql }) => [
      name,
      /(BEFORE|AFTER)\s+(INSERT|UPDATE)(\s+OF\s+\w+)?\s+ON\s+\w+/i.exec(sql)?.[0].replace(/\s+/g, ' '),
    ]);
    expect(Object.fromEntries(events)).toEqual(triggers);
  });

  test('has the built-in rows and no others', async () => {
    await upgradeDatabase(connection);

    // The fixture leaves out the rows of the maker, so these clauses skip them; the other tables
    // are read whole.
    const withoutMaker: Record<string, string> = {
      people: "WHERE firstName NOT LIKE 'Velmora%'",
      supplier: 'WHERE _ROWID_ < 5',
    };
    for (const [table, expected] of Object.entries(rows)) {
      const found = await read(connection, `SELECT * FROM ${table} ${withoutMaker[table] ?? ''} ORDER BY _ROWID_`);
      // Row order counts, as rows refer to each other by row id. The table name is passed along so
      // that a failure tells which table differs.
      expect(lines(found), table).toBe(expected.trim());
    }
    // Sums up the curriculum instead of listing it: stage 1 must span chapters 1-3 and tasks 1-21.
    // The joins are inner, so a stage without chapters or tasks would drop out and its line would
    // be missed.
    expect(
      lines(
        await read(
          connection,
          `SELECT stage._ROWID_, licenseId, stage.name, description, stage.orderIndex,
             min(chapter._ROWID_) || '-' || max(chapter._ROWID_), min(task._ROWID_) || '-' || max(task._ROWID_)
           FROM licenseStages AS stage
           JOIN licenseChapters AS chapter ON licenseStageId = stage._ROWID_
           JOIN licenseTasks AS task ON licenseChapterId = chapter._ROWID_
           GROUP BY stage._ROWID_`,
        ),
      ),
    ).toBe(stages.trim());
    // The wording of the reasons is not compared, only which row ids belong to which category.
    const reasons = 'SELECT categoryId, min(_ROWID_), max(_ROWID_) FROM failureReasons';
    expect(await read(connection, `${reasons} WHERE name != '' GROUP BY categoryId`)).toEqual([
      [1, 1, 15],
      [2, 16, 31],
      [3, 32, 42],
      [4, 43, 51],
    ]);
    // Without GROUP BY the nameless reasons fold into a single row, which must span ids 52 to 55.
    expect(await read(connection, `${reasons} WHERE name = ''`)).toEqual([[3, 52, 55]]);

    // Tables that may hold rows, each checked by itself in this test. Any other table must be
    // empty, so a step that adds built-in rows to a new table has to be reflected here or in the
    // fixture.
    const known = [
      ...Object.keys(rows),
      'metadata',
      'failureReasons',
      'licenseStages',
      'licenseChapters',
      'licenseTasks',
    ];
    for (const { name } of await made(connection, 'table')) {
      if (!known.includes(name)) expect(await read(connection, `SELECT * FROM ${name}`), name).toEqual([]);
    }
    expect(await read(connection, 'SELECT dbVersion FROM metadata')).toEqual([[currentVersion]]);
  });
});

test('a database of a newer application is refused in plain words and left alone', async () => {
  await upgradeDatabase(connection);
  // Turns 185 into 186, one above what this application knows, so the upgrade must stop before its
  // first step.
  await connection.query('UPDATE metadata SET dbVersion = dbVersion + 1');
  // Compares the whole exported file, which also shows that reading the version changes nothing
  // when `metadata` already has its row.
  const before = await connection.export();
  await expect(upgradeDatabase(connection)).rejects.toThrow(NewerDatabaseError);
  await expect(upgradeDatabase(connection)).rejects.toThrow('יש לעדכן את התוכנה');
  const after = await connection.export();
  expect(after.every((byte, index) => byte === before[index])).toBe(true);
});

test('a step that fails says so in plain words, and leaves the step before', async () => {
  // Stops at step 100, leaving room to put an obstacle in the way of a later one.
  await upgradeDatabase(connection, { upTo: 100 });
  // Takes a table name that step 115 stumbles over; the original error, kept as `cause`, must
  // mention it.
  await connection.query('CREATE TABLE holidays(name TEXT)');
  await expect(upgradeDatabase(connection)).rejects.toMatchObject({
    message: expect.stringContaining(`נעצרה בשלב 115 מתוך ${currentVersion}`),
    cause: { message: expect.stringContaining('holidays') },
  });
  // Steps 101 to 114 went through and stored their numbers. Step 115 and its number are kept or
  // dropped together, so 114 remains and the next start would try 115 again.
  expect(await read(connection, 'SELECT dbVersion FROM metadata')).toEqual([[114]]);
});
