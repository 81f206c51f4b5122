/*
 * Creates the starting tables and then their indexes, as one flat list of SQL statements built
 * from a map of table names to column lists. The tables have to come first, because an index can
 * only be made on a table that exists. Each column passed to indexes() gets an index of its own,
 * so 'start', 'finish' on entries gives entries_start_idx and entries_finish_idx, not one index
 * over both. The two indexes written out by hand have names outside that pattern, and a later
 * statement that drops them must use exactly those names.
 */
import { indexes } from '../statements';
import type { Step } from '../step';

/**
 * Each entry becomes one statement: cashPayments gives CREATE TABLE cashPayments(receiptId
 * INTEGER, expenseId INTEGER, sum FLOAT). No table declares a primary key, so rows are known by
 * SQLite's implicit _ROWID_, and columns such as studentEntries.entryId hold that number of the
 * other table. No foreign key, NOT NULL or default is declared either: the order of the tables is
 * free, and a column left out of an insert is NULL. Phone numbers are TEXT, which keeps a leading
 * zero that an INTEGER column would drop. Later steps build on these columns, and a change made
 * here does not reach databases where this step has already run.
 */
const tables = {
  agreements: `
    description TEXT, lessonDuration INTEGER, agreementPrice FLOAT, agreementType INTEGER, orderIndex INTEGER,
    isActive INTEGER, isDefault INTEGER, isDeleted INTEGER`,
  agreementDateRanges: `
    agreementId INTEGER, type TEXT, start INTEGER, finish INTEGER, amount INTEGER, price FLOAT, priceAfter FLOAT,
    afterTest INTEGER, afterTestLessonPrice INTEGER, freeLessonsAfter INTEGER, isDeleted INTEGER`,
  banks: 'bankNumber INTEGER, name TEXT',
  branches: 'name TEXT, isActive INTEGER, status INTEGER, background TEXT, font TEXT, isDeleted INTEGER',
  calendarColorRules:
    'vehicleId INTEGER, entryType INTEGER, status INTEGER, background TEXT, font TEXT, isDeleted INTEGER',
  cashPayments: 'receiptId INTEGER, expenseId INTEGER, sum FLOAT',
  charges: 'studentEntryId INTEGER',
  chequePayments: `
    receiptId INTEGER, expenseId INTEGER, sum FLOAT, bankId INTEGER, branch INTEGER, account INTEGER, number INTEGER,
    redemption INTEGER`,
  clients: 'personId INTEGER, isActive INTEGER, exemptFromVat INTEGER',
  clientInvoices: 'invoiceId INTEGER, clientId INTEGER, vehicleId INTEGER',
  clientReceipts: 'receiptId INTEGER, clientId INTEGER, vehicleId INTEGER',
  creditPayments: `
    receiptId INTEGER, expenseId INTEGER, sum FLOAT, confirmationNumber INTEGER, confirmingPerson TEXT,
    redemptionDate INTEGER`,
  entries: 'start INTEGER, finish INTEGER, comment TEXT',
  expenses: `
    entryId INTEGER, supplierId INTEGER, amount FLOAT, expenseTypeId INTEGER, vehicleId INTEGER, manualNumber INTEGER,
    reimbursement INTEGER`,
  expenseTypes: 'isActive INTEGER, name TEXT',
  expenseTypesVats: 'expenseTypeId INTEGER, start INTEGER, finish INTEGER, percentage FLOAT',
  failureReasons: 'categoryId INTEGER, name TEXT',
  failureReasonCategories: 'name TEXT',
  incomes:
    'clientId INTEGER, entryId INTEGER, description TEXT, amount FLOAT, incomeType INTEGER, manualNumber INTEGER',
  incomeDescription: 'description TEXT, orderIndex INTEGER',
  instantText: 'text TEXT, isDeleted INTEGER, isActive INTEGER, orderIndex INTEGER',
  internalTests: 'studentEntryId INTEGER, teacherTesterId INTEGER',
  invoices: `
    entryId INTEGER, sum FLOAT, originalPrinted INTEGER, isCancelled INTEGER, legacy_invoiceNumber TEXT,
    receiptId INTEGER`,
  invoicesReceipts: 'invoiceId INTEGER, receiptId INTEGER, legacy_invoiceAndReceiptNumber TEXT',
  invoiceStudentEntries: 'invoiceId INTEGER, studentEntryId INTEGER',
  lessons: 'studentEntryId INTEGER',
  licenseChapters: 'name TEXT, orderIndex INTEGER, licenseStageId INTEGER',
  licenses: `
    name TEXT, description TEXT, minAgePracticalTest FLOAT, minAgeTheoreticalTest FLOAT, minAgeLearning FLOAT,
    minAgeForLicense FLOAT, minAmountLessons INTEGER, specificMinAmountLessons INTEGER,
    waitingDaysBetweenTests INTEGER, remarks TEXT`,
  licenseStages: 'name TEXT, description TEXT, orderIndex INTEGER, licenseId INTEGER',
  licenseTasks: 'name TEXT, orderIndex INTEGER, licenseChapterId INTEGER',
  meetings: 'entryId INTEGER, cancelled INTEGER',
  people: `
    firstName TEXT, lastName TEXT, idNum INTEGER, gender INTEGER, nickName TEXT, address TEXT, city TEXT,
    zipCode INTEGER, cellPhone TEXT, homePhone TEXT, workPhone TEXT, faxPhone TEXT, comments TEXT, email TEXT,
    profession TEXT`,
  places: 'name TEXT, address TEXT',
  professionals: `
    personId INTEGER, teacherId INTEGER, existingBalance FLOAT, defaultSettlingMethod INTEGER, isDeleted INTEGER,
    isActive INTEGER`,
  professionalBranch: 'professionalId INTEGER, branchId INTEGER',
  professionalInvoices: 'invoiceId INTEGER, professionalId INTEGER, vehicleId INTEGER',
  professionalReceipts: 'receiptId INTEGER, professionalId INTEGER, vehicleId INTEGER',
  receipts: 'entryId INTEGER, originalPrinted INTEGER, isCancelled INTEGER, legacy_receiptNumber TEXT',
  sponsors: 'personId INTEGER, existingBalance FLOAT, referenceNumber TEXT, isDeleted INTEGER',
  sponsorInvoices: 'invoiceId INTEGER, sponsorId INTEGER, vehicleId INTEGER',
  sponsorReceipts: 'receiptId INTEGER, sponsorId INTEGER, vehicleId INTEGER',
  standardTestTimes: 'day INTEGER, timeInMinutes INTEGER, numTests INTEGER',
  students: `
    personId INTEGER, existingBalance FLOAT, birthDate INTEGER, glasses INTEGER, pickupPlace TEXT,
    honestyDate INTEGER, medicalDate INTEGER, creationDate INTEGER, readonly_numOfLessons INTEGER,
    readonly_numOfTests INTEGER, readonly_numOfInternalTests INTEGER, readonly_balance FLOAT,
    readonly_lastLessonDate INTEGER, readonly_lastTestDate INTEGER, readonly_json TEXT`,
  studentEntries: `
    entryId INTEGER, studentFileId INTEGER, studentId INTEGER, vehicleId INTEGER, price FLOAT, pickupPlaceId INTEGER,
    teacherId INTEGER, status INTEGER`,
  studentFiles: `
    studentId INTEGER, active INTEGER, defaultTeacherId INTEGER, defaultVehicleId INTEGER, lessonBalance INTEGER,
    internalTestBalance INTEGER, testBalance INTEGER, eyeDate INTEGER, theoryDate INTEGER, dmvDate INTEGER,
    dmvInputDate INTEGER, physicalDate INTEGER, courseDate INTEGER, courseNumber INTEGER, locationOfForm INTEGER,
    sponsorId INTEGER`,
  studentFileLicenseChapters: 'studentFileId INTEGER, completionDate INTEGER, licenseChapterId INTEGER',
  studentFileLicenseTasks:
    'studentFileId INTEGER, completionDate INTEGER, licenseTaskId INTEGER, comment TEXT, status INTEGER',
  studentFileAgreements: 'studentFileId INTEGER, agreementId INTEGER, expirationDate INTEGER, isDeleted INTEGER',
  studentInvoices: 'invoiceId INTEGER, studentId INTEGER, vehicleId INTEGER',
  studentLicense: 'studentId INTEGER, licenseId INTEGER',
  studentListColorRule: 'vehicleId INTEGER, status INTEGER, background TEXT, font TEXT, isDeleted INTEGER',
  studentReceipts: 'receiptId INTEGER, studentId INTEGER, vehicleId INTEGER',
  supplier: 'personId INTEGER, isActive INTEGER, existingBalance FLOAT, contactPerson TEXT',
  teachers: 'personId INTEGER, isDeleted INTEGER, isActive INTEGER',
  teachersBranches: 'teacherId INTEGER, branchId INTEGER',
  teachersVacations: `
    teacherId INTEGER, branchId INTEGER, vacationFrom INTEGER, vacationFromAllDay INTEGER, vacationTo INTEGER,
    vacationToAllDay INTEGER, comment TEXT, isDeleted INTEGER`,
  tests: `
    studentEntryId INTEGER, testerId INTEGER, teacherTesterId INTEGER, isInternal INTEGER, passed INTEGER,
    extraStatus INTEGER, extraTeacherId INTEGER, teacherTesterSettlingMethod INTEGER, teacherTesterSum INTEGER`,
  testers: 'personId INTEGER',
  testFailureReasons: 'testId INTEGER, failureReasonId INTEGER, severity INTEGER',
  theories: 'studentEntryId INTEGER',
  transferPayments:
    'receiptId INTEGER, expenseId INTEGER, sum FLOAT, bankId INTEGER, branch INTEGER, confirmation INTEGER',
  userSettings: 'key TEXT, value TEXT, type TEXT',
  vehicles: `
    licensePlate INTEGER, licenseId INTEGER, mandatoryInsuranceExpiry INTEGER, warningMandatoryExpired INTEGER,
    description TEXT, comprehensiveInsuranceExpiry INTEGER, warningComprehensiveExpired INTEGER,
    licenseExpiry INTEGER, warningLicenseExpired INTEGER, active INTEGER, isDeleted INTEGER`,
  vehiclesBranches: 'vehicleId INTEGER, branchId INTEGER',
  vehicleMileageEntries: 'type INTEGER, startKm INTEGER, endKm INTEGER, date INTEGER, comment TEXT, vehicleId INTEGER',
  vehiclesVacations: `
    vehicleId INTEGER, branchId INTEGER, vacationFrom INTEGER, vacationFromAllDay INTEGER, vacationTo INTEGER,
    vacationToAllDay INTEGER, comment TEXT, isDeleted INTEGER`,
};

