/*
 * Sends reports from a small generated school through reportsManager and checks that what the
 * vendor's side received agrees with the database. Each case pairs a call with a figure taken from
 * the request body and an SQL statement that works out the same figure without the report code.
 * One connection, opened before the first test, serves the whole run, so a case that changes a row
 * or a setting has to put it back before it returns. The vendor's side is set up again before each
 * test, and the last request it holds is the one compared.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { openSchool } from '../../../bench/school';
import { at } from '../../../test/school';
import { acknowledge } from '../../../test/screens';
import { useOwnVendor } from '../../../test/vendor';
import { database } from '../../database/Database';
import type { TestCandidate } from '../../database/figures/testCandidates';
import { CreditPayment } from '../../model/CreditPayment';
import { Entry } from '../../model/Entry';
import { Lecture } from '../../model/Lecture';
import { OtherStudent } from '../../model/OtherStudent';
import { Person } from '../../model/Person';
import { Professional } from '../../model/Professional';
import { Receipt } from '../../model/Receipt';
import { SponsorReceipt } from '../../model/SponsorReceipt';
import { StudentFileLicenseTask } from '../../model/StudentFileLicenseTask';
import { TestFailureReason } from '../../model/TestFailureReason';
import { TestOtherStudents } from '../../model/TestOtherStudents';
import type { Connection } from '../../platform/sqlite/Connection';
import { reportsManager } from '../ReportsManager';
import { settingsManager } from '../SettingsManager';
import { income, sponsorReceipt, studentInvoice, studentReceipt } from './documentConfigs';

/**
 * Opened once in beforeAll and shared by the cases. What a case writes stays visible to its own
 * statement and to the cases after it.
 */
let connection: Connection;
/**
 * Replaced in beforeEach, so the test body must read this variable when it runs and not keep a
 * copy from an earlier test.
 */
let vendor: ReturnType<typeof useOwnVendor>;

// The order matters. The database gets its connection before the settings and models are used,
// since the records added below are saved through it. The settings follow, and the update of the
// addresses comes last because it has to reach the people added just before it.
beforeAll(async () => {
  connection = await openSchool({ years: 1, studentsPerYear: 24 });
  database.connect(connection);
  await settingsManager.init();
  // send.ts falls back on myEmail when a report names no recipients, and it throws before posting
  // if one recipient's address fails validation. A bad value here would therefore make report
  // after report answer an error instead of reaching the vendor.
  await settingsManager.setUserSetting('myEmail', 'teacher@school.example');
  await settingsManager.setUserSetting('schoolEmail', 'school@school.example');
  await settingsManager.setUserSetting('accountantEmail', 'accountant@office.example');
  await addWhatTheSchoolLacks();
  // The people added in addWhatTheSchoolLacks are created without an address, so this can't move
  // above that call. Building the name from rowid keeps the addresses distinct: row 3 gets one
  // that begins with p3.
  await database.query("UPDATE people SET email = 'p' || rowid || '@mail.example'");
});

/**
 * Times are in whole seconds, so adding 1800 makes an entry of half an hour: one that starts at
 * 10:00 finishes at 10:30.
 */
const anEntry = (time: string) =>
  new Entry({ start: at(time), finish: at(time) + 1800, status: Entry.STATUS_COMPLETE });

/** A lecture, a sponsor's payment by card, a test of another school's student and a document that has expired. */
async function addWhatTheSchoolLacks(): Promise<void> {
  // Two cases send the document of income 8 and compare its first item with 'SELECT sum FROM
  // lectures', which names no row. They expect 450, so a second lecture in this table would leave
  // it open which sum the statement answers.
  const lecture = new Lecture({ clientId: 1, incomeId: 8, sum: 450, subject: 'נהיגה מונעת' });
  lecture.entry = anEntry('2025-03-02 10:00');
  await lecture.saveIncludingHasOneAssociations();

  // Inside this function the name hides the imported sponsorReceipt config. The case that loads a
  // sponsor's receipt further down uses the import, not this record.
  const sponsorReceipt = new SponsorReceipt({ sponsorId: 1 });
  sponsorReceipt.receipt = new Receipt({ readonly_sum: 640 });
  sponsorReceipt.receipt.entry = anEntry('2025-03-03 10:00');
  const { receiptId } = await sponsorReceipt.saveIncludingHasOneAssociations();
  // Saved last because receiptId is known only once the receipt has been stored. The 640 repeats
  // the receipt's readonly_sum, so the receipt and its payment agree. The cases 'sponsorReceipt'
  // and 'creditPayments' compare with 'SELECT sum FROM creditPayments', which has no condition and
  // so counts on this being the one card payment.
  await new CreditPayment({ receiptId, sum: 640 }).save();

  const professional = new Professional({ type: Professional.TYPE_TEACHER_OTHER_STUDENT, isActive: 1 });
  professional.person = new Person({ firstName: 'רון' });
  await professional.saveIncludingHasOneAssociations();
  // The licence must stay 1, because the report on other schools' students is asked for licenseIds
  // [1].
  const student = new OtherStudent({ licenseId: 1 });
  student.person = new Person({ firstName: 'גל' });
  await student.saveIncludingHasOneAssociations();
  // The teacher and the student are saved first, as their ids are needed here. The report's case
  // multiplies the first row's price by the first count, so one test at 120 gives 120 * 1 and
  // equals the stored price. A second test in the same group would double the figure but not the
  // statement.
  const examined = new TestOtherStudents({
    otherStudentId: student.id,
    teacherOtherStudentId: professional.id,
    price: 120,
  });
  examined.entry = anEntry('2025-03-04 10:00');
  await examined.saveIncludingHasOneAssociations();

  // The case 'expiredDates' expects the first row to hold max(eyeDate) of the whole table. That
  // works as long as no other student file has an eye date later than this one.
  await database.query('UPDATE studentFiles SET eyeDate = ? WHERE rowid = 22', [at('2001-01-01')]);
  // The document of income 7 is checked by dividing the item's sum by its quantity, and the
  // statement divides the invoice's sum by a literal 3. The two numbers have to change together.
  await database.query('UPDATE incomes SET amount = 3 WHERE rowid = 7');
}
// The shared database object lets go of the connection before it is terminated, so nothing can
// query through a connection that has ended.
afterAll(() => {
  database.connect(undefined);
  connection.terminate();
});
beforeEach(() => {
  vendor = useOwnVendor();
  vi.spyOn(console, 'info').mockImplementation(() => {});
});

