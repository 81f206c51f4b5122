/*
 * Runs the upgrade steps of the schema on small databases and compares the rows they leave. Each
 * test calls before, which restarts the one shared in-memory connection, builds the schema to just
 * short of a step and puts rows in; the test then upgrades through that step or further and reads
 * the result. Because the connection is shared, the tests must run one after the other. Expected
 * rows are arrays of values in the order of the selected columns.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Connection } from '../../platform/sqlite/Connection';
import type { Value } from '../../platform/sqlite/protocol';
import { upgradeDatabase } from '../DatabaseSchema';
import { inserts } from '../statements';

let connection: Connection;
beforeAll(async () => {
  ({ connection } = await Connection.open('steps', { storage: 'memory' }));
});
afterAll(() => connection.terminate());

type Rows = Readonly<Record<string, readonly Readonly<Record<string, Value>>[]>>;

/** A database in which these rows stand before the step runs. */
async function before(step: number, rows: Rows) {
  await connection.restart();
  await upgradeDatabase(connection, { upTo: step - 1 });
  // The tables are those of the schema just before the step, so the rows must have its columns.
  // Rows without a _ROWID_ are numbered from 1 in a table that was empty, and the tests refer to
  // them by these numbers.
  for (const [table, list] of Object.entries(rows)) await connection.run(inserts(table, list));
  return {
    // Without an argument just the step itself runs; a higher number runs the later steps too.
    upgrade: (upTo = step) => upgradeDatabase(connection, { upTo }),
    read: async (query: string) => (await connection.query(query)).rows,
  };
}

/**
 * Reads the time as local, since it names no zone, and turns the milliseconds of Date into
 * seconds.
 */
const at = (time: string) => new Date(time).getTime() / 1000;

test("an invoice keeps its client until clients' invoices return", async () => {
  const { upgrade, read } = await before(6, { clientInvoices: [{ invoiceId: 7, clientId: 3, vehicleId: 1 }] });
  await upgrade(180);
  expect(await read('SELECT * FROM clientInvoices')).toEqual([[7, 3]]);
});

test('an entry keeps a student who had no file', async () => {
  const { upgrade, read } = await before(12, {
    studentFiles: [{ studentId: 1, active: 1 }],
    studentEntries: [1, 2, 2, 0].map((studentId, i) => ({ studentId, studentFileId: 0, teacherId: i, vehicleId: i })),
  });
  await upgrade();
  // Student 2 had no file and gets the new file 2 for both entries; student 0 gets none, so that
  // entry ends with null.
  expect(await read('SELECT studentFileId FROM studentEntries')).toEqual([[1], [2], [2], [null]]);
  // The new file is inactive and has teacher and vehicle 2, those of the later of the student's
  // two entries.
  expect(await read('SELECT studentId, active, defaultTeacherId, defaultVehicleId FROM studentFiles')).toEqual([
    [1, 1, null, null],
    [2, 0, 2, 2],
  ]);
});

test('every income and expense has a document with its payment lines and its number', async () => {
  const { upgrade, read } = await before(21, {
    entries: [100, 200, 300].map((start) => ({ start, finish: start, status: 2, isDeleted: 0 })),
    receipts: [{ entryId: 3, legacy_receiptNumber: '' }],
    incomes: [
      { entryId: 1, manualNumber: 0 },
      { entryId: 2, manualNumber: 44 },
    ],
    expenses: [{ entryId: 2, manualNumber: 55 }, { entryId: 3, manualNumber: 66 }, { entryId: 1 }],
    cashPayments: [
      { incomeId: 1, sum: 10 },
      { expenseId: 1, receiptId: 0, sum: 20 },
      { expenseId: 2, receiptId: 1, sum: 30 },
    ],
    chequePayments: [{ expenseId: 1, sum: 5 }],
  });
  await upgrade(82);
  const documents = (table: string, owner: string) =>
    read(
      `SELECT ${owner}, start, readonly_sum, legacy_receiptNumber, manualNumber
       FROM ${table} JOIN receipts ON receipts._ROWID_ = receiptId JOIN entries ON entries._ROWID_ = entryId
       ORDER BY ${owner}`,
    );
  // Without a place in the series, in which later receipts would have got other numbers.
  expect(await documents('incomeReceipts', 'incomeId')).toEqual([
    [1, 100, 10, '-', ''],
    [2, 200, null, '44', '44'],
  ]);
  // Expense 1 adds cash 20 and a cheque of 5 to 25. The payment of expense 2 already named receipt
  // 1, and its 30 counts once. Expense 3 has no payments, so its sum is null and not 0.
  expect(await documents('expenseReceipts', 'expenseId')).toEqual([
    [1, 200, 25, '', '55'],
    [2, 300, 30, '', '66'],
    [3, 100, null, '', ''],
  ]);
});

