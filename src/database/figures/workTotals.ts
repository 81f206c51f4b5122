import type { TimeSpan } from '../../core/TimeSpan';
import type { Database } from '../Database';
import { chosenForSum, entriesWith, IN_PERIOD, IS_DONE, isChosen } from '../fragments';
import { secondsOf } from '../periods';

type Total = (
  this: Database,
  timeSpan: TimeSpan,
  vehicleIds: readonly number[],
  teacherIds: readonly number[],
) => Promise<number>;

function total(aggregate: string, table: 'lessons' | 'tests' | 'theories', condition: string): Total {
  const statement = `SELECT ${aggregate} FROM ${entriesWith(table)} WHERE ${IN_PERIOD} AND ${condition}
    AND ${isChosen('studentEntries.vehicleId', '?3')} AND ${isChosen('studentEntries.teacherId', '?4')}`;
  return function (timeSpan, vehicleIds, teacherIds) {
    return this.number(statement, [...secondsOf(timeSpan), chosenForSum(vehicleIds), chosenForSum(teacherIds)]);
  };
}

/** What was booked without a vehicle is no vehicle's work, though all are chosen. */
const HAS_VEHICLE = 'studentEntries.vehicleId > 0';

/** Lessons that were cancelled too late are charged, and count as work. */
const IS_CHARGED = `entries.status IN (2, 4) AND entries.isDeleted IS NOT 1 AND ${HAS_VEHICLE}`;
const IS_DRIVEN = `${IS_DONE} AND ${HAS_VEHICLE}`;

/** The work of a time span that chosen teachers did with chosen vehicles. */
export const workTotals = {
  countingLessonsByTimeSpanAndVehicles: total('count(*)', 'lessons', IS_CHARGED),
  /** In minutes. */
  sumLessonsByTimeSpanAndVehicles: total('sum(finish - start) / 60.0', 'lessons', IS_CHARGED),
  countingTestsByTimeSpanAndVehicles: total('count(*)', 'tests', `isInternal = 0 AND ${IS_DRIVEN}`),
  countingInternalTestsByTimeSpanAndVehicles: total('count(*)', 'tests', `isInternal = 1 AND ${IS_DRIVEN}`),
  countingTheoriesByTimeSpanAndVehicles: total('count(*)', 'theories', IS_DONE),

  /** In kilometres. */
  sumMileageByTimeSpanAndVehicles(this: Database, timeSpan: TimeSpan, vehicleIds: readonly number[]): Promise<number> {
    return this.number(
      `SELECT sum(max(coalesce(endKm, 0) - coalesce(startKm, 0), 0)) FROM vehicleMileageEntries
       WHERE date BETWEEN ?1 AND ?2 AND ${isChosen('vehicleId', '?3')} AND isDeleted IS NOT 1`,
      [...secondsOf(timeSpan), chosenForSum(vehicleIds)],
    );
  },
};