// biome-ignore lint/suspicious/noExplicitAny: the vendor's side has read the report already
type Body = any;

/**
 * A 0 in the list stands for all, so the 1 beside it must not narrow the choice. The statements
 * used with this selection have no condition on teacher or vehicle, and would disagree if the 1
 * won.
 */
const chosen = { teacherIds: [0, 1], vehicleIds: [0, 1] };
/**
 * Months count from 0, so this runs from 1 January to the last millisecond of 31 December 2025 in
 * local time. Entries are stored in whole seconds, so it covers the same ones as the half-open
 * range in IN_YEAR.
 */
const days = { from: new Date(2025, 0, 1), to: new Date(2025, 11, 31, 23, 59, 59, 999) };
/**
 * The same two dates under other names, for the calls that take a period instead of from and to.
 */
const period = { start: days.from, finish: days.to };
/**
 * Ends at local midnight of 1 January 2026, the moment the statements for the movements write as
 * 2025-12-31 22:00 in UTC.
 */
const everything = {
  movementTypes: [1, 2, 3, 4, 5],
  statuses: [1, 2, 3, 4],
  from: days.from,
  to: new Date(2026, 0, 1),
  showPrice: true,
};
const columns = {
  includeNumOfLesson: true,
  includePrice: true,
  includeBalance: true,
  includeReservationBalance: true,
};
/**
 * The numbers 1 to 24, one for each student that openSchool is asked for in beforeAll. If
 * studentsPerYear changes, this length has to follow, or the lessons of the students left out are
 * missing from the report but still counted by the statement.
 */
const ids = Array.from({ length: 24 }, (_, index) => index + 1);

/**
 * unixepoch reads its text as UTC, while the reports are asked for in local time, two hours ahead
 * in winter: 2025 begins locally at 2024-12-31 22:00 UTC. Summer bounds in the cases are written
 * with 21:00 or '+3 hours' instead. The lower bound is included and the upper one is not. The
 * column names are bare, so a statement must join entries, and no other table in it may have a
 * start or status of its own.
 */
const IN_YEAR = `start >= unixepoch('2024-12-31 22:00') AND start < unixepoch('2025-12-31 22:00') AND status = 2`;
/**
 * Rounds to two decimals because the test compares exactly. Adding 0.1 and 0.2 gives
 * 0.30000000000000004; times 100, rounded and divided again it is 0.3, as SQL's round(…, 2)
 * answers. An empty list gives 0.
 */
const sumOf = (rows: readonly Body[], amount: (row: Body) => number) =>
  Math.round(rows.reduce((sum, row) => sum + amount(row), 0) * 100) / 100;
/**
 * Adds up the lengths of one list inside each element: cards with 3 and 2 lessons give 5. An
 * element without that key throws, so a renamed member in the body fails the test and isn't
 * counted as 0.
 */
const countAll = (lists: readonly Body[], key: string) => sumOf(lists, (list) => list[key].length);

/**
 * The table must have a studentEntryId. Both joins are inner ones, so a row without its student
 * entry or entry isn't counted, and the condition may use columns of any of the three tables, such
 * as start, status or isInternal.
 */
const count = (table: string, condition = 'true') => `
  SELECT count(*) FROM ${table} JOIN studentEntries ON studentEntries.rowid = studentEntryId
  JOIN entries ON entries.rowid = studentEntries.entryId WHERE ${condition}`;
