/*
 * Checks that pricing lessons anew grows in step with their number. One benchmark prices a file of
 * 300 lessons and one of 3,000 and compares the time per lesson; the other prices 30,000 lessons
 * of 200 files under one agreement and compares that with its bare statements. Both fill a
 * one-year school with files made directly in SQL, and set the prices back to 1 before pricing
 * them again.
 */
import { database } from '../src/database/Database';
import { type Measure, timeOf } from './measure';
import { openSchool } from './school';
import { againstStatements } from './statements';

const ROUNDS = 15;
const LESSONS = 300;
const TIMES_AS_MANY = 10;
const PACKAGE = 2;

/** A file under a package with this many lessons in a row. */
async function fileWith(lessons: number): Promise<number> {
  const { insertId: fileId } = await database.query('INSERT INTO studentFiles (studentId, active) VALUES (0, 1)');
  // The highest ids so far. New rows are numbered on from them, so entries, student entries and
  // lessons can refer to each other without asking for ids: with 500 as the highest entry, 300
  // lessons get entries 501 to 800.
  const [entry, studentEntry] = await Promise.all(
    ['entries', 'studentEntries'].map((table) => database.number(`SELECT max(rowid) FROM ${table}`)),
  );
  // Counts from 1 to the number of lessons, so one statement makes all rows of a table. Lesson n
  // starts at n hours and lasts 2,400 seconds, so none overlap.
  const numbers = `WITH RECURSIVE lesson(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM lesson WHERE n < ${lessons})`;
  await database.run([
    `INSERT INTO studentFileAgreements (studentFileId, agreementId, expirationDate, isDeleted)
     VALUES (${fileId}, ${PACKAGE}, 9999999999, 0)`,
    `${numbers} INSERT INTO entries (rowid, start, finish, status, isDeleted)
     SELECT ${entry} + n, n * 3600, n * 3600 + 2400, 2, 0 FROM lesson`,
    `${numbers} INSERT INTO studentEntries (rowid, entryId, studentFileId, price)
     SELECT ${studentEntry} + n, ${entry} + n, ${fileId}, 1 FROM lesson`,
    `${numbers} INSERT INTO lessons (studentEntryId) SELECT ${studentEntry} + n FROM lesson`,
  ]);
  return fileId!;
}

/** Pricing a file anew, for each of its lessons: a long file against a short one. */
export async function repricing(): Promise<Measure[]> {
  const connection = await openSchool({ years: 1 });
  database.connect(connection);
  const files = [await fileWith(LESSONS), await fileWith(LESSONS * TIMES_AS_MANY)];
  const times = files.map(() => Number.POSITIVE_INFINITY);
  for (let round = 0; round < ROUNDS; round++) {
    for (const [index, file] of files.entries()) {
      // Outside the timed part: it undoes the prices of the round before, so that every round
      // starts from the same prices.
      await database.query('UPDATE studentEntries SET price = 1 WHERE studentFileId = ?', [file]);
      const time = await timeOf(() => database.retroactiveCalculatureForStudentFileId(file));
      times[index] = Math.min(times[index]!, time);
    }
  }
  database.connect(undefined);
  connection.terminate();
  // Dividing by ten gives the time per lesson: 20 ms against 260 ms is 1.3 and passes, while
  // quadratic work would come to about 10.
  const [few, many] = times as [number, number];
  const note = `${few.toFixed(1)} ms for ${LESSONS}, ${many.toFixed(1)} ms for ${LESSONS * TIMES_AS_MANY}`;
  return [
    { name: 'pricing each lesson of a file ten times as long', ratio: many / few / TIMES_AS_MANY, limit: 1.5, note },
  ];
}

const STUDENTS = 200;
const LESSONS_OF_EACH = 150;

/** A change of prices that all students of a school have to follow. */
export async function repricingAgreement(): Promise<Measure[]> {
  const connection = await openSchool({ years: 1 });
  database.connect(connection);
  // Leaves the files made below as the only ones with an agreement that is not deleted.
  await database.query('UPDATE studentFileAgreements SET isDeleted = 1');
  // One after another, because each file numbers its rows from the highest ids that it finds.
  for (let student = 0; student < STUDENTS; student++) await fileWith(LESSONS_OF_EACH);
  const measure = await againstStatements(
    `pricing ${STUDENTS} students with ${STUDENTS * LESSONS_OF_EACH} lessons anew`,
    2,
    connection,
    async (sql) => {
      // The work is called first with a noting wrapper and then with the plain connection, so the
      // database is connected anew each time.
      database.connect(sql);
      await database.query('UPDATE studentEntries SET price = 1');
      await database.retroactiveCalculatureForAgreementId(PACKAGE);
    },
  );
  database.connect(undefined);
  connection.terminate();
  return [measure];
}
