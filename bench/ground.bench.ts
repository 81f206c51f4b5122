/*
 * Measures what the application's layers add to the SQL beneath them. One benchmark records the
 * statements of a schema upgrade and replays them on an empty database in memory; the other reads
 * and saves one record through the model and by plain statements. In both the smallest time
 * counts, because other load can only make a round longer.
 */
import { database } from '../src/database/Database';
import { Person } from '../src/model/Person';
import { Connection } from '../src/platform/sqlite/Connection';
import type { Statement } from '../src/platform/sqlite/protocol';
import { upgradeDatabase } from '../src/schema/DatabaseSchema';
import { type Measure, timeOf } from './measure';

/** The smallest of the times that several rounds of `work` tell. */
async function smallest(rounds: number, work: () => Promise<number>): Promise<number> {
  // Each `work` does its own timing and returns the number, so opening and closing a database can
  // stay outside it.
  const times: number[] = [];
  while (times.length < rounds) times.push(await work());
  return Math.min(...times);
}

/** Creating a new database against the same statements in one transaction in memory. */
export async function newDatabase(): Promise<Measure[]> {
  const statements: Statement[] = [];
  const creating = await smallest(5, async () => {
    // The random name gives each round a new database; one that already had the schema would leave
    // the upgrade little to do.
    const { connection } = await Connection.open(`new-${Math.random()}`);
    const time = await timeOf(async () => {
      await upgradeDatabase(connection);
      await connection.keep();
    });
    await connection.close();
    return time;
  });

  // What the steps wrote, as they wrote it.
  const recorder = (await Connection.open('record', { storage: 'memory' })).connection;
  const query = recorder.query.bind(recorder);
  const record = <T extends { query: typeof query; run: typeof recorder.run }>(sql: T): T => {
    // The originals are bound before the methods are replaced, otherwise the new ones would call
    // themselves without end.
    const [plain, list] = [sql.query.bind(sql), sql.run.bind(sql)];
    sql.query = (text, values) => {
      if (!/^\s*(select|pragma)/i.test(text)) statements.push({ query: text, values: values ?? [] });
      return plain(text, values);
    };
    sql.run = (several, progress) => {
      statements.push(...several);
      return list(several, progress);
    };
    return sql;
  };
  const transaction = recorder.transaction.bind(recorder);
  // Statements within a transaction go through the object that `work` receives, so that object has
  // to record as well.
  recorder.transaction = (work) => transaction((sql) => work(record(sql)));
  await upgradeDatabase(record(recorder));
  recorder.terminate();

  const plain = await smallest(5, async () => {
    const { connection } = await Connection.open('plain', { storage: 'memory' });
    const time = await timeOf(() => connection.run(statements));
    connection.terminate();
    return time;
  });
  return [{ name: 'new database / its statements in memory', ratio: creating / plain, limit: 3 }];
}

/** One record through the database object against the same statement sent straight to the worker. */
export async function oneRecord(): Promise<Measure[]> {
  const { connection } = await Connection.open('one', { storage: 'memory' });
  database.connect(connection);
  await upgradeDatabase(connection);
  const person = await new Person({ firstName: 'נועה' }).save();
  // Many short rounds: some of them run undisturbed on a busy machine too.
  const least: Record<string, number> = {};
  // A sample is a hundred calls, long enough for the clock to tell apart. The fallback to infinity
  // serves the first sample of each kind.
  const measure = async (what: string, work: () => Promise<unknown>) => {
    const time = await timeOf(async () => {
      for (let i = 0; i < 100; i++) await work();
    });
    least[what] = Math.min(least[what] ?? Number.POSITIVE_INFINITY, time);
  };
  // Names, values and both texts are prepared once, so the bare statements are timed without the
  // cost of composing them. The id is bound last, where the WHERE clause stands.
  const { names, values } = person.getColumns();
  const select = `SELECT rowid, ${names.join(', ')} FROM people WHERE rowid = ?`;
  const update = `UPDATE people SET ${names.map((name) => `${name} = ?`).join(', ')} WHERE rowid = ?`;
  for (let round = 0; round < 100; round++) {
    await measure('reading', () => database.loadRecordByIdAndConfig(person.id, Person));
    await measure('select', () => connection.query(select, [person.id]));
    await measure('saving', () => person.save());
    await measure('update', () => connection.query(update, [...values, person.id]));
  }
  connection.terminate();
  return [
    { name: 'reading a record / its statement', ratio: least.reading! / least.select!, limit: 1.5 },
    { name: 'saving a record / its statement', ratio: least.saving! / least.update!, limit: 1.5 },
  ];
}
