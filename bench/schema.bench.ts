/*
 * Times the upgrade of a large school from version 88 against the statements that the upgrade
 * sends. Two equal databases are built: the first is upgraded through a wrapper that notes the
 * statements by transaction, the second replays those lists without the code around them. The
 * ratio of the two times is the figure, and the note adds the worker's memory before and after and
 * the size of the file.
 */
import { Connection, type Sql } from '../src/platform/sqlite/Connection';
import type { Statement } from '../src/platform/sqlite/protocol';
import { upgradeDatabase } from '../src/schema/DatabaseSchema';
import { type Measure, timeOf } from './measure';

/**
 * The entries are shared out without overlap: 1 to 60,000 are lessons, up to 70,000 tests, up to
 * 90,000 receipts and up to 100,000 invoices. The four counts below have to add up to this one.
 */
const ENTRIES = 100_000;
const LESSONS = 60_000;
const TESTS = 10_000;
const RECEIPTS = 20_000;
const INVOICES = 10_000;
const STUDENTS = 2_000;

/** For each table how many rows it has, and what stands in the n-th. */
const rows: Record<string, [count: number, values: Record<string, string>]> = {
  people: [
    STUDENTS,
    { firstName: "'תלמיד ' || n", lastName: "'כהן'", cellPhone: "'050-' || n", address: "'הרצל ' || n" },
  ],
  students: [
    STUDENTS,
    { personId: 'n', existingBalance: '0', birthDate: '800000000 + n', pickupPlace: "'בית ' || n % 50" },
  ],
  studentFiles: [STUDENTS, { studentId: 'n', active: '1' }],
  teachers: [5, { personId: 'n', isActive: '1', isDeleted: '0' }],
  vehicles: [5, { licensePlate: '1000000 + n', licenseId: 'n', active: '1', isDeleted: '0' }],
  entries: [
    ENTRIES,
    {
      start: '1100000000 + n * 3607',
      finish: '1100002400 + n * 3607',
      comment: "'הערה ' || n",
      status: '2',
      isDeleted: '0',
    },
  ],
  studentEntries: [
    LESSONS + TESTS,
    {
      entryId: 'n',
      studentFileId: `1 + n % ${STUDENTS}`,
      vehicleId: '1 + n % 5',
      price: '120',
      pickupPlaceId: 'n % 5',
      teacherId: '1',
    },
  ],
  lessons: [LESSONS, { studentEntryId: 'n' }],
  tests: [TESTS, { studentEntryId: `${LESSONS} + n`, isInternal: 'n % 2', passed: 'n % 3' }],
  receipts: [RECEIPTS, { entryId: `${LESSONS + TESTS} + n`, sum: '360', legacy_receiptNumber: "''" }],
  cashPayments: [RECEIPTS, { receiptId: 'n', sum: '360', isDeleted: '0' }],
  studentReceipts: [RECEIPTS, { receiptId: 'n', studentId: `1 + n % ${STUDENTS}`, vehicleId: '1' }],
  invoices: [
    INVOICES,
    { entryId: `${ENTRIES - INVOICES} + n`, sum: '360', receiptId: 'n', legacy_invoiceAndReceiptNumber: "''" },
  ],
  studentInvoices: [INVOICES, { invoiceId: 'n', studentId: `1 + n % ${STUDENTS}`, vehicleId: '1' }],
};

/**
 * A big school that was last opened at version 88, in a file of its own. The browser needs a profile on disk: in a
 * private window every page of the file passes between processes, which takes minutes.
 */
async function openOldSchool(name: string): Promise<Connection> {
  const { connection } = await Connection.open(name);
  // The rows go in at version 61, so the tables and columns named above have to exist in that
  // version; the steps up to 88 then run over the filled tables.
  await upgradeDatabase(connection, { upTo: 61 });
  for (const [table, [count, values]] of Object.entries(rows)) {
    // The values are SQL expressions over n, and the arrays join with commas: studentFiles becomes
    // SELECT n, n,1 FROM numbers. Rows that already have one of these ids are replaced.
    await connection.query(
      `WITH RECURSIVE numbers(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < ${count})
       INSERT OR REPLACE INTO ${table}(_ROWID_, ${Object.keys(values)}) SELECT n, ${Object.values(values)} FROM numbers`,
    );
  }
  await upgradeDatabase(connection, { upTo: 88 });
  await connection.keep();
  await connection.close();
  // Opened again by name, so the upgrade is measured on a connection that did not do the filling.
  return (await Connection.open(name)).connection;
}

/** Notes every statement that goes through, one list for each transaction. */
function record(sql: Sql, transactions: Statement[][]): Sql {
  // Wraps an Sql so that each call is noted before it is passed on; what happens to the note
  // depends on where the call was made.
  const noting = (inner: Sql, note: (statements: readonly Statement[]) => void): Sql => ({
    query: (query, values = []) => {
      note([{ query, values }]);
      return inner.query(query, values);
    },
    run: (statements, progress) => {
      note(statements);
      return inner.run(statements, progress);
    },
    transaction: (work) => {
      const list: Statement[] = [];
      // The list is added before the work begins, so the transactions stay in the order in which
      // they started.
      transactions.push(list);
      // Statements sent inside the transaction are gathered in its one list, whether they come by
      // query or by run.
      return inner.transaction((deeper) => work(noting(deeper, (statements) => list.push(...statements))));
    },
  });
  // Outside a transaction, a query makes a list of one statement and a run a list of its own.
  return noting(sql, (statements) => transactions.push([...statements]));
}

const megabytes = (bytes: number) => `${Math.round(bytes / 2 ** 20)} MB`;

export async function upgradeOldSchool(): Promise<Measure[]> {
  const transactions: Statement[][] = [];
  const school = await openOldSchool('upgraded-school');
  const before = await school.memory();
  const whole = await timeOf(() => upgradeDatabase(record(school, transactions)));
  // Read before the export, so that the exported copy of the file does not count towards it.
  const peak = await school.memory();
  const file = (await school.export()).byteLength;
  await school.close();

  // The first school is already upgraded, so the statements need another one that still stands at
  // version 88.
  const same = await openOldSchool('same-school');
  const alone = await timeOf(async () => {
    // One run for each noted list, in the same order, keeps the grouping that the upgrade had.
    for (const statements of transactions) await same.run(statements);
  });
  await same.close();

  const seconds = (milliseconds: number) => `${(milliseconds / 1000).toFixed(1)} s`;
  return [
    {
      name: `Upgrading a school of ${ENTRIES.toLocaleString('en')} entries from version 88`,
      ratio: whole / alone,
      limit: 2,
      note: `${seconds(whole)}, its statements alone ${seconds(alone)}; the worker's memory grew from ${megabytes(before)} to ${megabytes(peak)} for a file of ${megabytes(file)}`,
    },
  ];
}
