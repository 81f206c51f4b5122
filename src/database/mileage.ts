/*
 * Reports on the rides of vehicles: the last one before a date, lessons without a work ride, and
 * distances by day. The summing is left to the database, by month through eachPeriod and by time
 * span in a single statement over a JSON list of days. Days run from their first second up to, but
 * not including, their end. A ride that is wanted as a record is first found by id and then loaded
 * through the caller's configuration.
 */
import { toSeconds } from '../core/DateUtils';
import type { TimeSpan } from '../core/TimeSpan';
import type { LoadConfig } from '../data/loadConfig';
import type { VehicleMileageEntry } from '../model/VehicleMileageEntry';
import type { RecordStore } from '../platform/RecordStore';
import type { Database } from './Database';
import { among } from './loads';
import { dayOf, daysOfMonth, daysOfSpan, eachPeriod } from './periods';

/**
 * Among rides with the same date the higher reading wins, then the higher rowid, so the result
 * does not depend on the order in which rows are read. IS NOT 1 also accepts a NULL in isDeleted
 * as not deleted.
 */
const LATEST_BEFORE = `
  SELECT rowid FROM vehicleMileageEntries WHERE vehicleId = ? AND date < ? AND isDeleted IS NOT 1
  ORDER BY date DESC, max(coalesce(startKm, 0), coalesce(endKm, 0)) DESC, rowid DESC LIMIT 1`;

/** Vehicles whose lessons took place on a day that has no work ride yet. */
const unreported = (which: string) => `
  SELECT DISTINCT studentEntries.vehicleId FROM entries
  JOIN studentEntries ON studentEntries.entryId = entries.rowid
  JOIN lessons ON lessons.studentEntryId = studentEntries.rowid
  JOIN vehicles ON vehicles.rowid = studentEntries.vehicleId
  WHERE entries.start >= ?1 AND entries.start < ?2 AND entries.status = 2 AND entries.isDeleted IS NOT 1 ${which}
    AND NOT EXISTS (
      SELECT 1 FROM vehicleMileageEntries AS rides
      WHERE rides.vehicleId = vehicles.rowid AND rides.type = 0 AND rides.date >= ?1 AND rides.date < ?2
        AND rides.isDeleted IS NOT 1)
  ORDER BY studentEntries.vehicleId`;

/**
 * The inner max takes two values and keeps one ride from counting below 0; sum then adds up the
 * rides. Rides of 1000 to 1100 and of 1100 with no end give 100 + 0. Over no rows sum is NULL,
 * which the caller has to turn into a number.
 */
const KILOMETRES = 'sum(max(coalesce(endKm, 0) - coalesce(startKm, 0), 0))';

export interface DayOfMileage {
  day: number;
  startKm: number;
  endKm: number;
  kilometres: number;
}

export interface MileageOfVehicleInUse {
  /** The day's first second. */
  date: number;
  vehicleId: number;
  kilometres: number;
}

export const mileage = {
  /** The vehicle's last ride before the date, alone in a store; an empty store when there is none. */
  async loadLastMileageByVehicleId(
    this: Database,
    date: Date,
    vehicleId: number,
    config: LoadConfig<typeof VehicleMileageEntry> = {},
  ): Promise<RecordStore<VehicleMileageEntry>> {
    // The ride is chosen before the configuration applies, so further conditions can empty the
    // store but cannot bring up an earlier ride.
    const ids = await this.values(LATEST_BEFORE, [vehicleId, toSeconds(date)]);
    return this.loadVehicleMileageEntriesByConfig(among(config, ids));
  },

  async loadLastKmBeforeDateByVehicleId(
    this: Database,
    vehicleId: number,
    date: Date,
  ): Promise<VehicleMileageEntry | undefined> {
    return (await this.loadLastMileageByVehicleId(date, vehicleId)).first();
  },

  getUnreportedWorkMileageVehicleIdsInDoneLessonsForDay(this: Database, day: Date): Promise<number[]> {
    // DISTINCT lists a vehicle once however many lessons it had, and the join with vehicles drops
    // ids that have no vehicle record. The empty text adds no condition.
    return this.values(unreported(''), dayOf(day));
  },

  /** The same for one student entry of the day: its vehicle's id, or none. */
  getUnreportedWorkMileageVehicleIdForDayByStudentEntryId(
    this: Database,
    day: Date,
    studentEntryId: number,
  ): Promise<number[]> {
    // The two bounds of the day take ?1 and ?2, which leaves ?3 for the entry.
    return this.values(unreported('AND studentEntries.rowid = ?3'), [...dayOf(day), studentEntryId]);
  },

  async removeDailyMileageEntry(this: Database, ride: VehicleMileageEntry): Promise<void> {
    // Marks the ride instead of deleting its row; the queries here pass over it from then on.
    ride.isDeleted = 1;
    await ride.save(this);
  },

  /** A vehicle's month, day by day. */
  async loadMonthlyMileageEntries(this: Database, month: Date, vehicleId: number): Promise<DayOfMileage[]> {
    // The vehicle is ?2 because values are numbered after the first parameter, which eachPeriod
    // fills itself. In endKm the inner max picks the larger reading of one ride and the outer one
    // the largest of the day, so a ride from 1150 with end 0 still gives 1150.
    const days = await eachPeriod(this, daysOfMonth(month), {
      columns: { startKm: 'min(startKm)', endKm: 'max(max(startKm, endKm))', kilometres: KILOMETRES },
      from: 'vehicleMileageEntries',
      date: 'date',
      where: 'vehicleId = ?2 AND isDeleted IS NOT 1',
      values: [vehicleId],
    });
    // The results are in the order of the days, so index 0 is the 1st of the month.
    return days.map((ridden, index) => ({ day: index + 1, ...ridden }));
  },

  /** What each vehicle drove on the days on which lessons or tests were held in it. */
  async loadMileageByTimeSpanAndVehiclesIfVehicleInUsedAtDate(
    this: Database,
    timeSpan: TimeSpan,
  ): Promise<MileageOfVehicleInUse[]> {
    // The distance is a subquery, not a join, so several lessons in a vehicle on one day do not
    // multiply its rides; grouping by day and vehicle then leaves one row. An empty list of days
    // yields no rows and needs no special case.
    const { rows } = await this.query(
      `SELECT day.value ->> 0, used.vehicleId, (
         SELECT ${KILOMETRES} FROM vehicleMileageEntries AS rides
         WHERE rides.vehicleId = used.vehicleId AND rides.date >= day.value ->> 0 AND rides.date < day.value ->> 1
           AND rides.isDeleted IS NOT 1)
       FROM json_each(?) AS day
       CROSS JOIN entries ON entries.start >= day.value ->> 0 AND entries.start < day.value ->> 1
         AND entries.status = 2 AND entries.isDeleted IS NOT 1
       JOIN studentEntries AS used ON used.entryId = entries.rowid AND used.vehicleId > 0
       GROUP BY day.key, used.vehicleId`,
      [JSON.stringify(daysOfSpan(timeSpan))],
    );
    // Kilometres are NULL for a vehicle that was used but has no ride that day, and they become 0
    // here.
    return rows.map(([date, vehicleId, kilometres]) => ({
      date: Number(date),
      vehicleId: Number(vehicleId),
      kilometres: Number(kilometres) || 0,
    }));
  },
};
