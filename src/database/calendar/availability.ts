import { toSeconds } from '../../platform/DateUtils';
import type { Database } from '../Database';

/**
 * Entries that are booked or took place, and share more than their edge with the period. What ends after now is little,
 * what began before it much, and a vehicle has entries of years: the signs say which indexes not to use.
 */
const OVERLAPS = '+start < ?2 AND finish > ?3 AND status IN (1, 2) AND isDeleted IS NOT 1';

const OF_STUDENTS = (column: 'teacherId' | 'vehicleId') => `
  SELECT 1 FROM entries CROSS JOIN studentEntries ON studentEntries.entryId = entries.rowid
  WHERE ${OVERLAPS} AND +studentEntries.${column} = ?1
    AND NOT EXISTS (SELECT 1 FROM charges WHERE charges.studentEntryId = studentEntries.rowid)`;

const OF_TEACHER = (table: 'meetings' | 'lectures') => `
  SELECT 1 FROM entries CROSS JOIN ${table} ON ${table}.entryId = entries.rowid
  WHERE ${OVERLAPS} AND ${table}.teacherId = ?1`;

const TEACHER_OCCUPIED = `SELECT EXISTS (
  ${OF_STUDENTS('teacherId')} UNION ALL ${OF_TEACHER('meetings')} UNION ALL ${OF_TEACHER('lectures')})`;

const VEHICLE_OCCUPIED = `SELECT EXISTS (${OF_STUDENTS('vehicleId')})`;

const VACATIONS = (table: string, column: string) => `
  SELECT coalesce(comment, '') FROM ${table}
  WHERE ${column} = ?1 AND vacationFrom < ?2 AND vacationTo > ?3 AND isDeleted IS NOT 1 ORDER BY vacationFrom`;

/** Without a teacher or vehicle, the 0 must not meet that of other entries without one. */
const within = (id: number, from: Date, to: Date) => [id || null, toSeconds(to), toSeconds(from)];

export const availability = {
  async isTeacherOccupied(this: Database, teacherId: number, from: Date, to: Date): Promise<boolean> {
    return (await this.number(TEACHER_OCCUPIED, within(teacherId, from, to))) > 0;
  },

  async isVehicleOccupied(this: Database, vehicleId: number, from: Date, to: Date): Promise<boolean> {
    return (await this.number(VEHICLE_OCCUPIED, within(vehicleId, from, to))) > 0;
  },

  /** The comments of the teacher's vacations in the period; none when the teacher is there. */
  isTeacherOnVacation(this: Database, teacherId: number, from: Date, to: Date): Promise<string[]> {
    return this.values<string>(VACATIONS('teachersVacations', 'teacherId'), within(teacherId, from, to));
  },

  isVehicleOnVacation(this: Database, vehicleId: number, from: Date, to: Date): Promise<string[]> {
    return this.values<string>(VACATIONS('vehiclesVacations', 'vehicleId'), within(vehicleId, from, to));
  },
};