/**
 * The name of the linking column comes from cutting the last letter off the table's name:
 * 'receipts' gives receiptId and 'invoices' gives invoiceId, so only a table that follows this
 * pattern fits. The links go straight after FROM and may bring a condition along, as
 * 'studentInvoices WHERE teacherId = 2' does.
 */
const documents = (sum: string, table: string, links: string) => `
  SELECT round(sum(${sum}), 2) FROM ${table} JOIN entries ON entries.rowid = entryId
  WHERE ${IN_YEAR} AND ${table}.rowid IN (SELECT ${table.slice(0, -1)}Id FROM ${links})`;
/**
 * Sales are recognised by what they are not: an invoice of the year that no expense refers to. In
 * SQL a single null invoiceId in expenseInvoices would make NOT IN reject every row, and the sum
 * would be null.
 */
const SOLD = `SELECT round(sum(sum), 2) FROM invoices JOIN entries ON entries.rowid = entryId
  WHERE ${IN_YEAR} AND invoices.rowid NOT IN (SELECT invoiceId FROM expenseInvoices)`;
/**
 * The other half of the split: with SOLD it covers each completed invoice of the year exactly
 * once. The case 'periodicBalance' relies on that when it takes one from the other for the profit.
 */
const SPENT = `SELECT round(sum(sum), 2) FROM invoices JOIN entries ON entries.rowid = entryId
  WHERE ${IN_YEAR} AND invoices.rowid IN (SELECT invoiceId FROM expenseInvoices)`;

