/*
 * Sends two reports over the students of a ten-year school and compares each with the statements
 * it runs. For each report it first sends to twenty students, then to all, noting what the
 * database is asked; then, with requests failing at once, it times the whole report, the noted
 * statements alone and the peak of memory. The shared database object is connected first, since
 * the managers work through it.
 */
import { database } from '../src/database/Database';
import { reportsManager } from '../src/managers/ReportsManager';
import type { ReportResult } from '../src/managers/reports/send';
import { settingsManager } from '../src/managers/SettingsManager';
import type { Sql } from '../src/platform/sqlite/Connection';
import { heapSize, type Measure, timeOf } from './measure';
import { openSchool } from './school';

const ROUNDS = 3;
const MEGABYTE = 2 ** 20;

/** The most memory that the page held while it worked, in megabytes. */
async function peakOf(work: () => Promise<unknown>): Promise<number> {
  let peak = 0;
  const look = async () => {
    peak = Math.max(peak, await heapSize());
  };
  // Looks at the heap every 20 ms while the work runs. The last look, after the timer is cleared,
  // also covers work that ends before the first tick.
  const timer = setInterval(look, 20);
  await work();
  clearInterval(timer);
  await look();
  return peak / MEGABYTE;
}

/** Requests fail at once until the answer is called: what the line and the vendor take is not the application's. */
function unplug(): () => void {
  // Keeps the browser's own send, so that the function returned can put it back.
  const { send } = XMLHttpRequest.prototype;
  XMLHttpRequest.prototype.send = function () {
    this.dispatchEvent(new ProgressEvent('error'));
  };
  return () => {
    XMLHttpRequest.prototype.send = send;
  };
}

/** Reports over every student of a ten-year school, up to the request, against their statements alone. */
export async function reportsOverAllStudents(): Promise<Measure[]> {
  const connection = await openSchool({ years: 10 });
  database.connect(connection);
  await settingsManager.init();
  await settingsManager.setUserSetting('myEmail', 'teacher@school.example');
  const ids = await database.values('SELECT rowid FROM students');
  const reports: Record<string, (ids: readonly number[]) => Promise<ReportResult>> = {
    'all student cards': (ids) => reportsManager.createStudentCardForAllStudentsCardsReport(ids),
    'the spreadsheet of movements': () =>
      reportsManager.createStudentsMovementsExcelReport({
        movementTypes: [1, 2, 3, 4, 5],
        statuses: [1, 2, 3, 4],
        from: new Date(2015, 0, 1),
        to: new Date(2027, 0, 1),
        showPrice: true,
        maxLessons: 1000,
        teacherIds: [0],
        vehicleIds: [0],
      }),
  };
  const measures: Measure[] = [];
  for (const [name, send] of Object.entries(reports)) {
    const asked: Parameters<Sql['query']>[] = [];
    const query = database.query;
    // Stands in for the database's query while the report is sent twice, notes the arguments and
    // passes them on unchanged.
    database.query = (...values) => {
      asked.push(values);
      return query.apply(database, values);
    };
    if ((await send(ids.slice(0, 20))) !== true) throw new Error(`${name}: not sent`);
    // Counts the statements for twenty students and empties the list in one step, so that
    // afterwards it holds the statements for all students only.
    const forFew = asked.splice(0).length;
    if ((await send(ids)) !== true) throw new Error(`${name}: not sent`);
    // Put back before the timing, or each round would add its statements to the list that is being
    // replayed.
    database.query = query;

    // Only from here do requests fail: the two sends above have to answer true.
    const plugIn = unplug();
    let whole = Number.POSITIVE_INFINITY;
    let bare = Number.POSITIVE_INFINITY;
    let peak = 0;
    for (let round = 0; round < ROUNDS; round++) {
      whole = Math.min(whole, await timeOf(() => send(ids)));
      // The replay goes straight to the connection, past the database object and the managers. The
      // least of the rounds counts, as the one least disturbed.
      bare = Math.min(
        bare,
        await timeOf(async () => {
          for (const values of asked) await connection.query(...values);
        }),
      );
      // Memory is read in a run of its own, so that the polling does not slow the timed one.
      peak = Math.max(peak, await peakOf(() => send(ids)));
    }
    plugIn();
    const note = `${whole.toFixed(0)} ms / ${bare.toFixed(0)} ms`;
    measures.push(
      { name: `${name} / the bare statements`, ratio: whole / bare, limit: 3, note },
      { name: `${name}, statements for 2,000 / 20 students`, ratio: asked.length / forFew, limit: 1 },
      { name: `${name}, memory of 300 MB`, ratio: peak / 300, limit: 1, note: `${peak.toFixed(0)} MB` },
    );
  }
  return measures;
}
