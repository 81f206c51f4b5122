import type { VehicleMileageEntry } from '../../model/VehicleMileageEntry';
import { RecordStore } from '../../platform/RecordStore';
import type { Database } from '../Database';
import { allOf, type Records } from '../saving';

const RIDE_BEFORE = `
  SELECT rowid, endKm FROM vehicleMileageEntries
  WHERE vehicleId = ? AND (date, rowid) < (?, ?) AND isDeleted IS NOT 1
  ORDER BY date DESC, rowid DESC LIMIT 1`;

export const savingMileage = {
  /**
   * Keeps the vehicle's readings in step: a ride without a first reading begins where the one before it ended, and a
   * ride that was left open ends where this one begins, unless that lies before its own beginning.
   */
  saveDailyMileageEntry(this: Database, ride: VehicleMileageEntry): Promise<VehicleMileageEntry> {
    return this.transaction(async (db) => {
      await ride.save(db);
      if (ride.isDeleted) return ride;
      const { rows } = await db.query(RIDE_BEFORE, [ride.vehicleId, ride.date, ride.id]);
      const [before = 0, lastKm = 0] = (rows[0] ?? []).map(Number);
      if (!ride.startKm) {
        ride.startKm = lastKm > 0 ? lastKm : ride.endKm;
        await ride.save(db);
      }
      if (before && lastKm <= 0 && ride.startKm > 0) {
        const close = 'UPDATE vehicleMileageEntries SET endKm = ?1 WHERE rowid = ?2 AND coalesce(startKm, 0) <= ?1';
        await db.query(close, [ride.startKm, before]);
      }
      return ride;
    });
  },

  /** Saves the rides in their order, and leaves only those visible that are not deleted. */
  async saveDailyMileageEntries(this: Database, rides: Records<VehicleMileageEntry>): Promise<void> {
    await this.transaction(async (db) => {
      for (const ride of allOf(rides)) await db.saveDailyMileageEntry(ride);
    });
    if (rides instanceof RecordStore) rides.filterBy(({ isDeleted }) => !isDeleted);
  },
};
