import { StudentListColorRule } from '../model/StudentListColorRule';
import type { RecordStore } from '../platform/RecordStore';
import type { Database } from './Database';

export const colorRules = {
  /** The rules for all vehicles and for each of them, or only for those in use. */
  async loadStudentListColorRules(
    this: Database,
    onlyActiveVehicles: boolean,
  ): Promise<RecordStore<StudentListColorRule>> {
    const ids = await this.values(
      `SELECT rules.rowid FROM studentListColorRule AS rules LEFT JOIN vehicles ON vehicles.rowid = rules.vehicleId
       WHERE NOT ? OR coalesce(rules.vehicleId, 0) = 0 OR vehicles.active = 1`,
      [onlyActiveVehicles],
    );
    return this.loadRecordsByConfig(StudentListColorRule, { fields: { conditions: { id: { containedIn: ids } } } });
  },
};
