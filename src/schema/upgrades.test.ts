/*
 * Upgrades a small filled school, held in one in-memory SQLite connection, from old schema
 * versions and checks what comes out. `beginAt` restarts the connection, upgrades to an old
 * version and fills in that version's rows; a test may then add rows of its own before it upgrades
 * further. The tests share the connection, so each calls `beginAt` before it touches data. Results
 * are read back as plain rows, or as one string of the whole database when two runs are compared.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Connection, type Sql } from '../platform/sqlite/Connection';
import type { Statement } from '../platform/sqlite/protocol';
import { currentVersion, upgradeDatabase } from './DatabaseSchema';
import { fillOldSchool, remaining } from './oldSchool.fixture';

let connection: Connection;
beforeAll(async () => {
  ({ connection } = await Connection.open('test', { storage: 'memory' }));
});
afterAll(() => connection.terminate());

/**
 * The order matters: the tables of `version` must exist before rows of that age can be filled in,
 * and the restart comes first because the previous test leaves its own database on the shared
 * connection.
 */
async function beginAt(version: number) {
  await connection.restart();
  await upgradeDatabase(connection, { upTo: version });
  await fillOldSchool(connection, version);
}

const read = async (sql: Sql, query: string) => (await sql.query(query)).rows;

test.each([5, 10, 16, 20, 54, 61, 88, 104, 122, 142, 160])(
  'a school keeps what it had at version %i',
  async (version) => {
    await beginAt(version);
    await upgradeDatabase(connection);
    // An item of `remaining` is a query followed by the rows it must give. The query is also
    // passed as the message, so a failure names the one that differs.
    for (const [query, ...rows] of remaining) expect(await read(connection, query), query).toEqual(rows);
    // Of the versions listed, 142 and 160 start with a branch already entered and keep it; the
    // older ones end with the table present but empty.
    expect(await read(connection, 'SELECT count(*) FROM branches')).toEqual([[version < 141 ? 0 : 1]]);
  },
);

/** Fails at the n-th statement, wherever it stands in a list or a transaction. */
function cutShort(sql: Sql, n: number): Sql {
  // The count lives outside `wrap`, so statements in nested transactions draw on the same one.
  // With n = 3 it goes 2, 1, 0 and the third statement becomes text SQLite can't parse; later
  // statements meet a negative count and pass unchanged.
  let left = n;
  const next = (statement: Statement): Statement => (--left ? statement : 'cut short');
  const wrap = (inner: Sql): Sql => ({
    query: (text, values) => inner.query(next(text) as string, values),
    // The whole list is counted before it is handed on: with n = 3, a first list of five arrives
    // with its third statement replaced.
    run: (statements, progress) => inner.run(statements.map(next), progress),
    transaction: (work) => inner.transaction((deeper) => work(wrap(deeper))),
  });
  return wrap(sql);
}

/**
 * Puts rows, row ids and the SQL of tables, indexes and other schema objects into one string, so
 * two databases compare as text. Reading `_ROWID_` makes a row that was inserted under another id
 * count as a difference.
 */
async function everything(sql: Sql) {
  const tables = await read(sql, "SELECT name, sql FROM sqlite_master WHERE type = 'table'");
  const contents = tables.map(async ([name, made]) => [made, await read(sql, `SELECT _ROWID_, * FROM ${name}`)]);
  return JSON.stringify([await Promise.all(contents), await read(sql, 'SELECT type, name, sql FROM sqlite_master')]);
}

test('every step can be cut short at any point, and goes on at the next start', async () => {
  const start = 5;
  await beginAt(start);
  await upgradeDatabase(connection);
  const undisturbed = await everything(connection);

  // The same start as the undisturbed run, so any difference at the end comes from the
  // interruptions.
  await beginAt(start);
  let interruptions = 0;
  for (let version = start + 1; version <= currentVersion; version++) {
    // The cut moves on by half each time (3, 5, 8, 12, 18, 27 and so on) until the step ends
    // before reaching it. An attempt goes on from whatever the failed one left behind, since the
    // database isn't reset in between.
    for (let statements = 3; ; statements = Math.ceil(statements * 1.5)) {
      // The failure may arrive wrapped in another error, so its cause is looked at first. An
      // upgrade that gets through yields nothing here, which ends the inner loop.
      const failure = await upgradeDatabase(cutShort(connection, statements), { upTo: version }).catch((error) =>
        String(error.cause ?? error),
      );
      if (!failure) break;
      expect(failure).toContain('cut short');
      interruptions++;
    }
  }
  // Guards against a run that proves nothing: if the cuts no longer reached the upgrade, the
  // comparison below would still hold.
  expect(interruptions).toBeGreaterThan(300);
  expect(await everything(connection)).toBe(undisturbed);
}, 60_000);

