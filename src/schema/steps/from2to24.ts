import { addColumn, indexes, inserts, makeRoom, recreate } from '../statements';
import type { Step } from '../step';
import { agreementDateRanges, agreements } from './agreements';
import { expenseTypes, expenseTypesVats } from './expenseTypes';
import { licenses } from './licenses';

const paymentTables = ['cashPayments', 'chequePayments', 'creditPayments', 'transferPayments'];

const onPaymentTables = (column: string) => paymentTables.map((table) => `ALTER TABLE ${table} ADD COLUMN ${column}`);

/** The receipts behind the payment lines of each income or expense. */
const linkReceipts = (table: string, owner: string) =>
  `INSERT INTO ${table}(${owner}, receiptId)
   SELECT DISTINCT ${owner}, receiptId
   FROM (${paymentTables.map((payments) => `SELECT ${owner}, receiptId FROM ${payments}`).join(' UNION ALL ')})
   WHERE ${owner} > 0 AND receiptId > 0`;

function recreatePayments(owners: string): string[] {
  const notDeleted = { isDeleted: 'COALESCE(isDeleted, 0)' };
  return [
    ...recreate('cashPayments', `${owners}, sum FLOAT, isDeleted INTEGER`, notDeleted),
    ...recreate(
      'chequePayments',
      `${owners}, sum FLOAT, bankId INTEGER, branch INTEGER, account INTEGER, number INTEGER, redemption INTEGER,
       isDeleted INTEGER`,
      notDeleted,
    ),
    ...recreate(
      'creditPayments',
      `${owners}, sum FLOAT, confirmationNumber INTEGER, confirmingPerson TEXT, redemptionDate INTEGER,
       isDeleted INTEGER`,
      notDeleted,
    ),
    ...recreate(
      'transferPayments',
      `${owners}, sum FLOAT, bankId INTEGER, branch INTEGER, confirmation INTEGER, isDeleted INTEGER`,
      notDeleted,
    ),
  ];
}

