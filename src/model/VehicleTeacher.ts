/*
 * Joins vehicles to teachers, one row per pair of ids with its own deletion mark, so either side
 * can be linked to several of the other.
 */
import { belongsTo } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { Teacher } from './Teacher';
import { Vehicle } from './Vehicle';

export class VehicleTeacher extends record('VehicleTeacher', 'vehiclesTeachers', {
  vehicleId: int(),
  teacherId: int(),
  isDeleted: int(),
}) {
  static readonly associations = {
    vehicle: belongsTo(() => Vehicle, 'vehicleId'),
    teacher: belongsTo(() => Teacher, 'teacherId'),
  };
  declare vehicle?: Vehicle;
  declare teacher?: Teacher;
}
