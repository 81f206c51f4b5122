/*
 * Reads and maintains the rides in vehicleMileageEntries: the last ride before a date, vehicles
 * that had lessons but no work ride, and the distances of a month or a time span. Dates are
 * seconds, and a day is a pair of its start and the start of what follows, so comparisons use >=
 * for the first and < for the second. Single rides are found by id in SQL and then loaded as
 * records through a narrowed configuration, while the summaries return plain objects. The reports
 * leave out deleted rides, whereas the repair of dates goes through the whole table.
 */
import type { TimeSpan } from '../../core/TimeSpan';
import type { LoadConfig } from '../../data/loadConfig';
import type { VehicleMileageEntry } from '../../model/VehicleMileageEntry';
import { fromSeconds, setTimeToMidnight, toSeconds } from '../../platform/DateUtils';
import type { RecordStore } from '../../platform/RecordStore';
import type { Database } from '../Database';
import { entriesWith, IS_DONE } from '../fragments';
import { among } from '../loads';
import { dayOf, daysOfMonth, daysOfSpan } from '../periods';

/**
 * Rides of one day share a date, so the date alone cannot tell which was last. The higher reading
 * decides, then the higher rowid: of 1000 to 1100 and 1100 to 1150 on the same day, the second is
 * chosen. The coalesce calls are needed because SQLite's max of two values is NULL if one of them
 * is.
 */
const LATEST_BEFORE = `
  SELECT rowid FROM vehicleMileageEntries WHERE vehicleId = ? AND date < ? AND isDeleted IS NOT 1
  ORDER BY date DESC, max(coalesce(startKm, 0), coalesce(endKm, 0)) DESC, rowid DESC LIMIT 1`;

/** Vehicles whose lessons took place on a day that has no work ride yet. */
const unreported = (which = '') => `
  SELECT studentEntries.vehicleId FROM ${entriesWith('lessons')}
  WHERE entries.start >= ?1 AND entries.start < ?2 AND ${IS_DONE} AND studentEntries.vehicleId > 0 ${which}
  EXCEPT
  SELECT vehicleId FROM vehicleMileageEntries WHERE date >= ?1 AND date < ?2 AND type = 0 AND isDeleted IS NOT 1`;

/**
 * The distance of one ride, not below 0. From 1000 to 1100 it is 100; a ride with start 1100 and
 * no end yet would give -1100 and counts as 0.
 */
const KILOMETRES = 'max(coalesce(endKm, 0) - coalesce(startKm, 0), 0)';

export interface DayOfMileage {
  /**
   * Counted from 1, as in a calendar.
   */
  day: number;
  startKm: number;
  endKm: number;
  /**
   * The sum over the rides, not endKm less startKm: rides of 1000 to 1100 and 1200 to 1250 give
   * 150, though the readings lie 250 apart.
   */
  kilometres: number;
}