test('a long step says how far it is, and keeps every lesson as the calendar showed it', async () => {
  await beginAt(61);
  // Adds lessons 1002 to 3500. Those below 3000 belong to entry 1002, the rest to entry 9999,
  // which stands for an entry that can't be found.
  await connection.query(
    `WITH RECURSIVE numbers(n) AS (SELECT 1002 UNION ALL SELECT n + 1 FROM numbers WHERE n < 3500)
     INSERT INTO lessons(_ROWID_, studentEntryId) SELECT n, CASE WHEN n < 3000 THEN 1002 ELSE 9999 END FROM numbers`,
  );
  await connection.query('UPDATE studentEntries SET pickupPlaceId = 0 WHERE _ROWID_ = 1002');
  const messages: string[] = [];
  await upgradeDatabase(connection, { upTo: 67, progress: (message) => messages.push(message) });
  // With the fixture's lesson 1001 there are 2500 lessons, so steps of 1000 give 0, 40 and 80
  // percent. The second pass goes over the 1999 cached ones, and 1000 / 1999 is 50.03 percent.
  expect(messages).toEqual([
    'טוען רשומות יומן %0.00',
    'טוען רשומות יומן %40.00',
    'טוען רשומות יומן %80.00',
    'טוען רשומות כרטסת %0.00',
    'טוען רשומות כרטסת %50.03',
  ]);

  const cached = await read(connection, 'SELECT _ROWID_, calendarJson, studentCardReportJson FROM cache_Lessons');
  // Lesson 1001 and the 1998 lessons from 1002 to 2999; those of entry 9999 get no cached row.
  expect(cached.length).toBe(1999);
  // The first two rows are lesson 1001, whose entry has a place, and lesson 1002, whose entry had
  // its place set to 0 above.
  const [withPlace, withoutPlace] = cached.map(([, json]) => JSON.parse(String(json)));
  expect(withPlace).toMatchObject({
    id: 1001,
    StudentEntry: {
      id: 1001,
      price: 90,
      Entry: { comment: 'חניה', status: 2 },
      Place: { id: 1001, address: 'הרצל 1' },
      Vehicle: { licensePlate: 1234567 },
      StudentFile: { Student: { pickupPlace: 'תחנת הרכבת', Person: { firstName: 'דנה', lastName: 'לוי' } } },
    },
  });
  expect(withoutPlace.StudentEntry).not.toHaveProperty('Place');
  expect(Object.keys(JSON.parse(String(cached[0]?.[2])).StudentEntry)).toEqual(
    expect.arrayContaining(['Entry', 'Vehicle']),
  );
});

test('built-in texts, places and suppliers go beside what a school had entered itself', async () => {
  await beginAt(53);
  await connection.run([
    "INSERT INTO instantText(text, orderIndex) VALUES ('בדרך', 7)",
    "INSERT INTO places(name) VALUES ('בית')",
    "UPDATE people SET workPhone = '+972 (4) 811-22', faxPhone = 'אין' WHERE _ROWID_ = 1001",
    'INSERT INTO cashPayments(receiptId, sum, isDeleted) VALUES (1001, 999, 1)',
  ]);
  await upgradeDatabase(connection, { upTo: 88 });
  // The school's own text keeps position 7 and the six built-in ones follow it, rather than
  // starting again from a fixed number.
  expect(await read(connection, 'SELECT orderIndex FROM instantText')).toEqual([[7], [8], [9], [10], [11], [12], [13]]);
  // The school's own place stays in use, while the built-in one of the same name is added as
  // deleted, so the name doesn't appear twice among those in use.
  expect(await read(connection, "SELECT isDeleted FROM places WHERE name = 'בית' ORDER BY _ROWID_")).toEqual([
    [0],
    [1],
  ]);
  // Phone numbers are reduced to their digits, so a text without any digit becomes empty.
  expect(await read(connection, 'SELECT workPhone, faxPhone, homePhone FROM people WHERE _ROWID_ = 1001')).toEqual([
    ['972481122', '', ''],
  ]);
  // The deleted cash payment of 999 must not enter the stored sum of the receipt.
  expect(await read(connection, 'SELECT readonly_sum FROM receipts WHERE _ROWID_ = 1001')).toEqual([[240]]);
  expect(
    await read(
      connection,
      'SELECT firstName, contactPerson IS NULL FROM supplier JOIN people ON people._ROWID_ = personId WHERE personId > 1004',
    ),
  ).toEqual([
    ['ספק ברירת מחדל', 1],
    ['ביטוח לאומי', 1],
    ['מס הכנסה', 1],
    ['מע"מ', 1],
    ['Velmora מערכות מחשבים מתקדמות בע"מ', 0],
  ]);
});
