import { database } from '../src/database/Database';
import type { Measure } from './measure';
import { openSchool, TODAY } from './school';

const ROUNDS = 15;
/** The clock of a page is too coarse for a single question. */
const TIMES = 50;

/** The last day that is over: documents were issued too. */
const day = [new Date(2026, 0, 2), new Date(2026, 0, 2, 23, 59, 59)] as const;
const entry = { fields: { conditions: { start: { between: day } } } };
const receipt = { custom: { loadReceiptNumber: true }, associations: { entry } };
const invoice = { custom: { loadInvoiceNumber: true }, associations: { entry } };
const person = { associations: { person: {} } };
const studentEntry = {
  fields: { conditions: { vehicleId: { containedIn: [0, 1, 2, 3, 4] }, teacherId: { containedIn: [0, 1, 2, 3] } } },
  associations: { entry, studentFile: { associations: { student: person } } },
};

/** The last student who went through a whole course: as much to read in a young school as in an old one. */
const WHOLE_COURSE = `
  SELECT studentFiles.studentId, studentFiles.rowid FROM studentFiles
  JOIN studentEntries ON studentEntries.studentFileId = studentFiles.rowid
  GROUP BY studentFiles.rowid HAVING count(*) = 46 ORDER BY studentFiles.rowid DESC LIMIT 1`;

const questions: Record<string, (studentId: number, fileId: number) => Promise<unknown>> = {
  'a day of the calendar': () =>
    Promise.all([
      database.loadLessonsByConfig({ associations: { studentEntry } }),
      database.loadTestsByConfig({ associations: { studentEntry } }),
      database.loadTheoriesByConfig({ associations: { studentEntry } }),
      database.loadStudentReceiptsByConfig({ associations: { student: person, receipt } }),
      database.loadStudentInvoicesByConfig({ associations: { student: person, invoice } }),
    ]),
  "a student's balance": (studentId) => database.getStudentBalanceNoCache(studentId),
  "a student's next price": (_, fileId) => database.getNextPriceForLesson(fileId, TODAY, 40),
};

/** What a day's work asks of a school of ten years, against one of a single year. */
export async function tenYears(): Promise<Measure[]> {
  const schools = await Promise.all([1, 10].map((years) => openSchool({ years })));
  const measures: Measure[] = [];
  for (const [question, ask] of Object.entries(questions)) {
    const times = schools.map(() => Number.POSITIVE_INFINITY);
    // In turns, so that whatever else the machine does meets both schools.
    for (let round = 0; round < ROUNDS; round++) {
      for (const [school, connection] of schools.entries()) {
        database.connect(connection);
        const [studentId, fileId] = (await connection.query(WHOLE_COURSE)).rows[0] as [number, number];
        const begin = performance.now();
        for (let time = 0; time < TIMES; time++) await ask(studentId, fileId);
        times[school] = Math.min(times[school]!, (performance.now() - begin) / TIMES);
      }
    }
    const [one, ten] = times as [number, number];
    const note = `${one.toFixed(2)} ms, then ${ten.toFixed(2)} ms`;
    measures.push({ name: `${question}, ten years / one year`, ratio: ten / one, limit: 1.5, note });
  }
  database.connect(undefined);
  for (const connection of schools) connection.terminate();
  return measures;
}