export interface MileageOfVehicleInUse {
  /** The day's first second. */
  date: number;
  vehicleId: number;
  /**
   * 0 when the vehicle was used that day but no ride was entered.
   */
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
    // The values follow the question marks of the statement: vehicle first, then date. At most one
    // id comes back, and the configuration is applied afterwards, so if it rejects that ride the
    // store is empty and no earlier ride takes its place.
    const ids = await this.values(LATEST_BEFORE, [vehicleId, toSeconds(date)]);
    return this.loadVehicleMileageEntriesByConfig(among(config, ids));
  },

  async loadLastKmBeforeDateByVehicleId(
    this: Database,
    vehicleId: number,
    date: Date,
  ): Promise<VehicleMileageEntry | undefined> {
    // The two methods take date and vehicle in opposite order, so the arguments are swapped here.
    return (await this.loadLastMileageByVehicleId(date, vehicleId)).first();
  },

  /** A ride belongs to a day: dates that older versions stored with an hour go back to its midnight. */
  async repairMileageDates(this: Database): Promise<void> {
    const { rows } = await this.query('SELECT rowid, date FROM vehicleMileageEntries');
    await this.run(
      rows
        .map(([id, date]) => ({ id: id!, moment: fromSeconds(Number(date)) }))
        .filter(({ moment }) => moment.getHours())
        .map(({ id, moment }) => {
          // Changes the Date in place, so it must run before toSeconds reads the same object
          // below.
          setTimeToMidnight(moment);
          return {
            query: 'UPDATE vehicleMileageEntries SET date = ? WHERE rowid = ?',
            values: [toSeconds(moment), id],
          };
        }),
    );
  },

  getUnreportedWorkMileageVehicleIdsInDoneLessonsForDay(this: Database, day: Date): Promise<number[]> {
    // EXCEPT removes vehicles with a ride of type 0 that day and also drops duplicates, so a
    // vehicle with three lessons is listed once. The two values of dayOf fill ?1 and ?2, which
    // both halves of the statement share.
    return this.values(unreported(), dayOf(day));
  },

  /** The same for one student entry of the day: its vehicle's id, or none. */
  getUnreportedWorkMileageVehicleIdForDayByStudentEntryId(
    this: Database,
    day: Date,
    studentEntryId: number,
  ): Promise<number[]> {
    // The entry's id must come after the two bounds of the day, since the added condition refers
    // to it as ?3.
    return this.values(unreported('AND studentEntries.rowid = ?3'), [...dayOf(day), studentEntryId]);
  },

  async removeDailyMileageEntry(this: Database, ride: VehicleMileageEntry): Promise<void> {
    // The row stays in the table and is only marked; the reports skip it by their test on
    // isDeleted.
    ride.isDeleted = 1;
    await ride.save(this);
  },

  /** A vehicle's month, day by day. */
  async loadMonthlyMileageEntries(this: Database, month: Date, vehicleId: number): Promise<DayOfMileage[]> {
    const days = daysOfMonth(month);
    // One query covers the whole month, from the start of its first day to the end of its last,
    // and the rides are dealt out to their days in memory.
    const { rows } = await this.query(
      `SELECT date, startKm, endKm, ${KILOMETRES} FROM vehicleMileageEntries
       WHERE vehicleId = ? AND date >= ? AND date < ? AND isDeleted IS NOT 1`,
      [vehicleId, days.at(0)![0], days.at(-1)![1]],
    );
    // Going through the days and not the rides gives a day without rides its own line of zeros.
    // The indexes 1, 2 and 3 follow the columns of the SELECT. Without the check on length,
    // Math.min of nothing would be Infinity.
    return days.map(([from, to], index) => {
      const rides = (rows as number[][]).filter(([date]) => date! >= from && date! < to);
      return {
        day: index + 1,
        startKm: rides.length && Math.min(...rides.map((ride) => ride[1]!)),
        endKm: Math.max(0, ...rides.map((ride) => ride[2]!)),
        kilometres: rides.reduce((sum, ride) => sum + ride[3]!, 0),
      };
    });
  },

  /** What each vehicle drove on the days on which it was used for lessons or tests. */
  async loadMileageByTimeSpanAndVehiclesIfVehicleInUsedAtDate(
    this: Database,
    timeSpan: TimeSpan,
  ): Promise<MileageOfVehicleInUse[]> {
    const days = daysOfSpan(timeSpan);
    // Without a day there are no outer bounds to read, so the query below could not be given its
    // values.
    if (!days.length) return [];
    // DISTINCT reduces several lessons of a vehicle on one day to one row; otherwise two lessons
    // and a ride of 100 would add up to 200. The LEFT JOIN keeps vehicles that have no ride, and
    // coalesce turns their missing sum into 0. In SQLite, CROSS JOIN also fixes the order of the
    // loops: days, then entries, then student entries.
    const { rows } = await this.executeQuery(
      `WITH rides AS MATERIALIZED (
         SELECT vehicleId, date, ${KILOMETRES} AS kilometres FROM vehicleMileageEntries
         WHERE date >= ?2 AND date < ?3 AND isDeleted IS NOT 1
       ),
       used AS MATERIALIZED (
         SELECT DISTINCT day.value ->> 0 AS date, day.value ->> 1 AS until, vehicleId
         FROM json_each(?1) AS day
         CROSS JOIN entries ON entries.start >= day.value ->> 0 AND entries.start < day.value ->> 1 AND ${IS_DONE}
         CROSS JOIN studentEntries ON studentEntries.entryId = entries.rowid AND vehicleId > 0
       )
       SELECT used.date, used.vehicleId, coalesce(sum(rides.kilometres), 0) AS kilometres FROM used
       LEFT JOIN rides ON rides.vehicleId = used.vehicleId AND rides.date >= used.date AND rides.date < used.until
       GROUP BY used.date, used.vehicleId`,
      [JSON.stringify(days), days.at(0)![0], days.at(-1)![1]],
    );
    // The cast relies on the result columns being named date, vehicleId and kilometres, like the
    // fields of the interface.
    return rows as unknown as MileageOfVehicleInUse[];
  },
};
