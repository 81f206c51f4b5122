import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { openSchool } from '../../../bench/school';
import { useOwnVendor } from '../../../test/vendor';
import { database } from '../../database/Database';
import type { Connection } from '../../platform/sqlite/Connection';
import { reportsManager } from '../ReportsManager';
import { settingsManager } from '../SettingsManager';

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

type Body = Record<string, any>;

const ALL = { teacherIds: [0, 1], vehicleIds: [0, 1] };
const YEAR = { from: new Date(2025, 0, 1), to: new Date(2025, 11, 31, 23, 59, 59, 999) };
const period = { start: YEAR.from, finish: YEAR.to };
const numberOf = (sql: string) => database.number(sql);

const cases: Record<string, [send: () => Promise<unknown>, path: string]> = {
  cards: [() => reportsManager.createStudentCardForAllStudentsCardsReport([1, 2, 3]), 'studentCards'],
  card: [() => reportsManager.createStudentCardReport(1), 'studentCard'],
  movements: [
    () =>
      reportsManager.createStudentMovementsReport({
        studentId: 2,
        movementTypes: [1, 2, 3, 4, 5],
        statuses: [1, 2, 3, 4],
        from: YEAR.from,
        to: new Date(2026, 0, 1),
        showPrice: true,
      }),
    'studentMovements',
  ],
  spreadsheet: [
    () =>
      reportsManager.createStudentsMovementsExcelReport({
        movementTypes: [1, 2, 3, 4, 5],
        statuses: [2],
        from: YEAR.from,
        to: new Date(2026, 0, 1),
        showPrice: true,
        maxLessons: 3,
        ...ALL,
      }),
    'movementsSpreadsheet',
  ],
  invoices: [
    () => reportsManager.sendInvoicesReport({ ...ALL, ...YEAR, includeSponsorDocuments: true }),
    'invoicesReport',
  ],
  vat: [() => reportsManager.sendVatReport({ periodType: 'annual', period }), 'vatReport'],
  vatDetails: [() => reportsManager.sendVatReportDetails({ periodType: 'annual', period }), 'vatDetails'],
  tax: [
    () => reportsManager.sendIrsTaxReport({ periodType: 'biMonthly', start: new Date(2025, 11, 5) }),
    'incomeTaxReport',
  ],
  open: [() => reportsManager.createOpenFormat(YEAR.from, YEAR.to), 'openFormat'],
  cheques: [() => reportsManager.sendChequePaymentsReceivedReport({ ...YEAR, ...ALL, order: 1 }), 'chequePayments'],
  expenses: [() => reportsManager.sendExpenseByExpenseType({ ...YEAR, vehicleIds: [0] }), 'expensesByType'],
  mileage: [() => reportsManager.monthlyMileageEntries(new Date(2025, 5, 1), [0, 1, 2]), 'mileage'],
  reserved: [() => reportsManager.sendReservedEntries(new Date(2026, 0, 10)), 'reservedEntries'],
  balances: [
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
    'studentBalances',
  ],
  list: [
    () =>
      reportsManager.studentsListReport({
        vehicleId: 0,
        teacherIds: [0],
        students: 0,
        showAddress: true,
        showPhone: true,
        sort: 1,
        openingDates: null,
      }),
    'studentsList',
  ],
  brosh: [() => reportsManager.studentsForBroshReport({ teacherIds: [0], openingDates: null }), 'licensingOfficeList'],
  data: [
    () => reportsManager.studentDataConcentrationReport({ ...ALL, students: 0, sort: 0, format: 1 }),
    'studentDataSpreadsheet',
  ],
  without: [() => reportsManager.studentsWithoutEvent({ days: 0, students: 2 }), 'studentsWithoutEvent'],
  birthdays: [() => reportsManager.sendBirthDayReport(180), 'birthdays'],
  tests: [
    () =>
      reportsManager.testsReport({
        ...ALL,
        period: null,
        columns: {
          includeNumOfLesson: true,
          includePrice: true,
          includeBalance: true,
          includeReservationBalance: true,
        },
      }),
    'tests',
  ],
  summary: [() => reportsManager.sendStudyTasksSummary(1, { sendToSchool: true }), 'studySummary'],
  tasks: [() => reportsManager.sendStudyTasks(1), 'studyTasks'],
  agreement: [() => reportsManager.sendDrivingAgreement(1, { sendToStudent: true }), 'drivingAgreement'],
};

test.each(Object.entries(cases))('%s', async (name, [send, path]) => {
  const result = await send();
  const last = (await vendor.received()).at(-1);
  console.log(
    name,
    JSON.stringify(result),
    last?.path,
    JSON.stringify(last?.body)?.length,
    JSON.stringify(last?.body).slice(0, 700),
  );
  expect(last?.path).toBe(`reports/${path}.php`);
  if (name !== 'open') expect(result).toBe(true);
});
void numberOf;
void (0 as unknown as Body);
