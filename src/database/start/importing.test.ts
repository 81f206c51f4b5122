/*
 * Imports schools that a test server holds into an empty database in memory, then mostly upgrades
 * them to the current schema. `lay` puts a school on the server under the number 7, which the
 * imports ask for. Import and upgrade are two calls, in that order: the first stores the data in
 * the schema of its own version.
 */
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { useOwnVendor } from '../../../test/vendor';
import { Connection } from '../../platform/sqlite/Connection';
import { currentVersion, upgradeDatabase } from '../../schema/DatabaseSchema';
import { database } from '../Database';

let vendor: ReturnType<typeof useOwnVendor>;
// The shared `database` is connected anew for each test and let go of afterwards, so no test sees
// the tables of another.
beforeEach(async () => {
  vendor = useOwnVendor();
  const { connection } = await Connection.open('import', { storage: 'memory' });
  database.connect(connection);
  onTestFinished(() => {
    database.connect(undefined);
    connection.terminate();
  });
});

const lay = (schemaVersion: number, tables: unknown[]) => vendor.lay('schools', { 7: { schemaVersion, tables } });
/**
 * The rowids start at 10 and not at 1, so a test can tell ids that were kept from ids given anew.
 */
const places = (count: number) => ({
  name: 'places',
  columns: ['rowid', 'name', 'isDeleted'],
  rows: Array.from({ length: count }, (_, i) => [i + 10, `מקום ${i}`, 0]),
});

test('a school of an older version comes page by page, as it was, and goes on to the current one', async () => {
  const vehicles = { name: 'vehicles', columns: ['rowid', 'licensePlate', 'active'], rows: [[5, 1234567, 1]] };
  await lay(160, [vehicles, places(2400)]);
  const progress: number[] = [];
  await database.importDataFromServer('7', (percent) => progress.push(percent));
  // The percentages may repeat but never fall; a sorted copy is equal only then.
  expect(progress).toEqual(progress.toSorted((a, b) => a - b));
  expect([progress.length > 20, progress.at(-1)]).toEqual([true, 100]);

  await upgradeDatabase(database.connection);
  expect(await database.number('SELECT dbVersion FROM metadata')).toBe(currentVersion);
  expect(await database.values('SELECT min(rowid) FROM places UNION ALL SELECT count(*) FROM places')).toEqual([
    10, 2400,
  ]);
  expect(await database.number('SELECT count(*) FROM licenses')).toBe(13);
  // Neither the import nor the upgrade leaves notices behind. The update that follows adds one,
  // which shows that the triggers are at work by then.
  expect(await database.number('SELECT count(*) FROM _triggerEvents')).toBe(0);
  await database.query('UPDATE vehicles SET active = 0');
  expect(await database.number('SELECT count(*) FROM _triggerEvents')).toBe(1);
});

test('a school of an old version takes no more room than what it holds', async () => {
  const row = (name: string, values = {}) => ({
    name,
    columns: ['rowid', ...Object.keys(values)],
    rows: [[1, ...Object.values(values)]],
  });
  // All the lessons share student entry 1, so a thousand rows need only one row in each table
  // above them.
  const lessons = Array.from({ length: 1000 }, (_, i) => [i + 1, 1]);
  await lay(61, [
    ...['people', 'vehicles', 'entries'].map((name) => row(name)),
    row('students', { personId: 1 }),
    row('studentFiles', { studentId: 1 }),
    row('studentEntries', { entryId: 1, studentFileId: 1, vehicleId: 1 }),
    { name: 'lessons', columns: ['rowid', 'studentEntryId'], rows: lessons },
  ]);
  await database.importDataFromServer('7', () => {});
  await upgradeDatabase(database.connection);
  // `freelist_count` tells the pages that the database holds without using them. Fewer than a
  // tenth of all pages may be left over from the upgrade.
  const [free, all] = [await database.number('PRAGMA freelist_count'), await database.number('PRAGMA page_count')];
  expect(free).toBeLessThan(all / 10);
});

test('colour rules come along from the version that first told their kinds in words', async () => {
  await lay(123, [{ name: 'calendarColorRules', columns: ['entryType'], rows: [['lesson']] }]);
  await database.importDataFromServer('7', () => {});
  await upgradeDatabase(database.connection);
  expect(await database.values('SELECT entryType FROM calendarColorRules')).toEqual(['lesson']);
});

test.each([
  ['a table that it does not know', [{ name: 'sqlite_master', columns: ['name'], rows: [['x']] }], /sqlite_master/],
  ['a column that it does not know', [{ name: 'places', columns: ['name) --'], rows: [['x']] }], /places/],
  ['the version of a database', [{ name: 'metadata', columns: ['dbVersion'], rows: [[9]] }], /metadata/],
  // The first page is stored by then.
  ['something wrong on a later page', [places(1500), { name: 'x', columns: ['y'], rows: [[1]] }], /\(x\)/],
])('of data with %s nothing stays', async (_, tables, message) => {
  await lay(currentVersion, tables);
  await expect(database.importDataFromServer('7', () => {})).rejects.toThrow(message);
  // Not even the tables are left, although the import had to create them before it could store a
  // first page.
  expect(await database.values('SELECT name FROM sqlite_master')).toEqual([]);
});

test('a silent server can be given up at once', async () => {
  await vendor.behave('data/import', 'silent');
  const givingUp = new AbortController();
  const importing = database.importDataFromServer('7', () => {}, givingUp.signal);
  // Aborted after the import has begun and without any reply, so only the signal can end the wait.
  givingUp.abort();
  await expect(importing).rejects.toThrow(/abort/);
});

test('a school of a newer application has to wait for the update', async () => {
  // One version above the current one is enough to be refused, even with no tables to import.
  await lay(currentVersion + 1, []);
  await expect(database.importDataFromServer('7', () => {})).rejects.toThrow('יש לעדכן את התוכנה');
});