test('a lesson that was billed stays billed', async () => {
  const { upgrade, read } = await before(96, {
    studentEntries: [{ price: 90 }, { price: 90 }],
    studentInvoices: [{ invoiceId: 5, studentEntryId: 2 }, { studentEntryId: 0 }],
  });
  await upgrade();
  // The 1 is the id of the studentInvoices row, not the invoiceId 5. The link with student entry 0
  // matches nothing.
  expect(await read('SELECT studentInvoiceId FROM studentEntries')).toEqual([[0], [1]]);
});

// Both starts must end alike at step 126: licence 13 gives way to 12 whether the rows were there
// before step 105 or came only just before 126.
test.each([105, 126])('before step %i, who learned for the control test learned for A2', async (step) => {
  const { upgrade, read } = await before(step, {
    vehicles: [{ licenseId: 13 }, { licenseId: 1 }],
    studentLicense: [
      { studentId: 1, licenseId: 12 },
      { studentId: 1, licenseId: 13 },
      { studentId: 2, licenseId: 13 },
    ],
  });
  // The steps must leave this changed waiting time alone, though licences 2 and 13 end at 21.
  await read('UPDATE licenses SET waitingDaysBetweenTests = 35 WHERE _ROWID_ = 1');
  await upgrade(126);
  expect(await read('SELECT licenseId FROM vehicles ORDER BY _ROWID_')).toEqual([[12], [1]]);
  // Student 1 had both licences, and turning 13 into 12 must not leave the same row twice.
  expect(await read('SELECT studentId, licenseId FROM studentLicense')).toEqual([
    [1, 12],
    [2, 12],
  ]);
  expect(await read('SELECT waitingDaysBetweenTests FROM licenses WHERE _ROWID_ IN (1, 2, 13)')).toEqual([
    [35],
    [21],
    [21],
  ]);
});

test('a new branch gets nothing of the old ones', async () => {
  const { upgrade, read } = await before(141, {
    branches: [{ name: 'ישן' }],
    vehiclesBranches: [{ vehicleId: 1, branchId: 1 }],
    teachersBranches: [{ teacherId: 1, branchId: 1 }],
    professionalBranch: [{ professionalId: 1, branchId: 1 }],
  });
  await upgrade();
  const links = ['vehiclesBranches', 'teachersBranches', 'professionalBranch'];
  // A link left with branchId 1 would belong to the next branch that gets id 1. The second
  // argument names the table when the check fails.
  for (const table of ['branches', ...links]) expect(await read(`SELECT * FROM ${table}`), table).toEqual([]);
});

test('unused built-in agreements go when the school has its own', async () => {
  const { upgrade, read } = await before(91, {
    agreements: [{ _ROWID_: 5, description: 'שלי', orderIndex: 5, isDefault: 1, isDeleted: 0 }],
    studentFileAgreements: [{ studentFileId: 1, agreementId: 3, isDeleted: 0 }],
  });
  await upgrade();
  // Agreements 1 to 4 come from earlier steps. Number 3 is used by a student file, so it stays and
  // is the default in place of the school's own 5; the others are marked as deleted, not removed.
  expect(await read('SELECT _ROWID_, isDeleted, isDefault FROM agreements')).toEqual([
    [1, 1, 0],
    [2, 1, 0],
    [3, 0, 1],
    [4, 1, 0],
    [5, 0, 0],
  ]);
});

test('every pickup text becomes one place, and a nameless place goes', async () => {
  const student = (pickupPlace: string | null) => ({ pickupPlace });
  const { upgrade, read } = await before(94, {
    places: [{ _ROWID_: 10, name: 'הישן', isDeleted: 1 }],
    students: ['גן', 'הישן', 'גן', '', null].map(student),
  });
  await upgrade(103);
  // The two equal texts share the new place 11. The text that matches place 10 takes that one
  // although it is deleted, and empty text and null both give 0.
  expect(await read('SELECT pickupPlace, pickupPlaceId FROM students')).toEqual([
    [null, 11],
    [null, 10],
    [null, 11],
    [null, 0],
    [null, 0],
  ]);
  // The empty name has a row too, but a deleted one that no student points to.
  expect(await read('SELECT name, isDeleted FROM places WHERE _ROWID_ > 10')).toEqual([
    ['גן', 0],
    ['', 1],
  ]);
});