/** The path, how to ask for the report, a figure in what the vendor received, and the statement that must agree. */
const cases: readonly [string, () => Promise<unknown>, (body: Body) => number, string][] = [
  [
    'studentCards',
    () => reportsManager.createStudentCardForAllStudentsCardsReport(ids),
    ({ cards }) => countAll(cards, 'lessons'),
    count('lessons', 'status != 3'),
  ],
  [
    'studentCard',
    () => reportsManager.createStudentCardReport(3),
    ({ card }) => card.receipts.length + card.invoices.length,
    'SELECT (SELECT count(*) FROM studentReceipts WHERE studentId = 3) + count(*) FROM studentInvoices WHERE studentId = 3',
  ],
  [
    'studentMovements',
    () => reportsManager.createStudentMovementsReport({ ...everything, studentId: 2 }),
    ({ movements, columns }) => sumOf(movements.lessons, (row) => row[columns.lessons.indexOf('price')]),
    `SELECT sum(price) FROM lessons JOIN studentEntries ON studentEntries.rowid = studentEntryId
     JOIN entries ON entries.rowid = entryId WHERE studentFileId = 2 AND start < unixepoch('2025-12-31 22:00')`,
  ],
  [
    'movementsSpreadsheet',
    () => reportsManager.createStudentsMovementsExcelReport({ ...everything, ...chosen, maxLessons: 0 }),
    ({ movements }) =>
      countAll(movements, 'tests') + countAll(movements, 'internalTests') + countAll(movements, 'lessons'),
    count('tests', "start < unixepoch('2025-12-31 22:00')"),
  ],
  [
    'invoicesReport',
    () => reportsManager.sendInvoicesReport({ ...chosen, ...days, includeSponsorDocuments: true }),
    ({ studentInvoices, sponsorInvoices, incomeInvoices }) =>
      sumOf([...studentInvoices, ...sponsorInvoices, ...incomeInvoices], ({ Invoice }) => Invoice.sum),
    SOLD,
  ],
  [
    // Once, the document of a cancelled income stayed valid.
    'invoicesReport',
    async () => {
      // Income 7 is reached through its entry, because the status is kept on the entry and not on
      // the income.
      const setStatus = (status: number) =>
        database.query('UPDATE entries SET status = ? WHERE rowid = (SELECT entryId FROM incomes WHERE rowid = 7)', [
          status,
        ]);
      // Status 3 holds only while the report is gathered. It goes back to 2 before the case
      // returns, since later statements count the income's invoice among those with status 2. The
      // statement of this very case also runs after that, so the status can no longer tell the
      // invoice apart, and it is left out by 'incomeId != 7' instead.
      await setStatus(3);
      const isSent = await reportsManager.sendInvoicesReport({ ...chosen, ...days, includeSponsorDocuments: true });
      await setStatus(2);
      return isSent;
    },
    ({ incomeInvoices }) => incomeInvoices.length,
    `SELECT count(*) FROM incomeInvoices JOIN invoices ON invoices.rowid = invoiceId
     JOIN entries ON entries.rowid = entryId WHERE ${IN_YEAR} AND incomeId != 7`,
  ],
  [
    'invoicesSpreadsheet',
    () => reportsManager.sendInvoicesExcelReport({ ...chosen, ...days, includeSponsorDocuments: false }),
    ({ studentReceipts }) => sumOf(studentReceipts, ({ Receipt }) => Receipt.readonly_sum),
    documents('readonly_sum', 'receipts', 'studentReceipts'),
  ],
  [
    'accountantDetails',
    () =>
      reportsManager.sendInvoicesReportToAccountant({
        teacherIds: [2],
        vehicleIds: [0],
        ...days,
        includeSponsorDocuments: false,
        isDetailed: true,
      }),
    ({ studentInvoices }) => sumOf(studentInvoices, ({ Invoice }) => Invoice.sum),
    documents('sum', 'invoices', 'studentInvoices WHERE teacherId = 2'),
  ],
  [
    'vatReport',
    () => reportsManager.sendVatReport({ periodType: 'annual', period }),
    ({ sales, salesTax }) => sales + salesTax,
    `SELECT round((${SOLD}))`,
  ],
  [
    'vatDetails',
    () => reportsManager.sendVatReportDetails({ periodType: 'annual', period }),
    ({ equipment, other }) => sumOf([...equipment, ...other], ({ amount }) => amount),
    SPENT,
  ],
  [
    'incomeTaxReport',
    () => reportsManager.sendIrsTaxReport({ periodType: 'annual', start: new Date(2025, 5, 9) }),
    ({ sales, exempt }) => sumOf(sales, ({ sum }) => sum) + exempt,
    SOLD,
  ],
  [
    // Of a business that has become exempt since: each income once, and without its VAT.
    'incomeTaxReport',
    async () => {
      // The setting is needed only while the report is gathered, and returns to 0 for the cases
      // that follow. The statement doesn't read it: it divides by 1.17 the receipts that an
      // invoice refers to and takes the others whole, so 117 with an invoice counts as 100 and 50
      // without one stays 50. Adding sales.length to the figure means that a single row left under
      // sales breaks the agreement.
      await settingsManager.setUserSetting('exemptBusiness', 1);
      const isSent = await reportsManager.sendIrsTaxReport({ periodType: 'annual', start: days.from });
      await settingsManager.setUserSetting('exemptBusiness', 0);
      return isSent;
    },
    ({ sales, exempt }) => Math.round(exempt) + sales.length,
    `SELECT round(sum(readonly_sum / iif(receipts.rowid IN (SELECT receiptId FROM invoices), 1.17, 1)))
     FROM receipts JOIN entries ON entries.rowid = entryId WHERE ${IN_YEAR} AND receipts.rowid NOT IN (
       SELECT invoices.receiptId FROM expenseInvoices JOIN invoices ON invoices.rowid = invoiceId)`,
  ],
  [
    'chequePayments',
    () => reportsManager.sendChequePaymentsReceivedReport({ ...chosen, ...days, order: 1 }),
    ({ rows }) => sumOf(rows, ({ sum }) => sum),
    `SELECT sum(chequePayments.sum) FROM chequePayments JOIN receipts ON receipts.rowid = receiptId
     JOIN entries ON entries.rowid = entryId WHERE ${IN_YEAR} AND receiptId NOT IN (
       SELECT invoices.receiptId FROM expenseInvoices JOIN invoices ON invoices.rowid = invoiceId)`,
  ],
  [
    'periodicBalance',
    () => reportsManager.sendPeriodicBalance({ ...days, includeVat: true, vehicleIds: [0] }),
    ({ profit }) => profit,
    `SELECT round((${SOLD}) - (${SPENT}), 2)`,
  ],
  [
    'monthlySummary',
    () => reportsManager.monthlySummaryByYear({ ...chosen, year: days.from, includeVat: true }),
    ({ months }) => sumOf(months, ({ income }) => income),
    SOLD,
  ],
  [
    'monthlySummary',
    () => reportsManager.monthlySummaryByYear({ teacherIds: [2], vehicleIds: [0], year: days.from, includeVat: true }),
    ({ months }) => sumOf(months, ({ newStudents }) => newStudents),
    `SELECT count(*) FROM students WHERE creationDate >= unixepoch('2024-12-31 22:00')
     AND rowid IN (SELECT studentId FROM studentFiles WHERE defaultTeacherId = 2)`,
  ],
  [
    'expensesByType',
    () => reportsManager.sendExpenseByExpenseType({ ...days, vehicleIds: [0] }),
    ({ rows }) => sumOf(rows, (type) => sumOf(type.children, (supplier) => sumOf(supplier.children, ({ sum }) => sum))),
    SPENT,
  ],
  [
    'mileage',
    () => reportsManager.monthlyMileageEntries(new Date(2025, 5, 1), [0, 1, 2, 3, 4]),
    ({ days }) => sumOf(days, ({ kilometres }) => kilometres),
    `SELECT sum(endKm - startKm) FROM vehicleMileageEntries WHERE vehicleId = 4
     AND date >= unixepoch('2025-05-31 21:00') AND date < unixepoch('2025-06-30 21:00')`,
  ],
  [
    'reservedEntries',
    () => reportsManager.sendReservedEntries(new Date(2026, 0, 10)),
    ({ rows }) => rows.length,
    "SELECT count(*) FROM entries WHERE status = 1 AND start < unixepoch('2026-01-10 22:00')",
  ],
  [
    'studentBalances',
    () =>
      reportsManager.sendStudentsNegBalanceReport({
        teacherIds: [0],
        date: new Date(2026, 0, 1),
        sortBy: 'balance',
        showCredit: true,
        showZero: true,
        includeActive: true,
        includeInactive: true,
      }),
    ({ rows }) => rows.length,
    'SELECT count(*) FROM students',
  ],
  [
    'studentsList',
    () =>
      reportsManager.studentsListReport({
        vehicleId: 2,
        teacherIds: [0],
        students: 0,
        showAddress: true,
        showPhone: true,
        sort: 1,
        openingDates: null,
      }),
    ({ rows }) => rows.length,
    'SELECT count(*) FROM studentFiles WHERE defaultVehicleId = 2',
  ],
  [
    'licensingOfficeList',
    () => reportsManager.studentsForBroshReport({ teacherIds: [0], openingDates: null }),
    ({ rows }) => rows.length,
    'SELECT count(*) FROM studentFiles WHERE active = 1',
  ],
  [
    'studentDataSpreadsheet',
    () => reportsManager.studentDataConcentrationReport({ ...chosen, students: 1, sort: 0, format: 1 }),
    ({ rows }) => rows.length,
    'SELECT count(*) FROM studentFiles WHERE active = 0',
  ],
  [
    'tests',
    () => reportsManager.testsReport({ ...chosen, period: null, columns }),
    ({ rows }) => rows.length,
    count('tests', 'isInternal = 0'),
  ],
  [
    'internalTests',
    () => reportsManager.internalTestsReport({ ...chosen, period, columns }),
    ({ rows }) => sumOf(rows, ({ price }) => price),
    `SELECT sum(price) FROM tests JOIN studentEntries ON studentEntries.rowid = studentEntryId
     JOIN entries ON entries.rowid = entryId WHERE isInternal = 1 AND start < unixepoch('2025-12-31 22:00')`,
  ],
  [
    'studyTasks',
    () => reportsManager.sendStudyTasks(1, { sendToSchool: true }),
    ({ stages }) => sumOf(stages, ({ chapters }) => countAll(chapters, 'tasks')),
    `SELECT count(*) FROM licenseTasks JOIN licenseChapters ON licenseChapters.rowid = licenseChapterId
     JOIN licenseStages ON licenseStages.rowid = licenseStageId WHERE licenseId = 1`,
  ],
  [
    'studySummary',
    () => reportsManager.sendStudyTasksSummary(2),
    ({ internalTest }) => internalTest.date,
    `SELECT max(start) FROM tests JOIN studentEntries ON studentEntries.rowid = studentEntryId
     JOIN entries ON entries.rowid = entryId WHERE isInternal = 1 AND studentFileId = 2`,
  ],
  [
    'drivingAgreement',
    () => reportsManager.sendDrivingAgreement(5, { sendToStudent: true }),
    ({ file }) => file.studentFileAgreements[0].agreementId,
    'SELECT agreementId FROM studentFileAgreements WHERE studentFileId = 5',
  ],
  [
    'studentDocument',
    async () => {
      // The 1 is a row of studentInvoices, not of invoices, which is why the statement goes
      // through invoiceId to find the sum.
      const document = await database.loadStudentInvoiceByIdAndConfig(1, studentInvoice);
      return reportsManager.sendFinancialDocumentToStudent(document!, { sendToStudent: true });
    },
    ({ document }) => document.sum,
    'SELECT sum FROM invoices WHERE rowid = (SELECT invoiceId FROM studentInvoices WHERE rowid = 1)',
  ],
  [
    'studentDocuments',
    async () => {
      // The statement takes the two receipts with the lowest rowid, so the slice agrees with it
      // only if the records load in that order. Which of the two comes first makes no difference
      // to a sum.
      const receipts = await database.loadStudentReceiptsByConfig(studentReceipt);
      return reportsManager.sendFinancialDocumentsToStudent([...receipts].slice(0, 2), 'student@mail.example');
    },
    ({ documents }) => sumOf(documents, ({ document }) => document.readonly_sum),
    'SELECT sum(readonly_sum) FROM receipts WHERE rowid IN (SELECT receiptId FROM studentReceipts ORDER BY rowid LIMIT 2)',
  ],
  [
    'sponsorInvoice',
    async () => (await reportsManager.sendInvoiceToSponsor(1, { isDocument: true, sendToSponsor: true })).success,
    ({ items }) => sumOf(items, ({ sum }) => sum),
    'SELECT sum FROM invoices WHERE rowid = (SELECT invoiceId FROM sponsorInvoices WHERE rowid = 1)',
  ],
  [
    'paymentDemand',
    async () => (await reportsManager.sendInvoiceToSponsor(1)).success,
    ({ type, document }) => (type === 'דרישה לתשלום של חשבונית' ? document.sum : 0),
    'SELECT sum FROM invoices WHERE rowid = (SELECT invoiceId FROM sponsorInvoices WHERE rowid = 1)',
  ],
  [
    'incomeDocument',
    async () => {
      // Income 7 has the amount 3 set in addWhatTheSchoolLacks. With an invoice of 300, an item of
      // sum 300 and quantity 3 gives 100, as does the statement; a quantity left at 1 would give
      // 300 and fail.
      const record = await database.loadIncomeByIdAndConfig(7, income);
      return reportsManager.sendFinancialDocumentForIncome(record!, { sendToClient: true, asOriginal: true });
    },
    ({ items }) => items[0].sum / items[0].quantity,
    'SELECT sum / 3 FROM invoices WHERE rowid = (SELECT invoiceId FROM incomeInvoices WHERE incomeId = 7)',
  ],
  [
    // The list of incomes mails an invoice for lectures so.
    'incomeDocument',
    async () => reportsManager.sendFinancialDocumentForIncome((await database.loadIncomeByIdAndConfig(8, income))!),
    ({ items }) => items[0].sum,
    'SELECT sum FROM lectures',
  ],
  [
    'accountantReport',
    () =>
      reportsManager.sendInvoicesReportToAccountant({
        ...chosen,
        ...days,
        includeSponsorDocuments: true,
        isDetailed: false,
      }),
    ({ sponsorInvoices }) => sponsorInvoices.length,
    `SELECT count(*) FROM sponsorInvoices JOIN invoices ON invoices.rowid = invoiceId
     JOIN entries ON entries.rowid = entryId WHERE ${IN_YEAR}`,
  ],
  [
    'appPayments',
    () =>
      reportsManager.sendAppPaymentsReceivedReport({
        from: new Date(2025, 6, 1),
        to: new Date(2025, 6, 31),
        ...chosen,
        order: 0,
      }),
    ({ rows }) => sumOf(rows, ({ sum }) => sum),
    `SELECT sum(appPayments.sum) FROM appPayments JOIN receipts ON receipts.rowid = receiptId
     JOIN entries ON entries.rowid = entryId WHERE date(start, 'unixepoch', '+3 hours') LIKE '2025-07-%'
       AND receiptId NOT IN (SELECT invoices.receiptId FROM expenseInvoices JOIN invoices ON invoices.rowid = invoiceId)`,
  ],
  [
    'dailyJournal',
    async () => {
      // The daily journal is handed its lessons by the caller, so the case loads them itself, with
      // the period as a condition on the entry two associations down. No status is asked for here
      // although the statement counts status 2, so any narrowing by status has to come after the
      // loading. The 'as const' keeps the two dates a pair for the type checker, where a plain
      // literal would become a list of any length.
      const studentEntry = {
        associations: {
          entry: { fields: { conditions: { start: { between: [period.start, period.finish] as const } } } },
          studentFile: { associations: { student: { associations: { person: {} } } } },
        },
      };
      return reportsManager.sendDailyJournalReport({
        ...chosen,
        period,
        stores: { lessons: await database.loadLessonsByConfig({ associations: { studentEntry } }) },
        include: JSON.parse(settingsManager.getUserSetting('dailyJournalIncludeEntriesFilter')),
      });
    },
    ({ students }) => sumOf(students, ({ numOfLessons }) => numOfLessons),
    count('lessons', 'status = 2'),
  ],
  [
    'dailyJournal',
    () => {
      // The filter is stored as JSON text and must be parsed before it is handed over. With no
      // stores given, this case looks at the mileage alone. Rows without a vehicle add 0 to the
      // figure. The statement counts a day's kilometres only if vehicle 2 has a student entry with
      // status 2 that day: date + 86399 is the last second of a day of 86400.
      const include = JSON.parse(settingsManager.getUserSetting('dailyJournalIncludeEntriesFilter'));
      return reportsManager.sendDailyJournalReport({ teacherIds: [0], vehicleIds: [2], period, stores: {}, include });
    },
    ({ mileage }) => sumOf(mileage, ({ kilometres, vehicle }) => (vehicle ? kilometres : 0)),
    `SELECT sum(endKm - startKm) FROM vehicleMileageEntries WHERE vehicleId = 2 AND date(date, 'unixepoch', '+3 hours') LIKE '2025-%'
       AND EXISTS (SELECT 1 FROM entries JOIN studentEntries ON entryId = entries.rowid
         WHERE status = 2 AND vehicleId = 2 AND start BETWEEN date AND date + 86399)`,
  ],
  [
    'studentsWithoutEvent',
    () => reportsManager.studentsWithoutEvent({ days: 0, students: 0 }),
    ({ rows }) => rows.length,
    'SELECT count(*) FROM studentFiles WHERE active = 1',
  ],
  [
    'birthdays',
    () => reportsManager.sendBirthDayReport(182),
    ({ rows }) => rows.length,
    'SELECT count(*) FROM students WHERE birthDate != 0',
  ],
  [
    'sponsorStudents',
    async () => {
      // The report takes loaded records, not ids, so the sponsor and the students are fetched
      // here. The sponsor's id 1 is repeated in both calls and in the statement.
      const sponsor = await database.loadSponsorByIdAndConfig(1, { associations: { person: {} } });
      const students = await database.loadStudentAssignedToSponsor(1);
      return reportsManager.sendStudentsForSponsor({ sponsor: sponsor!, students, choice: 0 });
    },
    ({ rows }) => rows.length,
    'SELECT count(*) FROM studentFiles WHERE sponsorId = 1',
  ],
  [
    'clientCard',
    async () => {
      const client = await database.loadClientByIdAndConfig(1, { associations: { person: {} } });
      // Loaded without a condition on the client, and the statement adds up the invoices of all
      // incomes in the same way. The figure reads the first invoice of each row, so an income
      // without one would throw.
      const rows = await database.loadIncomesByConfig(income);
      return reportsManager.sendIncomesByClient({ period: null, rows, client: client!, balance: 0 });
    },
    ({ rows }) => sumOf(rows, ({ incomeInvoices }) => incomeInvoices[0].Invoice.sum),
    'SELECT sum(sum) FROM invoices WHERE rowid IN (SELECT invoiceId FROM incomeInvoices)',
  ],
  [
    'testMessage',
    async () => {
      // Not awaited yet: the message that the next line acknowledges appears while this call is
      // still under way. The text says that 1 message of 1 was sent, so the school must have
      // exactly one test to tell of on 2 October 2025 (month 9 counts from 0). The call answers
      // undefined when it has gone well, which the comparison turns into the true that the test
      // expects.
      const told = reportsManager.sendTestMessages(new Date(2025, 9, 2));
      await acknowledge('נשלחו 1 הודעות מתוך 1');
      return (await told) === undefined;
    },
    ({ student }) => student.id,
    `SELECT studentFileId FROM tests JOIN studentEntries ON studentEntries.rowid = studentEntryId
     JOIN entries ON entries.rowid = entryId WHERE isInternal = 0 AND date(start, 'unixepoch', '+3 hours') = '2025-10-02'`,
  ],
  [
    'clientInvoice',
    async () => {
      // Kept as a promise so that the question whether the client should get the invoice too can
      // be answered with yes in the meantime. Awaiting it here would leave the question open with
      // nobody to answer.
      const sent = reportsManager.sendInvoiceToClient(8);
      await acknowledge('האם לשלוח את החשבונית גם ללקוח?', 'כן');
      return (await sent).success;
    },
    ({ items }) => items[0].sum,
    'SELECT sum FROM lectures',
  ],
  [
    'sponsorReceipt',
    async () => {
      // Row 1 is the sponsor's receipt saved in addWhatTheSchoolLacks, so its card payment is the
      // 640 stored there. The figure needs the key creditpayments in lower case, as it stands in
      // the body.
      const receipt = await database.loadSponsorReceiptByIdAndConfig(1, sponsorReceipt);
      return reportsManager.sendReceiptToSponsor(receipt!, { sendToSponsor: true });
    },
    ({ document }) => document.creditpayments[0].sum,
    'SELECT sum FROM creditPayments',
  ],
  [
    'creditPayments',
    () => reportsManager.sendCreditPaymentsReceivedReport({ ...chosen, ...days, order: 0 }),
    ({ rows }) => rows[0].sum,
    'SELECT sum FROM creditPayments',
  ],
  [
    'testsOtherStudents',
    () =>
      reportsManager.testsOtherStudentsReport({ licenseIds: [1], professionalIds: [0, 1], period, sortBy: 'teacher' }),
    ({ rows, counts }) => rows[0].price * counts[0].count,
    'SELECT price FROM testsOtherStudents',
  ],
  [
    'testOtherStudentsForm',
    async () => {
      // The figure follows the same path as this config, from the test to the other student and on
      // to the person. The config names associations in lower case, while the body has them
      // capitalised.
      const test = await database.loadTestOtherStudentsByIdAndConfig(1, {
        associations: { entry: {}, otherStudent: { associations: { person: {} } } },
      });
      const teacher = await database.loadTeacherByIdAndConfig(1, { associations: { person: {} } });
      // Built in memory and never saved, so the reasons for failing reach the report only through
      // this argument.
      const failureReasons = [new TestFailureReason({ failureReasonId: 1, severity: 2 })];
      return reportsManager.sendTestOtherStudentsForm({
        test: test!,
        teacher: teacher!,
        failureReasons,
        sendToStudent: true,
        sendToSchool: true,
      });
    },
    ({ test }) => test.OtherStudent.Person.id,
    'SELECT personId FROM otherStudents',
  ],
  [
    'testForm',
    async () => {
      // The figure is a student's id but the statement answers a studentFileId. The case therefore
      // leans on a student and the file having the same number in this school.
      const studentFile = { associations: { student: { associations: { person: {} } } } };
      const test = await database.loadTestByIdAndConfig(1, {
        associations: { studentEntry: { associations: { entry: {}, studentFile } } },
      });
      return reportsManager.sendTestForm({ test: test!, failureReasons: [], sendToStudent: true });
    },
    ({ test }) => test.StudentEntry.StudentFile.Student.id,
    'SELECT studentFileId FROM studentEntries WHERE rowid = (SELECT studentEntryId FROM tests WHERE rowid = 1)',
  ],
  [
    'testCandidates',
    async () => {
      // Local midnight of 5 January 2026 is 22:00 UTC on the day before, which is what the
      // statement writes out. The body carries the date in seconds, as unixepoch does, not in the
      // milliseconds of a Date.
      const request = { date: new Date(2026, 0, 5), vehicleIds: [0], agreementIds: [1, 2] };
      // The cast hides from the type checker that only studentId is filled in. If the report comes
      // to read another member of a candidate, it finds undefined here and the case needs more
      // data.
      const students = [{ studentId: 5 } as TestCandidate];
      return reportsManager.sendTestCandidatesStudents({ ...request, students });
    },
    ({ date }) => date,
    "SELECT unixepoch('2026-01-04 22:00')",
  ],
  [
    'expiredDates',
    () => reportsManager.sendStudentsExpiredDateReport({ students: 2, sortBy: 'lastName' }),
    ({ rows }) => rows[0].eyeDate,
    'SELECT max(eyeDate) FROM studentFiles',
  ],
  [
    'taskDescription',
    async () => {
      // A new record with nothing but the two ids, so the task it points to is fetched before the
      // report is asked for. The lengths agree while the description has no characters outside the
      // basic Unicode plane: JavaScript counts such a character as 2, SQLite as 1.
      const task = new StudentFileLicenseTask({ licenseTaskId: 1, studentFileId: 3 });
      await task.fetch('licenseTask');
      return reportsManager.sendDescriptionStudyTaskToStudent(3, 'student@mail.example', task);
    },
    ({ description }) => description.length,
    'SELECT length(descriptionHtml) FROM licenseTasks WHERE rowid = 1',
  ],
  [
    'supplierCard',
    async () => {
      const supplier = await database.loadSupplierByIdAndConfig(1, { associations: { person: {} } });
      // The period goes to the report but not into this condition, and the statement has no dates
      // either, so both sides count the supplier's expenses of any date.
      const rows = await database.loadExpensesByConfig({ fields: { conditions: { supplierId: { equals: 1 } } } });
      return reportsManager.sendExpensesForSupplier({ period, rows, supplier: supplier! });
    },
    ({ rows }) => rows.length,
    'SELECT count(*) FROM expenses WHERE supplierId = 1',
  ],
  [
    'expenseTypeCard',
    async () => {
      // The type's id 4 stands here, in the condition below and in the statement, and the three
      // must stay the same.
      const expenseType = await database.loadExpenseTypeByIdAndConfig(4);
      const rows = await database.loadExpensesByConfig({ fields: { conditions: { expenseTypeId: { equals: 4 } } } });
      return reportsManager.sendExpensesForExpenseType({ period: null, rows, expenseType: expenseType! });
    },
    ({ rows }) => rows.length,
    'SELECT count(*) FROM expenses WHERE expenseTypeId = 4',
  ],
  [
    'leavingLetter',
    () => reportsManager.sendingMessageForStudentLeaving(['שלום', '<b>רון</b>'], 'student@mail.example'),
    ({ letter }) => letter.length,
    'SELECT 2',
  ],
];

test.each(cases)('%s: what the vendor receives agrees with the school', async (path, send, figure, statement) => {
  // Needs exactly true. A report with a screen answers an object with a title and message when it
  // fails, which is truthy, so a looser check would let it pass. Cases whose call answers
  // something else, such as an object with success, turn it into a boolean themselves.
  expect(await send()).toBe(true);
  // Takes the last request, so an earlier one sent during the same case is passed over. If nothing
  // arrived, at(-1) is undefined and taking it apart throws, which fails the test.
  const { path: asked, body } = (await vendor.received()).at(-1)!;
  expect(asked).toBe(`reports/${path}.php`);
  // Runs after the report has gone out and so sees the data as the case left it, with any changed
  // status already restored.
  const stored = await database.number(statement);
  // Without this, a report that sent nothing would agree with a statement that found nothing, 0
  // against 0, and the case would prove nothing.
  expect(stored).not.toBe(0);
  // toBe allows no tolerance and no conversion: a sum that arrives as text, or one that is off in
  // a distant decimal, fails. That is why both the sums here and those in SQL are rounded.
  expect(figure(body as Body)).toBe(stored);
});