export const from2to24: Record<number, Step> = {
  2: ['ALTER TABLE lessons ADD COLUMN readonly_json TEXT'],
  3: [],
  4: ['ALTER TABLE theories ADD COLUMN readonly_json TEXT', 'ALTER TABLE meetings ADD COLUMN readonly_json TEXT'],
  5: ["UPDATE userSettings SET value = 'last', type = 'string' WHERE key = 'studentListSortBy'"],

  // The documents themselves now say what these tables linked, as far as it concerns sponsors and invoice-receipts.
  6: [
    'ALTER TABLE receipts ADD COLUMN sponsorId INTEGER',
    'ALTER TABLE invoices ADD COLUMN sponsorId INTEGER',
    'ALTER TABLE invoices ADD COLUMN legacy_invoiceAndReceiptNumber TEXT',
    `UPDATE receipts SET sponsorId = link.sponsorId
     FROM sponsorReceipts AS link WHERE link.receiptId = receipts._ROWID_`,
    `UPDATE invoices SET sponsorId = link.sponsorId
     FROM sponsorInvoices AS link WHERE link.invoiceId = invoices._ROWID_`,
    `UPDATE invoices SET receiptId = pair.receiptId, legacy_invoiceAndReceiptNumber = pair.legacy_invoiceAndReceiptNumber
     FROM invoicesReceipts AS pair WHERE pair.invoiceId = invoices._ROWID_`,
    'DROP TABLE clientInvoices',
    'DROP TABLE clientReceipts',
    'DROP TABLE invoicesReceipts',
    'DROP TABLE professionalInvoices',
    'DROP TABLE professionalReceipts',
    'DROP TABLE sponsorReceipts',
    'DROP TABLE sponsorInvoices',
    ...indexes('receipts', 'sponsorId'),
    ...indexes('invoices', 'receiptId', 'sponsorId'),
  ],

  7: ['DELETE FROM licenses', ...inserts('licenses', licenses)],
  8: ['ALTER TABLE lessons ADD COLUMN free INTEGER'],
  9: ['ALTER TABLE studentLicense ADD COLUMN isDeleted INTEGER'],
  10: onPaymentTables('incomeId INTEGER'),

  // Every calendar item has a status from here on: those that had none were done, unless they were cancelled.
  11: [
    'ALTER TABLE entries ADD COLUMN status INTEGER',
    `UPDATE entries SET status = COALESCE(
       (SELECT status FROM studentEntries WHERE entryId = entries._ROWID_),
       (SELECT 3 FROM meetings WHERE entryId = entries._ROWID_ AND cancelled = 1),
       (SELECT 3 FROM receipts WHERE entryId = entries._ROWID_ AND isCancelled = 1),
       (SELECT 3 FROM invoices WHERE entryId = entries._ROWID_ AND isCancelled = 1),
       2)`,
    ...recreate(
      'studentEntries',
      `entryId INTEGER, studentFileId INTEGER, studentId INTEGER, vehicleId INTEGER, price FLOAT,
       pickupPlaceId INTEGER, teacherId INTEGER`,
    ),
  ],
  12: recreate(
    'studentEntries',
    'entryId INTEGER, studentFileId INTEGER, vehicleId INTEGER, price FLOAT, pickupPlaceId INTEGER, teacherId INTEGER',
    {
      studentFileId: `CASE WHEN studentFileId > 0 THEN studentFileId
        ELSE (SELECT max(_ROWID_) FROM studentFiles WHERE studentId = studentEntries.studentId) END`,
    },
  ),
  13: [
    `INSERT INTO tests(studentEntryId, teacherTesterId, isInternal, passed)
     SELECT studentEntryId, teacherTesterId, 1, 2 FROM internalTests
     WHERE NOT EXISTS (SELECT 1 FROM tests WHERE studentEntryId = internalTests.studentEntryId)`,
    'DROP TABLE internalTests',
  ],
  14: onPaymentTables('isDeleted INTEGER'),
  15: [
    ...indexes('studentFileAgreements', 'studentFileId', 'agreementId', 'expirationDate'),
    ...indexes('agreementDateRanges', 'start', 'finish', 'agreementId'),
    ...indexes('theories', 'studentEntryId'),
  ],
  16: addColumn('entries', 'isDeleted', 'INTEGER', 0),

  // A school's own agreements stay, behind the built-in ones.
  17: [
    ...makeRoom('agreements', agreements.length, {
      agreementDateRanges: 'agreementId',
      studentFileAgreements: 'agreementId',
    }),
    `UPDATE agreements SET isDefault = 0, orderIndex = orderIndex + ${agreements.length}`,
    ...inserts('agreements', agreements),
    ...inserts('agreementDateRanges', agreementDateRanges),
  ],
  18: ['ALTER TABLE expenseTypesVats ADD COLUMN isDeleted INTEGER'],
  19: addColumn('studentFiles', 'formManualNumber', 'INTEGER', 0),
  20: [
    ...addColumn('students', 'debtCeiling', 'FLOAT', 0),
    ...addColumn('students', 'debtExceededAction', 'INTEGER', 0),
  ],
  21: [
    'CREATE TABLE incomeInvoices(incomeId INTEGER, invoiceId INTEGER)',
    'CREATE TABLE incomeReceipts(incomeId INTEGER, receiptId INTEGER)',
    linkReceipts('incomeReceipts', 'incomeId'),
    ...recreatePayments('receiptId INTEGER, expenseId INTEGER'),
  ],
  22: [
    ...recreate(
      'expenseTypes',
      'isActive INTEGER, name TEXT, allowNameChange INTEGER, allowActiveChange INTEGER, allowVatChange INTEGER',
      { allowNameChange: '1', allowActiveChange: '1', allowVatChange: '1' },
    ),
    ...makeRoom('expenseTypes', expenseTypes.length, { expenses: 'expenseTypeId', expenseTypesVats: 'expenseTypeId' }),
    ...inserts('expenseTypes', expenseTypes),
    ...inserts('expenseTypesVats', expenseTypesVats),
  ],
  23: ['ALTER TABLE invoices ADD COLUMN isZeroVat INTEGER'],
  24: [
    'CREATE TABLE expenseInvoices(expenseId INTEGER, invoiceId INTEGER)',
    'CREATE TABLE expenseReceipts(expenseId INTEGER, receiptId INTEGER)',
    linkReceipts('expenseReceipts', 'expenseId'),
    ...recreate(
      'expenses',
      `entryId INTEGER, supplierId INTEGER, amount FLOAT, expenseTypeId INTEGER, vehicleId INTEGER,
       expenseEssence INTEGER`,
      { expenseEssence: '0' },
    ),
    ...recreatePayments('receiptId INTEGER'),
  ],
};
