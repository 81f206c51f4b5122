/*
 * Takes the database through steps 89 to 110, as SQL lists or as functions where the work depends
 * on the data or runs in pages. Several functions first check the current state and return early
 * when there is nothing to do. Changes to cached lessons go through updateLessonCache, with
 * ofLessonWith narrowing them to the lessons concerned, and some patch the stored JSON in place
 * instead of rebuilding it. Cache steps read columns filled before them: step 96 sets
 * studentInvoiceId, which steps 98 and 101 follow to the invoice.
 */
import type { Sql } from '../../platform/sqlite/Connection';
import { firstCurriculum } from '../curriculum/curriculum';
import { insertCurriculum } from '../curriculum/insertCurriculum';
import { licenses } from '../curriculum/licenses';
import { describeTasks } from '../curriculum/taskDescriptions';
import { calendarSnapshot, lessonsInCalendar } from '../lessonSnapshots';
import { eachPage } from '../pages';
import { addColumn, indexes, inserts } from '../statements';
import type { Progress, Step } from '../step';

/**
 * The table name goes straight into the SQL, since a name cannot be a bound value. LIMIT 1 stops
 * at the first row instead of counting them.
 */
async function isEmpty(sql: Sql, table: string): Promise<boolean> {
  return !(await sql.query(`SELECT 1 FROM ${table} LIMIT 1`)).rows.length;
}

/** The four agreements that every school began with, as they were built. */
const builtInAgreements = `(
  (_ROWID_ = 1 AND orderIndex = 1 AND description = 'הסכם רגיל')
  OR (_ROWID_ = 2 AND orderIndex = 2 AND description = 'הסכם מורכב 28 שיעורים 1 טסט 1 מ.פ')
  OR (_ROWID_ = 3 AND orderIndex = 3 AND description = 'הסכם מורכב + כל שיעור 10 חינם')
  OR (_ROWID_ = 4 AND orderIndex = 4 AND description = 'הסכם מורכב + שיעורים חינם עד טסט 2')
)`;

/**
 * Retires a built-in agreement only if its row id, position and description are all unchanged and
 * no student file uses it. With five agreements, of which a student uses the first, rows 2, 3 and
 * 4 are marked deleted and row 1 becomes the default.
 */
async function retireBuiltInAgreements(sql: Sql) {
  const { rows } = await sql.query('SELECT count(*) FROM agreements');
  // The count includes deleted rows. With more than four, at least one row falls outside the
  // built-in conditions, as each of those names a single row id.
  if (Number(rows[0]?.[0]) <= 4) return;
  // The filter agreementId > 0 keeps nulls out of the list; with a null in it, NOT IN would never
  // be true and nothing would be retired.
  const { changes } = await sql.query(
    `UPDATE agreements SET isDeleted = 1
     WHERE ${builtInAgreements} AND _ROWID_ NOT IN (SELECT agreementId FROM studentFileAgreements WHERE agreementId > 0)`,
  );
  // When nothing was retired, the default that the school has stays as it is.
  if (!changes) return;
  // The first equals sign assigns and the second compares, so the lowest undeleted row gets 1 and
  // the others 0.
  await sql.query(
    'UPDATE agreements SET isDefault = _ROWID_ = (SELECT min(_ROWID_) FROM agreements WHERE isDeleted = 0)',
  );
}

async function addCurriculum(sql: Sql) {
  // A school that already has tasks keeps them, as inserting again would give it a second set.
  if (await isEmpty(sql, 'licenseTasks')) await insertCurriculum(sql, firstCurriculum());
}

async function addTaskDescriptions(sql: Sql) {
  const { rows } = await sql.query('SELECT descriptionHtml FROM licenseTasks ORDER BY _ROWID_ LIMIT 1');
  // The first task stands for the whole table. An empty table gives undefined, which also differs
  // from null, so the step ends there; a text, even an empty one, counts as described.
  if (rows[0]?.[0] !== null) return;
  // Emptying comes first, so that a task which gets no description ends with an empty text instead
  // of null.
  await sql.run(["UPDATE licenseTasks SET descriptionHtml = ''", ...describeTasks]);
}

/**
 * Refers to the cache_Lessons row of the surrounding statement, so it works only inside a query on
 * that table. A lesson without a student entry never matches, because of the inner join.
 */
const ofLessonWith = (condition: string) => `EXISTS (
  SELECT 1 FROM lessons JOIN studentEntries ON studentEntries._ROWID_ = lessons.studentEntryId
  WHERE lessons._ROWID_ = cache_Lessons._ROWID_ AND ${condition}
)`;