test('ready-made lessons follow their place, invoice and vehicle', async () => {
  const { upgrade, read } = await before(61, {
    people: [{ _ROWID_: 50, firstName: 'נועה' }],
    students: [{ personId: 50 }],
    studentFiles: [{ studentId: 1 }],
    vehicles: [{ licenseId: 1 }],
    entries: [{ start: 60, status: 2, isDeleted: 0 }],
    places: [{ name: '' }],
    studentEntries: [{ entryId: 1, studentFileId: 1, vehicleId: 1, pickupPlaceId: 1 }],
    lessons: [{ studentEntryId: 1 }],
    invoices: [{ entryId: 1, sum: 90, originalPrinted: 1 }],
    studentInvoices: [{ invoiceId: 1, studentId: 1 }],
  });
  await upgrade(96);
  // Step 96 fills this column from the old link, which the invoice above lacks, so the tie is made
  // by hand and only after that step.
  await read('UPDATE studentEntries SET studentInvoiceId = 1');
  const lesson = async () => {
    const [row] = await read('SELECT calendarJson, studentCardReportJson FROM cache_Lessons');
    return row!.map((json) => JSON.parse(String(json)).StudentEntry);
  };

  await upgrade(101);
  const [withPlace] = await lesson();
  expect(withPlace).toMatchObject({ pickupPlaceId: 1, Place: { id: 1, name: '' } });
  expect(withPlace.StudentInvoice).toEqual({ id: 1, invoiceId: 1, Invoice: { id: 1, sum: 90, originalPrinted: 1 } });
  expect(withPlace.StudentFile.Student).toMatchObject({ pickupPlaceId: 0, Person: { firstName: 'נועה' } });
  const [[invoice]] = (await read('SELECT calendarJson FROM cache_StudentInvoices')) as [[string]];
  expect(JSON.parse(invoice)).toMatchObject({
    id: 1,
    Invoice: { sum: 90 },
    Student: { Person: { firstName: 'נועה' } },
  });

  // At 101 the nameless place was still in the cached lesson; by 107 it must be gone from there,
  // with the id back to 0.
  await upgrade(107);
  const [calendar, report] = await lesson();
  expect([calendar.pickupPlaceId, calendar.Place]).toEqual([0, undefined]);
  expect([calendar.Vehicle.mustEnterMileage, report.Vehicle.mustEnterMileage]).toEqual([1, 1]);
});

test('times of lessons come to whole minutes, and birth dates to midnight', async () => {
  const times = { start: at('2020-01-01 10:15:42'), finish: at('2020-01-01 10:55:42') };
  const { upgrade, read } = await before(122, {
    students: [{ birthDate: at('2001-07-05 15:30') }, { birthDate: 0 }],
    entries: [times, times],
    studentEntries: [{ entryId: 1 }, { entryId: 2 }],
    lessons: [{ studentEntryId: 1 }],
    charges: [{ studentEntryId: 2 }],
  });
  await upgrade(128);
  expect(await read('SELECT birthDate FROM students')).toEqual([[at('2001-07-05 00:00')], [0]]);
  // Entry 1 belongs to a lesson and has its seconds cut, not rounded: 10:15:42 would round to
  // 10:16. Entry 2 belongs to a charge and keeps them.
  expect(await read('SELECT start, finish FROM entries')).toEqual([
    [at('2020-01-01 10:15'), at('2020-01-01 10:55')],
    [times.start, times.finish],
  ]);
});

