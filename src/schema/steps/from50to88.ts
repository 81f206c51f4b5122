/*
 * Takes the database through steps 50 to 88, partly as SQL lists and partly as functions that work
 * through a table page by page and receive a progress object. Plain steps load reference data and
 * add columns, while the functions build and refresh cached JSON or clean values in JavaScript.
 * The lesson cache is shared state: step 62 creates it, step 67 adds the student cards, and steps
 * 76 and 84 renew the calendar part, so they depend on that order.
 */
import type { Sql } from '../../platform/sqlite/Connection';
import { describeFirstTask, describeTasks } from '../curriculum/taskDescriptions';
import {
  calendarSnapshot,
  lessonsInCalendar,
  lessonsOnCard,
  studentCardReportSnapshot,
  studentCardSnapshot,
} from '../lessonSnapshots';
import { eachPage } from '../pages';
import { addColumn, inserts } from '../statements';
import type { Progress, Step } from '../step';
import { failureReasons } from './failureReasons';
import { fillStudentCache } from './studentCache';
import { defaultSupplier, maker, makerContactPerson, taxOffices } from './suppliers';
import { overlappingVats, vats } from './vats';

/**
 * Array order becomes display order, since step 54 gives each text the highest orderIndex plus
 * one: after a highest of 3, these six get 4 to 9. An empty table starts at 1, because max without
 * GROUP BY still returns a row, holding null.
 */
const instantTexts = [
  'לצערי השיעור הקרוב מתבטל, אחזור אליך לכשאוכל, תודה וסליחה',
  'אני בדרך אליך, למקום המפגש שקבענו, אגיע תוך מספר דקות',
  'אבקש להתקשר אלי לכשיתאפשר לך',
  'יש לך טסט, לא לשכוח להביא תעודת זהות ואגרה משולמת. בהצלחה',
  'אחזור אליך לכשאוכל',
  'אני ממתין לך במשרד',
];

const isDeleted = (table: string) => addColumn(table, 'isDeleted', 'INTEGER', 0);

/**
 * The supplier finds its person through last_insert_rowid(), so its insert must directly follow
 * that person's on the same connection. Inserting several people first would tie all their
 * suppliers to the last one.
 */
const addSupplier = (person: Readonly<Record<string, string | number>>, contactPerson: string | null = null) => [
  ...inserts('people', [person]),
  {
    query: `INSERT INTO supplier(personId, isActive, existingBalance, contactPerson)
            VALUES (last_insert_rowid(), 1, 0, ?)`,
    values: [contactPerson],
  },
];

/**
 * A cache row takes the row id of its lesson, and later steps rely on that to match the two
 * without a separate key. Bounds are open below and closed above: after 500 and upTo 1000 cover
 * lessons 501 to 1000.
 */
async function createLessonCache(sql: Sql, progress: Progress) {
  await sql.query('CREATE TABLE IF NOT EXISTS cache_Lessons(calendarJson TEXT)');
  await eachPage(sql, 'lessons', progress, (after, upTo) =>
    sql.query(
      `INSERT INTO cache_Lessons(_ROWID_, calendarJson)
       SELECT lessons._ROWID_, ${calendarSnapshot()} FROM ${lessonsInCalendar}
       WHERE lessons._ROWID_ > ? AND lessons._ROWID_ <= ?`,
      [after, upTo],
    ),
  );
}

/**
 * Pages over the cache instead of the lessons, so it refreshes existing rows and adds none. When
 * the snapshot query finds no lesson, COALESCE keeps the JSON already stored instead of
 * overwriting it with null.
 */
const renewLessonCache = (sql: Sql, progress: Progress) =>
  eachPage(sql, 'cache_Lessons', progress, (after, upTo) =>
    sql.query(
      `UPDATE cache_Lessons SET calendarJson = COALESCE(
         (SELECT ${calendarSnapshot()} FROM ${lessonsInCalendar} WHERE lessons._ROWID_ = cache_Lessons._ROWID_),
         calendarJson)
       WHERE _ROWID_ > ? AND _ROWID_ <= ?`,
      [after, upTo],
    ),
  );

