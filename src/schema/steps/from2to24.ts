/*
 * Carries the database through steps 2 to 24 as lists of SQL statements keyed by step number. The
 * longest chain moves links between tables: payment lines gain an incomeId, then receipts stand
 * between payments and their owners, and link tables join those receipts to incomes and expenses.
 * linkReceipts builds that change and recreatePayments then rebuilds the payment tables without
 * the owner column, so within a step the first must precede the second. Later steps read columns
 * that earlier ones added, which makes the numeric order binding.
 */
import { addColumn, indexes, inserts, makeRoom, recreate } from '../statements';
import type { Step } from '../step';
import { agreementDateRanges, agreements } from './agreements';
import { expenseTypes, expenseTypesVats } from './expenseTypes';
import { licenses } from './licenses';

/**
 * linkReceipts reads receiptId, isDeleted and the owner column from these tables under the same
 * names, so a table listed here must have them by the time steps 21 and 24 run.
 */
const paymentTables = ['cashPayments', 'chequePayments', 'creditPayments', 'transferPayments'];

/**
 * The column arrives without a default, so existing lines hold null in it. That is why
 * linkReceipts tests isDeleted with IS NOT 1, which holds for null as well as for 0.
 */
const onPaymentTables = (column: string) => paymentTables.map((table) => `ALTER TABLE ${table} ADD COLUMN ${column}`);

/**
 * Links each income or expense to the receipts behind its payment lines. Lines that had none get one of their own, and
 * so does an owner without lines: everything has a document from here on.
 */
function linkReceipts(table: string, owners: string, owner: string): string[] {
  // Being text, this subquery shows the tables as they are when a statement embeds it: gaps before
  // the payment update, the new receipts after it. The condition on the owner drops null and 0; a
  // single null in the list would keep the NOT IN below from matching any owner.
  const lines = `(${paymentTables
    .map((payments) => `SELECT ${owner}, receiptId, isDeleted FROM ${payments} WHERE ${owner} > 0`)
    .join(' UNION ALL ')})`;
  // Numbers the new rows before they are inserted, so that entries and receipts can refer to each
  // other. With a highest entry of 40 and a highest receipt of 12, the first two owners get 41 and
  // 13, then 42 and 14. For an empty table coalesce makes the count start at 1.
  const nextId = (of: string) =>
    `(SELECT coalesce(max(_ROWID_), 0) FROM ${of}) + row_number() OVER (ORDER BY owner._ROWID_)`;
  // newReceipts has to be filled first, while missing receipts still show. An owner enters it when
  // no line has a receipt, or when an undeleted line lacks one: with one line on receipt 7 and
  // another on 0, the owner keeps 7, gets a new receipt for the second line and ends with two
  // links. The LEFT JOIN still yields an entry when the owner's own is gone. UNION in the last
  // insert merges two lines on the same receipt into one link.
  return [
    `CREATE TABLE newReceipts AS
     SELECT owner._ROWID_ AS ownerId, owner.entryId AS ownerEntryId, ${nextId('entries')} AS entryId,
       ${nextId('receipts')} AS receiptId, coalesce(nullif(manualNumber, 0), '-') AS number
     FROM ${owners} AS owner
     WHERE _ROWID_ NOT IN (SELECT ${owner} FROM ${lines} WHERE receiptId > 0)
       OR _ROWID_ IN (SELECT ${owner} FROM ${lines} WHERE coalesce(receiptId, 0) = 0 AND isDeleted IS NOT 1)`,
    `INSERT INTO entries(_ROWID_, start, finish, comment, status, isDeleted)
     SELECT made.entryId, start, finish, comment, status, isDeleted
     FROM newReceipts AS made LEFT JOIN entries ON entries._ROWID_ = ownerEntryId`,
    // With a number of its own, a receipt leaves the school's series as it was.
    `INSERT INTO receipts(_ROWID_, entryId, originalPrinted, legacy_receiptNumber)
     SELECT receiptId, entryId, 0, number FROM newReceipts`,
    ...paymentTables.map(
      (payments) => `UPDATE ${payments} SET receiptId = made.receiptId FROM newReceipts AS made
                     WHERE ownerId = ${owner} AND coalesce(${payments}.receiptId, 0) = 0`,
    ),
    `INSERT INTO ${table}(${owner}, receiptId)
     SELECT ${owner}, receiptId FROM ${lines} WHERE receiptId > 0 UNION SELECT ownerId, receiptId FROM newReceipts`,
    'DROP TABLE newReceipts',
  ];
}

/**
 * The owners text decides which links survive. Step 21 leaves out incomeId but keeps expenseId,
 * because linkReceipts still reads it in step 24; after that, receiptId is the one link left.
 */
function recreatePayments(owners: string): string[] {
  // Turns the nulls that step 14 left in older lines into 0.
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

/**
 * Sources are read before they go: step 6 copies the links before dropping their tables, step 11
 * takes status from studentEntries before rebuilding it, and step 24 reads manualNumber before
 * expenses loses it. In step 11 the first non-null answer wins, so a meeting with cancelled = 1
 * and no student status becomes 3, and an entry without any match becomes 2. Step 12 creates
 * missing files before studentEntries looks them up. Step 17 raises orderIndex before inserting
 * the built-in agreements, which would otherwise be raised too.
 */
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
    // They return in step 180.
    'CREATE TABLE formerClientInvoices AS SELECT invoiceId, clientId FROM clientInvoices',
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
  // An entry reaches its student through a file from here on; who has none gets one, as the latest entry was.
  12: [
    `INSERT INTO studentFiles(studentId, active, defaultTeacherId, defaultVehicleId)
     SELECT studentId, 0, teacherId, vehicleId FROM studentEntries
     WHERE _ROWID_ IN (SELECT max(_ROWID_) FROM studentEntries WHERE studentId > 0 GROUP BY studentId)
       AND studentId NOT IN (SELECT studentId FROM studentFiles WHERE studentId > 0)`,
    ...recreate(
      'studentEntries',
      `entryId INTEGER, studentFileId INTEGER, vehicleId INTEGER, price FLOAT, pickupPlaceId INTEGER,
       teacherId INTEGER`,
      {
        studentFileId: `CASE WHEN studentFileId > 0 THEN studentFileId
          ELSE (SELECT max(_ROWID_) FROM studentFiles WHERE studentId = studentEntries.studentId) END`,
      },
    ),
  ],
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
    ...linkReceipts('incomeReceipts', 'incomes', 'incomeId'),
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
    ...linkReceipts('expenseReceipts', 'expenses', 'expenseId'),
    // The number of the supplier's document; step 82 finds it a place of its own.
    `UPDATE receipts SET legacy_receiptNumber = coalesce(nullif(manualNumber, 0), '')
     FROM expenseReceipts JOIN expenses ON expenses._ROWID_ = expenseId WHERE receiptId = receipts._ROWID_`,
    ...recreate(
      'expenses',
      `entryId INTEGER, supplierId INTEGER, amount FLOAT, expenseTypeId INTEGER, vehicleId INTEGER,
       expenseEssence INTEGER`,
      { expenseEssence: '0' },
    ),
    ...recreatePayments('receiptId INTEGER'),
  ],
};