test('a new curriculum hangs on its own rows where a school holds their ids', async () => {
  const { upgrade, read } = await before(126, {
    licenses: [{ _ROWID_: 13, name: 'שלי' }],
    licenseStages: [{ _ROWID_: 46, name: 'שלי', licenseId: 13 }],
    licenseChapters: [{ _ROWID_: 92, name: 'שלי', licenseStageId: 46 }],
  });
  await upgrade(183);
  // The joins are inner, so the school's own licence would appear here only if tasks had been hung
  // on its rows. AND binds before OR: the two names show all their stages, licences 3, 4 and 5
  // just the one with orderIndex 3. Each joined row is one task.
  const tree = await read(
    `SELECT licenses.name, stage.orderIndex, count(DISTINCT chapter._ROWID_), count(*)
     FROM licenses
     JOIN licenseStages AS stage ON licenseId = licenses._ROWID_
     JOIN licenseChapters AS chapter ON licenseStageId = stage._ROWID_
     JOIN licenseTasks ON licenseChapterId = chapter._ROWID_
     WHERE licenses.name IN ('D2', 'שלי') OR licenses._ROWID_ IN (3, 4, 5) AND stage.orderIndex = 3
     GROUP BY stage._ROWID_ ORDER BY licenses._ROWID_, stage.orderIndex`,
  );
  expect(tree).toEqual([
    ['C', 3, 2, 11],
    ['C1', 3, 2, 11],
    ['C+E', 3, 2, 11],
    ['D2', 0, 3, 14],
    ['D2', 1, 3, 16],
    ['D2', 2, 2, 8],
    ['D2', 3, 2, 11],
  ]);
});

test('credit documents without a number get one, each series from 1', async () => {
  const credit = { entryId: 1, legacy_invoiceAndReceiptNumber: '', sum: -10, receiptId: 9 };
  const receipt = { entryId: 1, legacy_receiptNumber: '', readonly_sum: -10 };
  const { upgrade, read } = await before(129, {
    entries: [{ status: 2 }, { status: 3 }],
    invoices: [credit, { ...credit, sum: 10 }, credit, { ...credit, entryId: 2 }],
    receipts: [receipt, { ...receipt, legacy_receiptNumber: '7' }, receipt],
  });
  await upgrade();
  // A number goes to a negative sum whose entry has status 2. The positive invoice and the one in
  // entry 2, with status 3, stay empty and use up no number.
  expect(await read('SELECT legacy_invoiceAndReceiptNumber FROM invoices')).toEqual([['9/1'], [''], ['9/2'], ['']]);
  expect(await read('SELECT legacy_receiptNumber FROM receipts')).toEqual([['9/1'], ['7'], ['9/2']]);
});

test("a student's counts and balance", async () => {
  const { upgrade, read } = await before(72, {
    students: [{ existingBalance: 20 }, { existingBalance: null }],
    studentFiles: [{ studentId: 1 }],
    entries: [
      { start: 100, status: 2 },
      { start: 200, status: 4 },
      { start: 300, status: 1 },
    ],
    studentEntries: [1, 2, 3, 1].map((entryId) => ({ entryId, studentFileId: 1, price: 150 })),
    lessons: [1, 2, 3].map((studentEntryId) => ({ studentEntryId })),
    tests: [{ studentEntryId: 4, isInternal: 1 }],
    invoices: [{ entryId: 1, sum: 200, receiptId: 1 }],
    receipts: [1, 2].map(() => ({ entryId: 1, readonly_sum: 50.1 })),
    studentInvoices: [{ invoiceId: 1, studentId: 1 }],
    studentReceipts: [1, 2].map((receiptId) => ({ receiptId, studentId: 1 })),
  });
  await upgrade();
  // The balance is 20 + 200 + 50.1 - 3 * 150 = -179.9. Receipt 1 belongs to the invoice and is not
  // added again; the lesson with status 4 is owed for, the one with status 1 is not. The counts
  // take status 2 alone, and the internal test sets no last test date.
  expect(
    await read(
      `SELECT readonly_numOfLessons, readonly_numOfTests, readonly_numOfInternalTests, readonly_lastLessonDate,
         readonly_lastTestDate, readonly_balance FROM students`,
    ),
  ).toEqual([
    [1, 0, 1, 100, 0, -179.9],
    [0, 0, 0, 0, 0, 0],
  ]);
});

test('signed health declarations stay with students who still learn', async () => {
  const { upgrade, read } = await before(184, {
    people: [{ _ROWID_: 50 }],
    students: [1, 2].map(() => ({ personId: 50, isDeleted: 0 })),
    studentFiles: [
      { studentId: 1, active: 0, isDeleted: 0 },
      { studentId: 2, active: 0, isDeleted: 0 },
      { studentId: 2, active: 1, isDeleted: 0 },
    ],
    studentEntries: [1, 2, 3].map((studentFileId) => ({ studentFileId, coronaSignature: 'חתום' })),
  });
  await upgrade();
  // All files of the student decide, not just that of the entry: entry 2 lies in an inactive file
  // but keeps its signature, as student 2 also has the active file 3.
  expect(await read('SELECT coronaSignature FROM studentEntries')).toEqual([[''], ['חתום'], ['חתום']]);
});