async function addStudentCards(sql: Sql, progress: Progress) {
  await sql.run([
    'ALTER TABLE cache_Lessons ADD COLUMN studentCardJson TEXT',
    'ALTER TABLE cache_Lessons ADD COLUMN studentCardReportJson TEXT',
  ]);
  // The row-value assignment fills both columns from one subquery, so the joins run once per
  // cached lesson. A row without a match gets null in both.
  await eachPage(sql, 'cache_Lessons', progress, (after, upTo) =>
    sql.query(
      `UPDATE cache_Lessons SET (studentCardJson, studentCardReportJson) =
         (SELECT ${studentCardSnapshot}, ${studentCardReportSnapshot} FROM ${lessonsOnCard}
          WHERE lessons._ROWID_ = cache_Lessons._ROWID_)
       WHERE _ROWID_ > ? AND _ROWID_ <= ?`,
      [after, upTo],
    ),
  );
}

/**
 * The order matters: it fixes the columns of the SELECT in keepDigits as well as the placeholders
 * of its UPDATE. Inside a template string the array turns into a comma-separated list.
 */
const phones = ['cellPhone', 'homePhone', 'workPhone', 'faxPhone'];

/**
 * Strips everything but digits from the phone columns, so '+12 (3)-4' becomes '1234', and null
 * becomes an empty string.
 */
const keepDigits = (sql: Sql, progress: Progress) =>
  eachPage(sql, 'people', progress, async (after, upTo) => {
    // The row id is selected last, at index 4, so that a row can serve unchanged in shape as the
    // values of the UPDATE.
    const people = await sql.query(`SELECT ${phones}, _ROWID_ FROM people WHERE _ROWID_ > ? AND _ROWID_ <= ?`, [
      after,
      upTo,
    ]);
    // Indexes 0 to 3 are cleaned, while the row id passes through as it is for the WHERE clause.
    await sql.run(
      people.rows.map((row) => ({
        query: `UPDATE people SET ${phones.map((phone) => `${phone} = ?`)} WHERE _ROWID_ = ?`,
        values: row.map((value, column) => (column < phones.length ? String(value ?? '').replace(/\D/g, '') : value)),
      })),
    );
  });

/** Until then, the number that the user gave the document of an income stood with the income. */
const addManualNumber = (documents: string, links: string, document: string) => [
  ...addColumn(documents, 'manualNumber', 'TEXT', ''),
  `UPDATE ${documents} SET manualNumber = incomes.manualNumber
   FROM ${links} JOIN incomes ON incomes._ROWID_ = incomeId
   WHERE ${document} = ${documents}._ROWID_ AND incomes.manualNumber > 0`,
];

/**
 * Step 50 relies on row ids restarting at 1 in an emptied table: the first category gets
 * categoryId 1 from index 0. In step 58, payments of 100 and 50 with a deleted one of 30 give a
 * sum of 150, and a receipt without undeleted payments keeps null; step 64 then moves that sum to
 * readonly_sum. Step 81 copies lastName to contactPerson before emptying it. Step 82 needs the
 * manualNumber column of step 75 and the expense numbers that step 24 parked in
 * legacy_receiptNumber.
 */
