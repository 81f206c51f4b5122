import { type BusySchoolOptions, generateBusySchool } from '../school/busySchool';
import { Connection } from '../src/platform/sqlite/Connection';
import { upgradeDatabase } from '../src/schema/DatabaseSchema';

/** The day on which every generated school stands; the two weeks after it are booked. */
export const TODAY = new Date(2026, 0, 4);

const ROWS_A_STATEMENT = 20_000;

/** Fills a new database with the work of some years, as an import does: the school's rows replace the built-in ones. */
export async function fillSchool(connection: Connection, options: BusySchoolOptions = {}): Promise<void> {
  const { timeZone } = Intl.DateTimeFormat().resolvedOptions();
  const tables = generateBusySchool(TODAY, timeZone, options);

  // A few large statements: the rows travel as JSON and never become statements of their own.
  const statements = tables.flatMap(({ name, columns, rows }) => {
    const cells = columns.map((_, i) => `value ->> ${i}`);
    const query = `INSERT INTO ${name} (${columns}) SELECT ${cells} FROM json_each(?)`;
    const pages = Array.from({ length: Math.ceil(rows.length / ROWS_A_STATEMENT) }, (_, page) => ({
      query,
      values: [JSON.stringify(rows.slice(page * ROWS_A_STATEMENT, (page + 1) * ROWS_A_STATEMENT))],
    }));
    return [`DELETE FROM ${name}`, ...pages];
  });
  await connection.run([...statements, 'DELETE FROM _triggerEvents']);
}

const images = new Map<string, Promise<Uint8Array>>();

/** A school in memory. Built once for each size, then opened from its image. */
export async function openSchool(options: BusySchoolOptions = {}): Promise<Connection> {
  const key = JSON.stringify(options);
  const building = images.get(key) ?? buildImage(options);
  images.set(key, building);
  const { connection } = await Connection.open(`school ${key}`, { storage: 'memory', image: await building });
  return connection;
}

async function buildImage(options: BusySchoolOptions): Promise<Uint8Array> {
  const { connection } = await Connection.open('new school', { storage: 'memory' });
  await upgradeDatabase(connection);
  await fillSchool(connection, options);
  const image = await connection.export();
  connection.terminate();
  return image;
}
