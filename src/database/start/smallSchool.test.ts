/*
 * Imports the small school that the code 1234 stands for and checks that its data agrees with the
 * application's own rules. Each test calls useOwnVendor before the import, which then fills a
 * fresh database in memory. One test has triggers and prices worked out again and expects no
 * difference, one saves a student through the screen, and the last generates the school for
 * awkward moments of the calendar and looks at its lessons, tests, documents and rides.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { generateSmallSchool } from '../../../school/smallSchool';
import { at } from '../../../test/school';
import { openScreen, startScreens } from '../../../test/screens';
import { useOwnVendor } from '../../../test/vendor';
import { controllerEvents } from '../../core/events/controllerEvents';
import { Connection } from '../../platform/sqlite/Connection';
import { fill, press, seen } from '../../platform/ui/testing';
import { database } from '../Database';

async function importSmallSchool(): Promise<Connection> {
  const { connection } = await Connection.open('small school', { storage: 'memory' });
  database.connect(connection);
  // The database object is shared by the tests, so it is detached before its connection ends.
  onTestFinished(() => {
    database.connect(undefined);
    connection.terminate();
  });
  await database.importDataFromServer('1234', () => {});
  return connection;
}

/**
 * One row for each student file that has entries: its two flags, which depend on test results, and
 * the prices of its entries as one JSON array, so that a single comparison covers them all.
 */
const STATE = `
  SELECT studentFiles.rowid, active, readonly_doesHavePassedInternalTest, json_group_array(price)
  FROM studentFiles JOIN studentEntries ON studentFileId = studentFiles.rowid GROUP BY studentFiles.rowid`;

test('the school behind 1234 is as the triggers and the agreements would have left it', async () => {
  useOwnVendor();
  const connection = await importSmallSchool();
  const imported = (await database.query(STATE)).rows;
  // Without this, an import that brought nothing would pass, as two empty lists are equal.
  expect(imported).not.toEqual([]);

  // Every result is given and every price found anew.
  await connection.run([
    'UPDATE studentFiles SET active = 1',
    'CREATE TEMP TABLE results AS SELECT rowid AS testId, passed FROM tests',
    'UPDATE tests SET passed = 2',
    'UPDATE tests SET passed = (SELECT passed FROM results WHERE testId = tests.rowid)',
  ]);
  // Prices are worked out file by file, after the results have been taken away and put back in the
  // run above.
  for (const [fileId] of imported) await database.retroactiveCalculatureForStudentFileId(Number(fileId));
  expect((await database.query(STATE)).rows).toEqual(imported);
});

test('a student of it can be saved', async () => {
  useOwnVendor();
  await importSmallSchool();
  const navigation = await startScreens();
  const screen = await openScreen(navigation, new controllerEvents.StudentEditRequested({ studentId: 1 }));
  fill('כינוי', 'נוני', screen);
  press('אישור');
  // Saving is over when the edit screen has left the stack and no dialog is open; a dialog would
  // show its text in the failure.
  await vi.waitFor(() => expect([navigation.views.length, seen('dialog')?.textContent]).toEqual([1, undefined]));
  expect(await database.number("SELECT count(*) FROM people WHERE nickName = 'נוני'")).toBe(1);
});

/**
 * Leads from a lesson or a test by way of its student entry to the entry, which holds start and
 * status.
 */
const ENTRIES = 'JOIN studentEntries ON studentEntries.rowid = studentEntryId JOIN entries ON entries.rowid = entryId';

test.each([
  ['Saturday, noon', '2027-02-27 12:00'],
  ['the first minute of a holiday', '2027-10-02 00:00'],
  ['the evening after the clocks went forward', '2027-03-26 21:00'],
  ['the week after they went back', '2027-11-03 09:30'],
])('%s: whoever begins finds a working day, and books in order', async (_, moment) => {
  const tables = generateSmallSchool(new Date(moment), 'Asia/Jerusalem');
  // The generated tables have to be in place before the import asks for 1234.
  await useOwnVendor().lay('schools', { 1234: { schemaVersion: 185, tables } });
  await importSmallSchool();
  const midnight = at(moment.slice(0, 10));
  // BETWEEN includes both ends, so a day of 86,400 seconds runs from midnight to midnight +
  // 86,399.
  const today = `start BETWEEN ${midnight} AND ${midnight + 86_399}`;
  expect(await database.number(`SELECT count(*) FROM lessons ${ENTRIES} WHERE ${today}`)).toBeGreaterThan(2);
  expect(await database.number(`SELECT count(*) FROM tests ${ENTRIES} WHERE ${today}`)).toBeGreaterThan(0);
  // Lessons of the past seven days that still have status 1, so that whoever begins has some to
  // mark.
  const unmarked = `status = 1 AND start BETWEEN ${midnight - 7 * 86_400} AND ${midnight}`;
  expect(await database.number(`SELECT count(*) FROM lessons ${ENTRIES} WHERE ${unmarked}`)).toBeGreaterThan(0);

  // Finds moments shared by two documents. Those of expenses are left out, and so is a receipt
  // that belongs to an invoice, since that pair may share its time.
  const sameTimes = `
    SELECT start FROM entries WHERE rowid IN (
      SELECT entryId FROM invoices WHERE rowid NOT IN (SELECT invoiceId FROM expenseInvoices)
      UNION SELECT entryId FROM receipts
        WHERE rowid NOT IN (SELECT receiptId FROM invoices UNION SELECT receiptId FROM expenseReceipts))
    GROUP BY start HAVING count(*) > 1`;
  expect(await database.values(sameTimes)).toEqual([]);
  const rides = await database.values<number>('SELECT date FROM vehicleMileageEntries');
  // getHours gives 0 in the hour after local midnight, so the filter keeps the rides dated at any
  // later hour, and there may be none.
  expect(rides.filter((date) => new Date(date * 1000).getHours())).toEqual([]);
});
