/*
 * Defines a branch, active by default, and its links to teachers and vehicles. Both go through
 * linking records that carry the branchId, so the two stores hold those links, not the teachers or
 * vehicles themselves.
 */
import { hasMany } from '../data/associations';
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import type { RecordStore } from '../platform/RecordStore';
import { TeacherBranch } from './TeacherBranch';
import { VehicleBranch } from './VehicleBranch';

export class Branch extends record('Branch', 'branches', {
  name: text(),
  isActive: int(1),
}) {
  static readonly associations = {
    teacherBranch: hasMany(() => TeacherBranch, 'branchId', { property: 'branchTeachers' }),
    vehicleBranch: hasMany(() => VehicleBranch, 'branchId', { property: 'branchVehicles' }),
  };
  declare branchTeachers: RecordStore<TeacherBranch>;
  declare branchVehicles: RecordStore<VehicleBranch>;
}