/** The tables and indexes that every later step builds on. */
export const firstSchema: Step = [
  ...Object.entries(tables).map(([name, columns]) => `CREATE TABLE ${name}(${columns})`),
  ...indexes('entries', 'start', 'finish'),
  ...indexes('studentEntries', 'entryId', 'studentFileId', 'studentId', 'vehicleId', 'pickupPlaceId'),
  ...indexes('lessons', 'studentEntryId'),
  ...indexes('charges', 'studentEntryId'),
  ...indexes('tests', 'studentEntryId', 'testerId', 'teacherTesterId', 'passed'),
  ...indexes('meetings', 'entryId'),
  ...indexes('testers', 'personId'),
  ...indexes('invoicesReceipts', 'invoiceId', 'receiptId'),
  ...indexes('receipts', 'entryId'),
  ...indexes('invoices', 'entryId', 'isCancelled'),
  ...indexes('studentReceipts', 'receiptId', 'studentId', 'vehicleId'),
  ...indexes('studentInvoices', 'invoiceId', 'studentId', 'vehicleId'),
  ...indexes('professionalReceipts', 'receiptId', 'professionalId', 'vehicleId'),
  ...indexes('professionalInvoices', 'invoiceId', 'professionalId', 'vehicleId'),
  ...indexes('clientReceipts', 'receiptId', 'clientId', 'vehicleId'),
  ...indexes('clientInvoices', 'invoiceId', 'clientId', 'vehicleId'),
  ...indexes('sponsorReceipts', 'receiptId', 'sponsorId', 'vehicleId'),
  ...indexes('sponsorInvoices', 'invoiceId', 'sponsorId', 'vehicleId'),
  ...indexes('cashPayments', 'receiptId'),
  ...indexes('chequePayments', 'receiptId'),
  ...indexes('transferPayments', 'receiptId'),
  'CREATE INDEX creditPayments_receiptId ON creditPayments(receiptId)',
  ...indexes('students', 'personId'),
  ...indexes('studentFiles', 'studentId', 'sponsorId'),
  'CREATE INDEX idx_people_idNum ON people(idNum ASC)',
];