/**
 * The page bounds are appended with AND, so the update text must end in a WHERE clause. A
 * condition with OR at its top level needs parentheses, because AND binds tighter and one branch
 * would escape the page.
 */
const updateLessonCache = (sql: Sql, progress: Progress, update: string) =>
  eachPage(sql, 'cache_Lessons', progress, (after, upTo) =>
    sql.query(`UPDATE cache_Lessons SET ${update} AND _ROWID_ > ? AND _ROWID_ <= ?`, [after, upTo]),
  );

/**
 * Rebuilds the whole calendar snapshot, but just for lessons with a pickup place, and keeps the
 * old JSON when the query finds no lesson.
 */
const renewLessonsWithPlace = (sql: Sql, progress: Progress) =>
  updateLessonCache(
    sql,
    progress,
    `calendarJson = coalesce(
       (SELECT ${calendarSnapshot('pickupPlaceId')} FROM ${lessonsInCalendar}
        WHERE lessons._ROWID_ = cache_Lessons._ROWID_),
       calendarJson)
     WHERE ${ofLessonWith('pickupPlaceId > 0')}`,
  );

/**
 * Returns a step for the given SQL expression, which may use the joined studentInvoices and
 * invoices. Step 101 writes to the same path as step 98, so its fuller object replaces the earlier
 * one. json_valid is needed because json_set fails on malformed JSON, and coalesce keeps the
 * stored text when an invoice in the chain is missing.
 */
const addInvoiceToLessons = (studentInvoice: string) => (sql: Sql, progress: Progress) =>
  updateLessonCache(
    sql,
    progress,
    `calendarJson = coalesce(
       (SELECT json_set(calendarJson, '$.StudentEntry.StudentInvoice', ${studentInvoice})
        FROM lessons
        JOIN studentEntries ON studentEntries._ROWID_ = lessons.studentEntryId
        JOIN studentInvoices ON studentInvoices._ROWID_ = studentEntries.studentInvoiceId
        JOIN invoices ON invoices._ROWID_ = studentInvoices.invoiceId
        WHERE lessons._ROWID_ = cache_Lessons._ROWID_),
       calendarJson)
     WHERE json_valid(calendarJson) AND ${ofLessonWith('studentInvoiceId > 0')}`,
  );

/**
 * Unlike cache_Lessons, this table numbers its own rows; the id of the student invoice stands in
 * the JSON. The inner joins skip an invoice whose entry, student or person is missing, so in a new
 * table student invoices 1, 2 and 4 land in rows 1, 2 and 3.
 */
async function createStudentInvoiceCache(sql: Sql, progress: Progress) {
  await sql.query('CREATE TABLE IF NOT EXISTS cache_StudentInvoices(calendarJson TEXT)');
  await eachPage(sql, 'studentInvoices', progress, (after, upTo) =>
    sql.query(
      `INSERT INTO cache_StudentInvoices(calendarJson)
       SELECT json_object(
         'id', si._ROWID_, 'invoiceId', si.invoiceId, 'studentId', si.studentId, 'vehicleId', si.vehicleId,
         'Invoice', json_object(
           'id', i._ROWID_, 'receiptId', i.receiptId, 'entryId', i.entryId, 'sum', i.sum,
           'originalPrinted', i.originalPrinted,
           'Entry', json_object('id', e._ROWID_, 'start', e.start, 'finish', e.finish, 'status', e.status)),
         'Student', json_object(
           'id', s._ROWID_, 'personId', s.personId,
           'Person', json_object(
             'id', p._ROWID_, 'lastName', p.lastName, 'nickName', p.nickName, 'firstName', p.firstName)))
       FROM studentInvoices AS si
       JOIN invoices AS i ON i._ROWID_ = si.invoiceId
       JOIN entries AS e ON e._ROWID_ = i.entryId
       JOIN students AS s ON s._ROWID_ = si.studentId
       JOIN people AS p ON p._ROWID_ = s.personId
       WHERE si._ROWID_ > ? AND si._ROWID_ <= ?
       ORDER BY si._ROWID_`,
      [after, upTo],
    ),
  );
}

