/*
 * Compares a school of one year with a larger one in how long it takes to list the test candidates
 * and to check each of them. Both schools are first cut down to equally many candidates, so that a
 * difference in time comes from the records behind them. The schools take turns, which is why the
 * shared database object is connected anew before each timed question.
 */
import { database } from '../src/database/Database';
import { settingsManager } from '../src/managers/SettingsManager';
import { studentsManager } from '../src/managers/StudentsManager';
import { toSeconds } from '../src/platform/DateUtils';
import { type Measure, timeOf } from './measure';
import { openSchool, TODAY } from './school';

const ROUNDS = 25;
const CANDIDATES = 10;

/**
 * A function and not a stored result, because it has to ask whichever school is connected at the
 * moment.
 */
const list = () => studentsManager.loadTestCandidatesStudents(TODAY, null, [0], [0]);

/** Leaves as many candidates in every school, and nobody else who learns: only what lies behind them differs. */
async function keepCandidates(): Promise<number[]> {
  const ids = (await list()).slice(0, CANDIDATES).map(({ studentId }) => studentId);
  if (ids.length < CANDIDATES) throw new Error('There are too few candidates');
  const others = 'active = 1 AND studentId NOT IN (SELECT value FROM json_each(?))';
  // json_each turns the one bound list into a row for each id, so the statement needs no
  // placeholder per student.
  await database.query(`UPDATE studentFiles SET active = 0 WHERE ${others}`, [ids]);
  // These are rowids of student files, not student ids, because the candidacy check takes a file.
  return database.values<number>('SELECT rowid FROM studentFiles WHERE active = 1');
}

const questions = {
  'the list of candidates': list,
  'the candidacy of each of them': async (files: readonly number[]) => {
    for (const id of files) await studentsManager.isStudentFileIdCandidateTest(id, toSeconds(TODAY));
  },
};

/** Who may be put up for the driving test: a school's past must not slow that down. */
export async function findCandidates(): Promise<Measure[]> {
  const schools = [];
  for (const connection of [await openSchool({ years: 1 }), await openSchool()]) {
    database.connect(connection);
    await settingsManager.init();
    schools.push({ connection, files: await keepCandidates() });
  }
  const measures: Measure[] = [];
  for (const [name, ask] of Object.entries(questions)) {
    const least = schools.map(() => Number.POSITIVE_INFINITY);
    for (let round = 0; round < ROUNDS; round++) {
      for (const [index, { connection, files }] of schools.entries()) {
        database.connect(connection);
        least[index] = Math.min(least[index]!, await timeOf(() => ask(files) as Promise<unknown>));
      }
    }
    // The order is that of opening: index 0 is the school of one year.
    const [small, large] = least as [number, number];
    const note = `${large.toFixed(1)} ms, in a school of one year ${small.toFixed(1)} ms`;
    measures.push({ name: `${name}: ten years / one year`, ratio: large / small, limit: 1.5, note });
  }
  // Detached first, so that the shared object isn't left pointing at a terminated connection.
  database.connect(undefined);
  for (const { connection } of schools) connection.terminate();
  return measures;
}