export const from50to88: Record<number, Step> = {
  50: [
    'DELETE FROM failureReasonCategories',
    'DELETE FROM failureReasons',
    ...inserts(
      'failureReasonCategories',
      Object.keys(failureReasons).map((name) => ({ name })),
    ),
    ...Object.values(failureReasons).flatMap((names, index) =>
      inserts(
        'failureReasons',
        names.map((name) => ({ categoryId: index + 1, name })),
      ),
    ),
  ],
  51: [
    `UPDATE agreements SET description = 'הסכם מורכב + שיעורים חינם עד טסט 2'
     WHERE description = 'הסכם מורכב + 28 שיעורים 1 טסט 1 מ.פ מחיר שיעור 100'`,
  ],
  52: ['CREATE TABLE vats(start INTEGER, finish INTEGER, vat FLOAT)', ...inserts('vats', overlappingVats)],
  53: ['DELETE FROM vats', ...inserts('vats', vats)],
  54: instantTexts.map((text) => ({
    query: `INSERT INTO instantText(text, isDeleted, isActive, orderIndex)
            SELECT ?, 0, 1, COALESCE(max(orderIndex), 0) + 1 FROM instantText`,
    values: [text],
  })),
  55: [
    ...[defaultSupplier, ...taxOffices].flatMap((firstName) => addSupplier({ firstName, lastName: '' })),
    ...addSupplier(maker, makerContactPerson),
  ],
  56: [
    `UPDATE expenseTypes SET allowNameChange = 0, allowActiveChange = 0, allowVatChange = _ROWID_ IN (4, 5)
     WHERE _ROWID_ <= 6`,
  ],
  57: [
    {
      query: `UPDATE people SET idNum = 0, gender = 0, zipCode = 0
              WHERE firstName IN (SELECT value FROM json_each(?))`,
      values: [[defaultSupplier, ...taxOffices]],
    },
    { query: 'UPDATE people SET gender = 0 WHERE firstName = ?', values: [maker.firstName] },
  ],
  58: [
    'ALTER TABLE receipts ADD COLUMN sum FLOAT',
    `UPDATE receipts SET sum = paid.total
     FROM (
       SELECT receiptId, sum(sum) AS total FROM (
         SELECT receiptId, sum, isDeleted FROM cashPayments
         UNION ALL SELECT receiptId, sum, isDeleted FROM chequePayments
         UNION ALL SELECT receiptId, sum, isDeleted FROM transferPayments
         UNION ALL SELECT receiptId, sum, isDeleted FROM creditPayments
       )
       WHERE isDeleted IS NOT 1
       GROUP BY receiptId
     ) AS paid
     WHERE paid.receiptId = receipts._ROWID_`,
  ],
  59: addColumn('incomes', 'vehicleId', 'INTEGER', 0),
  60: [
    `UPDATE agreementDateRanges
     SET amount = -1, priceAfter = -1, afterTest = -1, afterTestLessonPrice = -1, freeLessonsAfter = -1
     WHERE agreementId = 1`,
    `UPDATE agreementDateRanges SET afterTest = -1, afterTestLessonPrice = -1, freeLessonsAfter = -1
     WHERE agreementId IN (2, 3, 4) AND type != 'additives'`,
    `UPDATE agreementDateRanges SET amount = -1, priceAfter = -1, price = -1
     WHERE agreementId IN (3, 4) AND type = 'additives'`,
  ],
  61: inserts(
    'places',
    ['קניון', 'בית', 'בית ספר', 'תחנה מרכזית'].map((name) => ({ name, address: '' })),
  ),
  62: createLessonCache,
  63: [],
  64: ['ALTER TABLE receipts ADD COLUMN readonly_sum FLOAT', 'UPDATE receipts SET readonly_sum = sum, sum = NULL'],
  65: [],
  66: [
    'ALTER TABLE licenses ADD COLUMN warningOverlap INTEGER',
    'UPDATE licenses SET warningOverlap = _ROWID_ NOT IN (10, 11, 12, 13)',
  ],
  67: addStudentCards,
  68: ['CREATE TABLE log(level INTEGER, dateTime INTEGER, component TEXT, message TEXT)'],
  69: fillStudentCache,
  // The places of step 61 that a school had already entered itself.
  70: [
    ...isDeleted('places'),
    `UPDATE places SET isDeleted = 1
     WHERE _ROWID_ IN (SELECT _ROWID_ FROM places ORDER BY _ROWID_ DESC LIMIT 4)
       AND (SELECT count(*) FROM places) >= 4
       AND EXISTS (SELECT 1 FROM places AS earlier WHERE earlier._ROWID_ < places._ROWID_ AND earlier.name = places.name)`,
  ],
  71: addColumn('tests', 'testerComments', 'TEXT', ''),
  72: fillStudentCache,
  73: isDeleted('studentFiles'),
  74: isDeleted('vehicleMileageEntries'),
  75: [
    ...addManualNumber('invoices', 'incomeInvoices', 'invoiceId'),
    ...addManualNumber('receipts', 'incomeReceipts', 'receiptId'),
  ],
  76: renewLessonCache,
  77: keepDigits,
  78: isDeleted('testers'),
  79: isDeleted('supplier'),
  80: isDeleted('clients'),
  81: [
    'ALTER TABLE sponsors ADD COLUMN contactPerson TEXT',
    'UPDATE sponsors SET contactPerson = (SELECT lastName FROM people WHERE people._ROWID_ = sponsors.personId)',
    "UPDATE people SET lastName = '' WHERE _ROWID_ IN (SELECT personId FROM sponsors)",
  ],
  82: [
    'CREATE TABLE IF NOT EXISTS expenseInvoices(expenseId INTEGER, invoiceId INTEGER)',
    'CREATE TABLE IF NOT EXISTS expenseReceipts(expenseId INTEGER, receiptId INTEGER)',
    `UPDATE receipts SET manualNumber = legacy_receiptNumber, legacy_receiptNumber = ''
     WHERE legacy_receiptNumber != '' AND _ROWID_ IN (SELECT receiptId FROM expenseReceipts)`,
  ],
  83: isDeleted('expenses'),
  84: renewLessonCache,
  85: [...addColumn('licenseTasks', 'descriptionHtml', 'TEXT', ''), describeFirstTask],
  86: [],
  87: [],
  88: describeTasks,
};