async function dropNamelessPlaces(sql: Sql, progress: Progress) {
  // Matches null and empty names alike. The parentheses suit its use after IN, and slice takes
  // them off where it runs as a query of its own.
  const nameless = "(SELECT _ROWID_ FROM places WHERE isDeleted = 0 AND coalesce(name, '') = '')";
  if (!(await sql.query(nameless.slice(1, -1))).rows.length) return;
  // The cache comes before the tables, because the condition finds its lessons through
  // studentEntries.pickupPlaceId, which is set to 0 afterwards.
  await updateLessonCache(
    sql,
    progress,
    `calendarJson = json_remove(
       json_set(calendarJson, '$.StudentEntry.pickupPlaceId', 0), '$.StudentEntry.Place')
     WHERE json_valid(calendarJson) AND ${ofLessonWith(`pickupPlaceId IN ${nameless}`)}`,
  );
  // The places are marked last: once they are deleted, the nameless subquery no longer returns
  // them and the other two updates would find nothing.
  await sql.run([
    `UPDATE students SET pickupPlaceId = 0 WHERE pickupPlaceId IN ${nameless}`,
    `UPDATE studentEntries SET pickupPlaceId = 0 WHERE pickupPlaceId IN ${nameless}`,
    `UPDATE places SET isDeleted = 1 WHERE _ROWID_ IN ${nameless}`,
  ]);
}

async function askForMileage(sql: Sql, progress: Progress) {
  await sql.run(addColumn('vehicles', 'mustEnterMileage', 'INTEGER', 1));
  // The check sits in a CASE for each column, so that null or malformed JSON in one does not keep
  // the other from being updated.
  const set = (column: string) => `${column} = CASE WHEN json_valid(${column})
    THEN json_set(${column}, '$.StudentEntry.Vehicle.mustEnterMileage', 1) ELSE ${column} END`;
  // WHERE true is there for updateLessonCache to append its page bounds to.
  await updateLessonCache(sql, progress, `${set('calendarJson')}, ${set('studentCardReportJson')} WHERE true`);
}

/** The thirteenth licence was a control test on an A2 motorcycle, which is part of the twelfth now. */
export const joinControlTestToA2 = [
  'UPDATE vehicles SET licenseId = 12 WHERE licenseId = 13',
  `DELETE FROM studentLicense WHERE licenseId = 13 AND studentId IN (
     SELECT studentId FROM studentLicense WHERE licenseId = 12 AND isDeleted IS NOT 1)`,
  'UPDATE studentLicense SET licenseId = 12 WHERE licenseId = 13',
];

/**
 * Step 94 adds the missing place names so that step 95 can replace the text by an id, the lowest
 * one where a name repeats. In step 96 an entry billed by student invoices 3 and 5 points to 5.
 * Step 105 carries the waiting days over before dropping the old licences, and joinControlTestToA2
 * deletes a second licence before renumbering, so a student with both 12 and 13 keeps one. In step
 * 109, 172799 becomes 86400: whole days in seconds end in 00, so a day's last second ends in 99.
 */
