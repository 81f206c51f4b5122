/*
 * Tests the database connection with real databases, in memory for statements and transactions and
 * on the device for crashes and locked files. Both ways of opening put the connection in one
 * shared list, which is emptied after each test, before the stored files are deleted. The tables
 * in memory start with two rows, so a count of 2 after a failure shows that everything was undone.
 */
import { afterEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { Connection, type OpenOptions, type Sql, SqlError } from './Connection';

const connections: Connection[] = [];
async function memory() {
  const { connection } = await Connection.open('test', { storage: 'memory' });
  connections.push(connection);
  await connection.run(['CREATE TABLE t (a INTEGER, b TEXT)', "INSERT INTO t VALUES (1, 'one'), (2, 'two')"]);
  return connection;
}
const count = async (connection: Connection) => (await connection.query('SELECT count(*) FROM t')).rows[0]?.[0];

/** Opens a file on the device, which is gone after the test. */
async function onDevice(name: string, options?: OpenOptions) {
  const opened = await Connection.open(name, options);
  connections.push(opened.connection);
  return opened;
}

afterEach(async () => {
  // splice empties the shared list as it hands over the connections, so the next test starts with
  // none. They have to end first, since a running worker holds the files that are deleted below.
  for (const connection of connections.splice(0)) connection.terminate();
  // A worker that has been ended can hold its files for another moment.
  const storage = await navigator.storage.getDirectory();
  await vi.waitFor(
    () =>
      storage.removeEntry('.tamrix', { recursive: true }).catch((error) => {
        // Nothing was stored if the folder is missing, as after tests in memory. Any other error
        // makes waitFor try again.
        if (error.name !== 'NotFoundError') throw error;
      }),
    { timeout: 15_000 },
  );
});

describe('statements', () => {
  test('bind values and lists, and answer ids and changes', async () => {
    const connection = await memory();
    // The inner list is one value for the one placeholder, and json_each unfolds it into rows. Of
    // 2 and 9 only 2 is in the table.
    const found = await connection.query('SELECT rowid, b FROM t WHERE a IN (SELECT value FROM json_each(?))', [
      [2, 9],
    ]);
    expect(found).toEqual({ columns: ['rowid', 'b'], rows: [[2, 'two']], insertId: null, changes: 0 });
    const inserted = await connection.query('INSERT INTO t VALUES (?, ?)', [3, "a'b"]);
    expect(inserted).toMatchObject({ insertId: 3, changes: 1 });
  });

  test('see the columns that a table has got since', async () => {
    const connection = await memory();
    await connection.query('SELECT * FROM t');
    await connection.query('ALTER TABLE t ADD COLUMN c INTEGER DEFAULT 7');
    expect(await connection.query('SELECT * FROM t WHERE a = 1')).toMatchObject({ rows: [[1, 'one', 7]] });
    // This is word for word the first query, so a statement reused with its old columns would show
    // here.
    expect(await connection.query('SELECT * FROM t')).toMatchObject({ columns: ['a', 'b', 'c'] });
  });

  test('a refused statement rejects with the words of the database, and the next one works', async () => {
    const connection = await memory();
    await expect(connection.query('SELECT * FROM nowhere')).rejects.toThrow(SqlError);
    await expect(connection.query('SELECT * FROM nowhere')).rejects.toThrow(/no such table: nowhere/);
    const sql = 'INSERT INTO t(rowid) VALUES (?)';
    // Row 1 exists already, so the database refuses the insert. The error carries the statement
    // that caused it.
    await expect(connection.query(sql, [1])).rejects.toMatchObject({ sql });
    expect(await count(connection)).toBe(2);
  });

  test('a list with a refused statement writes nothing, and progress comes every hundred', async () => {
    const connection = await memory();
    // The first statement is valid and would empty the table; a count of 2 shows that it was
    // undone with the second.
    await expect(connection.run(['DELETE FROM t', 'DELETE FROM nowhere'])).rejects.toThrow(/nowhere/);
    expect(await count(connection)).toBe(2);
    const progress: number[] = [];
    await connection.run(new Array(250).fill({ query: 'INSERT INTO t VALUES (?, NULL)', values: [7] }), (done) =>
      progress.push(Math.round(done * 10) / 10),
    );
    // The shares fit 50, 150 and 250 of the 250 statements, that is, with 200, 100 and 0 still to
    // do.
    expect(progress).toEqual([0.2, 0.6, 1]);
  });
});

describe('transactions', () => {
  test('hold the connection, and undo everything when they fail', async () => {
    const connection = await memory();
    const failing = connection.transaction(async (sql) => {
      await sql.query('DELETE FROM t');
      await sql.query('INSERT INTO nowhere VALUES (1)');
    });
    // Asked for while the transaction is under way and deliberately not awaited yet. Had it run
    // inside, it would have counted 0 rows after the delete.
    const outside = count(connection);
    await expect(failing).rejects.toThrow(/nowhere/);
    expect(await outside).toBe(2);
  });

  test('what is asked for in the same moment stays apart', async () => {
    const connection = await memory();
    const insert = (sql: Sql, value: number) => sql.query('INSERT INTO t VALUES (?, NULL)', [value]);
    const failing = connection.transaction(async (sql) => {
      await insert(sql, 3);
      throw new Error('no');
    });
    // These start before the failing transaction has been awaited. Its 3 must go without taking 4
    // or 5 along.
    const others = [connection.transaction((sql) => insert(sql, 4)), insert(connection, 5)];
    await expect(failing).rejects.toThrow('no');
    await Promise.all(others);
    expect((await connection.query('SELECT a FROM t WHERE a > 2')).rows).toEqual([[4], [5]]);
  });

  test('an inner one that fails undoes itself alone', async () => {
    const connection = await memory();
    await connection.transaction(async (sql) => {
      await sql.query("INSERT INTO t VALUES (3, 'three')");
      // The outer transaction catches the failure and goes on. A count of 3 means that its own
      // insert stayed and only the inner delete was undone; 2 would mean that both were.
      await sql
        .transaction(async (inner) => {
          await inner.query('DELETE FROM t');
          throw new Error('no');
        })
        .catch(() => {});
    });
    expect(await count(connection)).toBe(3);
  });

  test('tell of what they stored once all of it is there, and never of what was undone', async () => {
    const connection = await memory();
    const heard: string[] = [];
    // Takes a transaction or the connection itself, so the same failure is tried both as an inner
    // and as an outermost one.
    const failing = (sql: Sql) =>
      sql.transaction(async (inner) => {
        inner.onCommit!(() => heard.push('undone'));
        throw new Error('no');
      });
    await connection.transaction(async (sql) => {
      await sql.transaction(async (inner) => inner.onCommit!(() => heard.push('stored')));
      await failing(sql).catch(() => {});
      // The inner transaction has succeeded, but the outer one could still undo it, so its
      // listener must wait.
      expect(heard).toEqual([]);
    });
    await expect(failing(connection)).rejects.toThrow('no');
    expect(heard).toEqual(['stored']);
  });

  test('end with a message when one of their statements waits for them, not when others do', async () => {
    // Only intervals are faked. Timeouts and the worker's answers keep running in real time, while
    // the test moves the intervals on by hand.
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
    onTestFinished(() => void vi.useRealTimers());
    const connection = await memory();
    const long = connection.transaction(async (sql) => {
      for (let second = 0; second < 10; second++) {
        await sql.query('SELECT 1');
        vi.advanceTimersByTime(1000);
      }
    });
    // This count waits through ten pretended seconds. That must not end the transaction, whose own
    // statements keep being answered.
    expect(await count(connection)).toBe(2);
    await long;
    const stuck = connection.transaction(async (sql) => {
      await sql.query('DELETE FROM t');
      // Asked of the connection instead of sql, the count waits for the transaction to end, while
      // the transaction awaits the count. Neither could go on, so after the five seconds the
      // transaction has to fail, naming this statement.
      const outside = count(connection);
      vi.advanceTimersByTime(5000);
      await outside;
    });
    await expect(stuck).rejects.toThrow('this did not: SELECT count(*) FROM t');
    expect(await count(connection)).toBe(2);
  });

  test('write nothing more once they have failed, also where inner ones still run', async () => {
    const connection = await memory();
    let late: Promise<void> | undefined;
    const failing = connection.transaction(async (sql) => {
      // Not awaited, so the outer transaction fails while this one is still in its 50 ms pause.
      // Its delete then comes too late and must be refused.
      late = sql.transaction(async (inner) => {
        await new Promise((resolve) => setTimeout(resolve, 50));
        await inner.query('DELETE FROM t');
      });
      // Gives the promise a handler at once, so that an early rejection isn't reported as
      // unhandled. The expectation below still sees it, as it awaits late itself.
      late.catch(() => {});
      await sql.query('DELETE FROM nowhere');
    });
    await expect(failing).rejects.toThrow(/nowhere/);
    await expect(late).rejects.toThrow(/has ended/);
    expect(await count(connection)).toBe(2);
  });
});

test('a worker that ends in the middle of a list leaves all of it or none', async () => {
  const name = `crash-${Math.random()}`;
  const first = await onDevice(name);
  expect(first.isNew).toBe(true);
  await first.connection.run(['CREATE TABLE t (a INTEGER, b TEXT)', "INSERT INTO t VALUES (0, 'kept')"]);
  await first.connection.keep();
  // About 20 million characters of text, enough work for the worker to be ended in the middle of
  // it.
  const list = new Array(40_000).fill({ query: 'INSERT INTO t VALUES (?, ?)', values: [1, 'x'.repeat(500)] });
  const running = first.connection.run(list, (done) => {
    if (done > 0.5) first.connection.terminate();
  });
  await expect(running).rejects.toThrow(/closed/);

  const again = await onDevice(name);
  expect(again.isNew).toBe(false);
  // Only the row from before the list is left; with the whole list there would be 40,001.
  expect(await count(again.connection)).toBe(1);
  expect((await again.connection.query('PRAGMA integrity_check')).rows).toEqual([['ok']]);
  const image = await again.connection.export();
  await again.connection.close();

  // What was exported stands alone, wherever it is opened.
  const { connection } = await Connection.open('copy', { storage: 'memory', image });
  connections.push(connection);
  expect(await count(connection)).toBe(1);
});

test('a start waits for a file that the page before still holds, and finds everything', async () => {
  const name = `held-${Math.random()}`;
  const before = await onDevice(name);
  await before.connection.run(['CREATE TABLE t (a INTEGER)', 'INSERT INTO t VALUES (1)']);
  await before.connection.keep();
  // The file has to be free before the test can lock it itself.
  await before.connection.close();

  const storage = await (await navigator.storage.getDirectory()).getDirectoryHandle('.tamrix');
  const files = (await storage.getDirectoryHandle('.opaque')).values();
  // An open writable stream locks its file, which stands in for a page that hasn't let go yet.
  const held = await ((await files.next()).value as FileSystemFileHandle).createWritable();
  let opening: ReturnType<typeof onDevice> | undefined;
  // Goes on only when the opening has reported the held file, so the lock can't be released before
  // it was met.
  await new Promise<void>((onHeld) => {
    opening = onDevice(name, { onHeld });
  });
  // Aborting releases the lock and leaves the file as it was. Closing would replace its content
  // with the stream's, which is empty.
  await held.abort();

  const { connection, isNew } = await opening!;
  expect(isNew).toBe(false);
  expect(await count(connection)).toBe(1);
  await connection.close();
});
