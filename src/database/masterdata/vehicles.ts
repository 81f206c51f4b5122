/*
 * Answers which vehicles a teacher may use and which student files are assigned to a vehicle.
 * Permissions are rows in vehiclesTeachers that are not marked deleted; their vehicle ids narrow
 * the caller's configuration, so its own conditions still apply. The list of files comes from one
 * statement and is returned as plain objects, not as records.
 */
import type { LoadConfig } from '../../data/loadConfig';
import type { Teacher } from '../../model/Teacher';
import type { Vehicle } from '../../model/Vehicle';
import type { RecordStore } from '../../platform/RecordStore';
import type { Database } from '../Database';
import { IS_DONE, PASSED } from '../fragments';
import { among } from '../loads';

export interface FileOfVehicle {
  firstName: string;
  lastName: string;
  isActive: boolean;
  studentFileId: number;
  /** Whether the driving test was passed. */
  successfulTest: boolean;
}

/**
 * EXISTS gives 1 or 0 for a file however many tests it has, so a file with two passed tests is
 * still one row. The test must be passed and its entry done.
 */
const FILES_OF_VEHICLE = `
  SELECT people.firstName, people.lastName, studentFiles.active, studentFiles.rowid, EXISTS (
    SELECT 1 FROM studentEntries
    CROSS JOIN tests ON tests.studentEntryId = studentEntries.rowid AND ${PASSED}
    CROSS JOIN entries ON entries.rowid = studentEntries.entryId AND ${IS_DONE}
    WHERE studentEntries.studentFileId = studentFiles.rowid)
  FROM studentFiles
  JOIN students ON students.rowid = studentFiles.studentId AND students.isDeleted IS NOT 1
  JOIN people ON people.rowid = students.personId
  WHERE studentFiles.defaultVehicleId = ? AND studentFiles.isDeleted IS NOT 1
  ORDER BY people.firstName, people.lastName`;

export const vehicles = {
  /** The vehicles that a teacher may use. */
  async loadVehiclesByTeacherIdAndConfig(
    this: Database,
    teacherId: number,
    config: LoadConfig<typeof Vehicle> = {},
  ): Promise<RecordStore<Vehicle>> {
    // A permission says nothing about whether the vehicle is in use: inactive ones are included
    // unless the configuration excludes them.
    const ids = await this.values('SELECT vehicleId FROM vehiclesTeachers WHERE teacherId = ? AND isDeleted IS NOT 1', [
      teacherId,
    ]);
    return this.loadVehiclesByConfig(among(config, ids));
  },

  loadVehiclesByConfigWithPermittedTeacher(
    this: Database,
    teacher: Teacher,
    config?: LoadConfig<typeof Vehicle>,
  ): Promise<RecordStore<Vehicle>> {
    return this.loadVehiclesByTeacherIdAndConfig(teacher.id, config);
  },

  async isTeacherPermittedOnVehicle(this: Database, teacherId: number, vehicleId: number): Promise<boolean> {
    const statement = `SELECT count(*) FROM vehiclesTeachers
      WHERE teacherId = ? AND vehicleId = ? AND isDeleted IS NOT 1`;
    // Counting makes duplicate permission rows harmless, since one is enough.
    return (await this.number(statement, [teacherId, vehicleId])) > 0;
  },

  /** The first vehicle in use; 0 when there is none. */
  loadDefaultVehicleId(this: Database): Promise<number> {
    return this.number('SELECT min(rowid) FROM vehicles WHERE active = 1 AND isDeleted IS NOT 1');
  },

  async loadStudentFilesAssignedToVehicle(this: Database, vehicleId: number): Promise<FileOfVehicle[]> {
    const { rows } = await this.query(FILES_OF_VEHICLE, [vehicleId]);
    // The names are matched by position, so they must keep the order of the SELECT. Missing names
    // become empty texts, and a NULL in active counts as inactive.
    return rows.map(([firstName, lastName, active, studentFileId, passed]) => ({
      firstName: String(firstName ?? ''),
      lastName: String(lastName ?? ''),
      isActive: active === 1,
      studentFileId: Number(studentFileId),
      successfulTest: passed === 1,
    }));
  },
};