export const from89to110: Record<number, Step> = {
  89: addColumn('students', 'isDeleted', 'INTEGER', 0),
  90: addColumn('studentInvoices', 'studentEntryId', 'INTEGER', 0),
  91: retireBuiltInAgreements,
  92: addCurriculum,
  93: addTaskDescriptions,
  94: [
    `INSERT INTO places(name, isDeleted)
     SELECT pickupPlace, 0 FROM students
     WHERE pickupPlace IS NOT NULL AND NOT EXISTS (SELECT 1 FROM places WHERE name = pickupPlace)
     GROUP BY pickupPlace ORDER BY min(students._ROWID_)`,
  ],
  95: [
    ...addColumn('students', 'pickupPlaceId', 'INTEGER', 0),
    `UPDATE students SET pickupPlace = NULL, pickupPlaceId = known.id
     FROM (SELECT name, min(_ROWID_) AS id FROM places GROUP BY name) AS known
     WHERE known.name = students.pickupPlace`,
  ],
  96: [
    ...addColumn('studentEntries', 'studentInvoiceId', 'INTEGER', 0),
    `UPDATE studentEntries SET studentInvoiceId = billed.invoiceId
     FROM (SELECT studentEntryId, max(_ROWID_) AS invoiceId FROM studentInvoices GROUP BY studentEntryId) AS billed
     WHERE billed.studentEntryId = studentEntries._ROWID_`,
    'UPDATE studentInvoices SET studentEntryId = NULL',
  ],
  97: renewLessonsWithPlace,
  98: addInvoiceToLessons(
    "json_object('id', studentInvoices._ROWID_, 'Invoice', json_object('id', invoices._ROWID_, 'sum', invoices.sum))",
  ),
  99: createStudentInvoiceCache,
  100: [
    'UPDATE entries SET isDeleted = 1 WHERE _ROWID_ IN (SELECT entryId FROM expenses WHERE isDeleted = 1)',
    'UPDATE expenses SET isDeleted = NULL',
  ],
  101: addInvoiceToLessons(
    `json_object('id', studentInvoices._ROWID_, 'invoiceId', studentInvoices.invoiceId, 'Invoice', json_object(
       'id', invoices._ROWID_, 'sum', invoices.sum, 'originalPrinted', invoices.originalPrinted))`,
  ),
  102: [
    ...indexes('studentFileLicenseTasks', 'licenseTaskId', 'studentFileId'),
    ...indexes('licenseTasks', 'licenseChapterId'),
    ...indexes('licenseChapters', 'licenseStageId'),
    ...indexes('licenseStages', 'licenseId'),
    ...indexes('vehicles', 'licenseId'),
  ],
  103: dropNamelessPlaces,
  104: addColumn('studentFiles', 'didAgreementChange', 'INTEGER', 0),
  105: [
    ...addColumn('studentFiles', 'isControlConversionOrRenewal', 'INTEGER', 0),
    ...addColumn('studentFiles', 'didPassInternalTestInThePast', 'INTEGER', 0),
    'ALTER TABLE licenses RENAME TO formerLicenses',
    `CREATE TABLE licenses(name TEXT, description TEXT, minAgePracticalTest FLOAT, minAgeTheoreticalTest FLOAT,
       minAgeLearning FLOAT, minAgeForLicense FLOAT, minAmountLessons INTEGER, specificMinAmountLessons INTEGER,
       waitingDaysBetweenTests INTEGER, remarks TEXT, warningOverlap INTEGER, doesNeedInternalTest INTEGER,
       licenseCategory INTEGER, doesNeedMoreDatesForTest INTEGER)`,
    ...inserts('licenses', licenses),
    // The one value of a licence that a school chooses itself.
    `UPDATE licenses SET waitingDaysBetweenTests = former.waitingDaysBetweenTests FROM formerLicenses AS former
     WHERE former._ROWID_ = licenses._ROWID_ AND former.waitingDaysBetweenTests IS NOT NULL`,
    'DROP TABLE formerLicenses',
    ...joinControlTestToA2,
    'ALTER TABLE tests ADD COLUMN licenseCategory INTEGER',
    `UPDATE tests SET licenseCategory = (
       SELECT CASE WHEN studentEntries.vehicleId > 0 THEN licenses.licenseCategory ELSE 0 END
       FROM studentEntries
       LEFT JOIN vehicles ON vehicles._ROWID_ = studentEntries.vehicleId
       LEFT JOIN licenses ON licenses._ROWID_ = vehicles.licenseId
       WHERE studentEntries._ROWID_ = tests.studentEntryId)`,
  ],
  106: [
    ...indexes('studentEntries', 'entryId', 'studentFileId', 'studentInvoiceId', 'vehicleId', 'pickupPlaceId'),
    ...indexes('cashPayments', 'receiptId'),
    ...indexes('chequePayments', 'receiptId'),
    ...indexes('transferPayments', 'receiptId'),
    ...indexes('creditPayments', 'receiptId'),
    ...indexes('expenseInvoices', 'expenseId'),
    ...indexes('expenseReceipts', 'expenseId'),
    ...indexes('expenses', 'entryId'),
    ...indexes('incomeReceipts', 'incomeId'),
    ...indexes('incomeInvoices', 'incomeId'),
    ...indexes('incomes', 'entryId'),
  ],
  107: askForMileage,
  108: [
    'CREATE TABLE invoiceStudentFileAgreements(invoiceId INTEGER, studentFileAgreementId INTEGER, sum INTEGER)',
    ...indexes('invoiceStudentFileAgreements', 'invoiceId', 'studentFileAgreementId'),
  ],
  // From the last second of a day to its first.
  109: ['UPDATE vehicleMileageEntries SET date = date - 86399 WHERE date % 100 = 99'],
  110: [
    'CREATE TABLE sponsorInvoices(invoiceId INTEGER, sponsorId INTEGER)',
    'CREATE TABLE sponsorReceipts(receiptId INTEGER, sponsorId INTEGER)',
    ...indexes('sponsorReceipts', 'receiptId', 'sponsorId'),
    ...indexes('sponsorInvoices', 'invoiceId', 'sponsorId'),
    'INSERT INTO sponsorInvoices SELECT _ROWID_, sponsorId FROM invoices WHERE sponsorId > 0 ORDER BY _ROWID_',
    'INSERT INTO sponsorReceipts SELECT _ROWID_, sponsorId FROM receipts WHERE sponsorId > 0 ORDER BY _ROWID_',
    'UPDATE invoices SET sponsorId = NULL',
    'UPDATE receipts SET sponsorId = NULL',
    'DROP INDEX receipts_sponsorId_idx',
    'DROP INDEX invoices_sponsorId_idx',
    'DROP INDEX invoices_isCancelled_idx',
  ],
};
