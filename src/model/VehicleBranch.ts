/*
 * Joins vehicles to branches, one row per pair of ids with its own deletion mark, so that a
 * vehicle can belong to several branches and a branch can have several vehicles.
 */
import { belongsTo } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { Branch } from './Branch';
import { Vehicle } from './Vehicle';

export class VehicleBranch extends record('VehicleBranch', 'vehiclesBranches', {
  vehicleId: int(),
  branchId: int(),
  isDeleted: int(),
}) {
  static readonly associations = {
    vehicle: belongsTo(() => Vehicle, 'vehicleId', { dataName: 'vehicle' }),
    branch: belongsTo(() => Branch, 'branchId', { dataName: 'branch' }),
  };
  declare vehicle?: Vehicle;
  declare branch?: Branch;
}
