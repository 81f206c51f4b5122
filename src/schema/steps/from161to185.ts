/*
 * Takes the schema from step 161 to step 185, mainly with new tables for signatures and payments
 * and new columns on existing ones. Columns made through addColumn() get a value in the rows
 * already there but declare no default, so a later insert that leaves them out stores NULL. Two
 * steps correct the curriculum: 164 does it in plain SQL, while 183 is a function because it goes
 * through insertCurriculum(). Some steps extend what an earlier one made, as 179, 180 and 182 do
 * with the lectures table of 178.
 */
import type { Sql } from '../../platform/sqlite/Connection';
import { heavySpecialTasks } from '../curriculum/curriculum';
import { insertCurriculum } from '../curriculum/insertCurriculum';
import { addColumn, indexes } from '../statements';
import type { Step } from '../step';

/** Tasks of a manual gearbox that the automatic licence's first stage held by mistake. */
const gearTasksOfAutomatic = `(
  SELECT licenseTasks._ROWID_ FROM licenseTasks
  JOIN licenseChapters ON licenseChapters._ROWID_ = licenseTasks.licenseChapterId
  WHERE licenseChapters.licenseStageId = (
      SELECT min(_ROWID_) FROM licenseStages WHERE name LIKE '%שלב א%' AND licenseId = (
        SELECT min(_ROWID_) FROM licenses WHERE name LIKE '%אוטומטי%'))
    AND (licenseTasks.name LIKE '%העלאת הילוכים%' OR licenseTasks.name LIKE '%עצירת הרכב בכל ומכל הילוך%'
      OR licenseTasks.name LIKE '%הורדה מהילוך 2 להילוך 1 בעת נסיעה%'))`;

/**
 * Gives existing stages their description first and then adds the new tasks; each part is awaited,
 * so they run in this order.
 */
async function addHeavySpecialTasks(sql: Sql) {
  // The stages are found by licence and by words anywhere in their name, not by their own ids.
  // Where no name matches, nothing changes and the step still goes on.
  await sql.query(
    "UPDATE licenseStages SET description = 'התנועה' WHERE licenseId IN (3, 4, 5) AND name LIKE '%שלב ג%'",
  );
  // The last argument is a function that gives an empty text whatever it is asked; step 126 passes
  // taskDescription in the same place.
  await insertCurriculum(sql, heavySpecialTasks(), () => '');
}

/**
 * In 164 the status has to be reset first: once the tasks are moved to chapter 0, the same
 * subselect no longer finds them. In 180 the empty stand-by table lets the copy and the DROP run
 * everywhere; where it had to be created, nothing is copied. In 171 existing rows are ordered by
 * their id, so row 5 gets orderIndex 5. In 184 one active file that is not deleted keeps the
 * signatures of all files of that student, and students marked as deleted are passed over because
 * the join asks for isDeleted = 0.
 */
export const from161to185: Record<number, Step> = {
  161: addColumn('students', 'showHebrewDate', 'INTEGER', 0),
  162: [
    `CREATE TABLE studentFileLicenseChapterSignatures(studentFileId INTEGER, signatureDate INTEGER,
       licenseChapterId INTEGER, signature TEXT)`,
  ],
  163: [
    `CREATE TABLE studyTasksSummarySignatures(studentFileId INTEGER, professionalId INTEGER, date INTEGER,
       studentSignature TEXT, professionalSignature TEXT)`,
  ],
  164: [
    `UPDATE studentFileLicenseTasks SET status = 0 WHERE licenseTaskId IN ${gearTasksOfAutomatic}`,
    `UPDATE licenseTasks SET licenseChapterId = 0 WHERE _ROWID_ IN ${gearTasksOfAutomatic}`,
  ],
  165: [
    `CREATE TABLE appPayments(receiptId INTEGER, sum FLOAT, account INTEGER, confirmationNumber INTEGER,
       applicationName TEXT, isDeleted INTEGER)`,
  ],
  166: [
    'CREATE TABLE testOtherStudentsIncomes(incomeId INTEGER, testOtherStudentsId INTEGER)',
    ...addColumn('testsOtherStudents', 'isPaid', 'INTEGER', 0),
  ],
  167: addColumn('students', 'hide', 'INTEGER', 0),
  168: ['CREATE TABLE studentFileSignatures(studentFileId INTEGER, signatureDate INTEGER, signature TEXT)'],
  169: addColumn('studentFiles', 'minimumNumberOfLessons', 'INTEGER', 0),
  170: ['CREATE TABLE teacherSignatures(teacherId INTEGER, signatureDate INTEGER, signature TEXT)'],
  171: [
    'ALTER TABLE expenseTypes ADD COLUMN orderIndex INTEGER',
    'UPDATE expenseTypes SET orderIndex = _ROWID_',
    'ALTER TABLE supplier ADD COLUMN orderIndex INTEGER',
    'UPDATE supplier SET orderIndex = _ROWID_',
  ],
  172: addColumn('studentEntries', 'coronaSignature', 'TEXT', ''),
  173: addColumn('testsOtherStudents', 'coronaSignature', 'TEXT', ''),
  174: [
    'ALTER TABLE creditPayments ADD COLUMN isPaymentClearing INTEGER',
    'ALTER TABLE creditPayments ADD COLUMN transactionConfirmCode TEXT',
    'ALTER TABLE creditPayments ADD COLUMN lastCreditDigits TEXT',
  ],
  175: ['CREATE TABLE barterPayments(receiptId INTEGER, sum FLOAT, isDeleted INTEGER)'],
  176: addColumn('students', 'messageType', 'INTEGER', 1),
  177: ['ALTER TABLE appPayments ADD COLUMN reference TEXT'],
  178: [
    'CREATE TABLE lectures(entryId INTEGER, teacherId INTEGER, clientId INTEGER, sum FLOAT)',
    ...indexes('lectures', 'entryId'),
  ],
  179: ['ALTER TABLE lectures ADD COLUMN subject TEXT'],
  180: [
    'ALTER TABLE lectures ADD COLUMN clientInvoiceId INTEGER',
    'CREATE TABLE clientInvoices(invoiceId INTEGER, clientId INTEGER)',
    // What step 6 kept; schools that came past it elsewhere have none.
    'CREATE TABLE IF NOT EXISTS formerClientInvoices(invoiceId INTEGER, clientId INTEGER)',
    'INSERT INTO clientInvoices SELECT invoiceId, clientId FROM formerClientInvoices',
    'DROP TABLE formerClientInvoices',
  ],
  181: addColumn('students', 'coronaVaccine', 'INTEGER', 0),
  182: ['ALTER TABLE lectures ADD COLUMN incomeId INTEGER'],
  183: addHeavySpecialTasks,
  // Health declarations of students who no longer learn are not kept.
  184: [
    `UPDATE studentEntries SET coronaSignature = '' WHERE studentFileId IN (
       SELECT studentFiles._ROWID_ FROM studentFiles
       JOIN students ON students._ROWID_ = studentFiles.studentId AND students.isDeleted = 0
       JOIN people ON people._ROWID_ = students.personId
       WHERE NOT EXISTS (
         SELECT 1 FROM studentFiles AS open
         WHERE open.studentId = students._ROWID_ AND open.active = 1 AND open.isDeleted = 0))`,
  ],
  185: addColumn('students', 'sendSmsOnNewTest', 'INTEGER', 0),
};
