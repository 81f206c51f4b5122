/*
 * Asks two schools of different size the same questions. The large one is timed against the bare
 * statements behind each question, and the numbers of statements are compared between the two.
 * Settings are loaded anew whenever another school is connected for counting.
 */
import { TimeSpan } from '../src/core/TimeSpan';
import { database } from '../src/database/Database';
import { queriesManager } from '../src/managers/QueriesManager';
import { settingsManager } from '../src/managers/SettingsManager';
import { addDays, endOfDay, toSeconds } from '../src/platform/DateUtils';
import type { Measure } from './measure';
import { openSchool, TODAY } from './school';
import { againstStatements, statementsOf } from './statements';

/**
 * Months count from 0, so this is December; the finish is the end of the 31st, which keeps the
 * last day in the span.
 */
const month = new TimeSpan(new Date(2025, 11, 1), endOfDay(new Date(2025, 11, 31)));

const queries: Record<string, () => Promise<unknown>> = {
  'students in debt': () => database.loadDataStudentsNegBalance([0]),
  'candidates for a test': () => database.loadTestCandidatesStudents(TODAY, null, [], [0], [0]),
  "a month's work summary": () => queriesManager.loadWorkSummary(month, [0, 1], [0, 1]),
  'students without an event': () => database.loadStudentsWithoutEventQuery(toSeconds(addDays(TODAY, -14))),
  'students without a lesson': () =>
    database.loadStudentsWithoutLessonQuery(toSeconds(month.start), toSeconds(month.finish)),
};

/** The questions to a school of ten years: each as fast as what it reads, with as many statements as in a small school. */
export async function askQueries(): Promise<Measure[]> {
  const [small, large] = await Promise.all([openSchool({ years: 1, studentsPerYear: 50 }), openSchool()]);
  const measures: Measure[] = [];
  for (const [name, ask] of Object.entries(queries)) {
    // Connects the school it is given, since the helpers receive this function together with a
    // connection and the questions themselves go to the shared database object.
    const work = (sql: typeof large) => {
      database.connect(sql);
      return ask();
    };
    const counts: number[] = [];
    for (const school of [small, large]) {
      database.connect(school);
      await settingsManager.init();
      // Each connection keeps tables of its own from the first question on.
      await work(school);
      counts.push((await statementsOf(school, work)).length);
    }
    measures.push(await againstStatements(`${name} / the bare statements`, 2, large, work));
    // The small school was counted first, so this divides large by small; one statement more in
    // the large school exceeds the limit.
    measures.push({ name: `${name}: statements, ten years / one year`, ratio: counts[1]! / counts[0]!, limit: 1 });
  }
  database.connect(undefined);
  for (const connection of [small, large]) connection.terminate();
  return measures;
}
