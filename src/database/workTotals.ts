/*
 * Adds up lessons, tests, theories and mileage over a time span. For the first three, `total`
 * builds a statement once, when the module loads, and returns a method that merely binds the
 * bounds and the chosen ids. Mileage has a table and a statement of its own, which filters by
 * vehicle but not by teacher.
 */
import type { TimeSpan } from '../core/TimeSpan';
import type { Database } from './Database';
import { entriesWith, IN_PERIOD, IS_DONE, isAmong } from './fragments';
import { secondsOf } from './periods';

type Total = (
  this: Database,
  timeSpan: TimeSpan,
  vehicleIds: readonly number[],
  teacherIds: readonly number[],
) => Promise<number>;

/**
 * The aggregate and the condition become SQL text, so they must be constants; what varies from
 * call to call is bound.
 */
function total(aggregate: string, table: 'lessons' | 'tests' | 'theories', condition: string): Total {
  const statement = `SELECT ${aggregate} FROM ${entriesWith(table)} WHERE ${IN_PERIOD} AND ${condition}
    AND ${isAmong('studentEntries.vehicleId', '?3')} AND ${isAmong('studentEntries.teacherId', '?4')}`;
  return function (timeSpan, vehicleIds, teacherIds) {
    // The order has to match the placeholders: two bounds, then vehicles as ?3 and teachers as ?4.
    // Swapped lists would still run, but would filter by the wrong ids.
    return this.number(statement, [...secondsOf(timeSpan), vehicleIds, teacherIds]);
  };
}

/** Lessons that were cancelled too late are charged, and count as work. */
const IS_CHARGED = 'entries.status IN (2, 4) AND entries.isDeleted IS NOT 1';

/** The work of a time span that chosen teachers did with chosen vehicles. */
export const workTotals = {
  countingLessonsByTimeSpanAndVehicles: total('count(*)', 'lessons', IS_CHARGED),
  /** In minutes. */
  sumLessonsByTimeSpanAndVehicles: total('sum(finish - start) / 60.0', 'lessons', IS_CHARGED),
  countingTestsByTimeSpanAndVehicles: total('count(*)', 'tests', `isInternal = 0 AND ${IS_DONE}`),
  countingInternalTestsByTimeSpanAndVehicles: total('count(*)', 'tests', `isInternal = 1 AND ${IS_DONE}`),
  countingTheoriesByTimeSpanAndVehicles: total('count(*)', 'theories', IS_DONE),

  /** In kilometres. */
  sumMileageByTimeSpanAndVehicles(this: Database, timeSpan: TimeSpan, vehicleIds: readonly number[]): Promise<number> {
    // Here `max` with two arguments works within a row, and `sum` across rows. An entry with
    // startKm 1000 and no endKm gives -1000, which becomes 0 instead of reducing the total.
    return this.number(
      `SELECT sum(max(coalesce(endKm, 0) - coalesce(startKm, 0), 0)) FROM vehicleMileageEntries
       WHERE date BETWEEN ? AND ? AND ${isAmong('vehicleId', '?')} AND isDeleted IS NOT 1`,
      [...secondsOf(timeSpan), vehicleIds],
    );
  },
};
