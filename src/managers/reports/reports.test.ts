import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { openSchool } from '../../../bench/school';
import { acknowledge } from '../../../test/screens';
import { useOwnVendor } from '../../../test/vendor';
import { database } from '../../database/Database';
import type { Connection } from '../../platform/sqlite/Connection';
import { reportsManager } from '../ReportsManager';
import { settingsManager } from '../SettingsManager';
import { income, studentInvoice, studentReceipt } from './documentConfigs';

let connection: Connection;
let vendor: ReturnType<typeof useOwnVendor>;

beforeAll(async () => {
  connection = await openSchool({ years: 1, studentsPerYear: 24 });
  database.connect(connection);
  await settingsManager.init();
  await settingsManager.setUserSetting('myEmail', 'teacher@school.example');
  await settingsManager.setUserSetting('schoolEmail', 'school@school.example');
  await settingsManager.setUserSetting('accountantEmail', 'accountant@office.example');
  await database.query("UPDATE people SET email = 'p' || rowid || '@mail.example'");
});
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

const chosen = { teacherIds: [0, 1], vehicleIds: [0, 1] };
const days = { from: new Date(2025, 0, 1), to: new Date(2025, 11, 31, 23, 59, 59, 999) };
const period = { start: days.from, finish: days.to };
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
const ids = Array.from({ length: 24 }, (_, index) => index + 1);

const IN_YEAR = `start >= unixepoch('2024-12-31 22:00') AND start < unixepoch('2025-12-31 22:00') AND status = 2`;
const sumOf = (rows: readonly Body[], amount: (row: Body) => number) =>
  Math.round(rows.reduce((sum, row) => sum + amount(row), 0) * 100) / 100;
const countAll = (lists: readonly Body[], key: string) => sumOf(lists, (list) => list[key].length);

const count = (table: string, condition = 'true') => `
  SELECT count(*) FROM ${table} JOIN studentEntries ON studentEntries.rowid = studentEntryId
  JOIN entries ON entries.rowid = studentEntries.entryId WHERE ${condition}`;
const documents = (sum: string, table: string, links: string) => `
  SELECT round(sum(${sum}), 2) FROM ${table} JOIN entries ON entries.rowid = entryId
  WHERE ${IN_YEAR} AND ${table}.rowid IN (SELECT ${table.slice(0, -1)}Id FROM ${links})`;
const SOLD = `SELECT round(sum(sum), 2) FROM invoices JOIN entries ON entries.rowid = entryId
  WHERE ${IN_YEAR} AND invoices.rowid NOT IN (SELECT invoiceId FROM expenseInvoices)`;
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
      const document = await database.loadStudentInvoiceByIdAndConfig(1, studentInvoice);
      return reportsManager.sendFinancialDocumentToStudent(document!, { sendToStudent: true });
    },
    ({ document }) => document.sum,
    'SELECT sum FROM invoices WHERE rowid = (SELECT invoiceId FROM studentInvoices WHERE rowid = 1)',
  ],
  [
    'studentDocuments',
    async () => {
      const receipts = await database.loadStudentReceiptsByConfig(studentReceipt);
      return reportsManager.sendFinancialDocumentsToStudent([...receipts].slice(0, 2), 'student@mail.example');
    },
    ({ documents }) => sumOf(documents, ({ document }) => document.readonly_sum),
    'SELECT sum(readonly_sum) FROM receipts WHERE rowid IN (SELECT receiptId FROM studentReceipts ORDER BY rowid LIMIT 2)',
  ],
  [
    'sponsorInvoice',
    async () => (await reportsManager.sendInvoiceToSponsor(1, { isDocument: true, sendToSponsor: true })).success,
    ({ items }) => sumOf(items, ({ price }) => price),
    'SELECT sum FROM invoices WHERE rowid = (SELECT invoiceId FROM sponsorInvoices WHERE rowid = 1)',
  ],
  [
    'incomeDocument',
    async () => {
      const record = await database.loadIncomeByIdAndConfig(7, income);
      return reportsManager.sendFinancialDocumentForIncome(record!, { sendToClient: true, asOriginal: true });
    },
    ({ items }) => items[0].price,
    'SELECT sum FROM invoices WHERE rowid = (SELECT invoiceId FROM incomeInvoices WHERE incomeId = 7)',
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
      const rows = await database.loadIncomesByConfig(income);
      return reportsManager.sendIncomesByClient({ period: null, rows, client: client!, balance: 0 });
    },
    ({ rows }) => sumOf(rows, ({ incomeInvoices }) => incomeInvoices[0].Invoice.sum),
    'SELECT sum(sum) FROM invoices WHERE rowid IN (SELECT invoiceId FROM incomeInvoices)',
  ],
  [
    'testMessage',
    async () => {
      const told = reportsManager.sendTestMessages(new Date(2025, 8, 18));
      await acknowledge('נשלחו 1 הודעות מתוך 1');
      return (await told) === undefined;
    },
    ({ student }) => student.id,
    `SELECT studentFileId FROM tests JOIN studentEntries ON studentEntries.rowid = studentEntryId
     JOIN entries ON entries.rowid = entryId WHERE isInternal = 0 AND date(start, 'unixepoch', '+3 hours') = '2025-09-18'`,
  ],
];

test.each(cases)('%s: what the vendor receives agrees with the school', async (path, send, figure, statement) => {
  expect(await send()).toBe(true);
  const { path: asked, body } = (await vendor.received()).at(-1)!;
  expect(asked).toBe(`reports/${path}.php`);
  const stored = await database.number(statement);
  expect(stored).not.toBe(0);
  expect(figure(body as Body)).toBe(stored);
});
