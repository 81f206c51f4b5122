/*
 * Records a period, from `vacationFrom` to `vacationTo`, that belongs to one vehicle, with a
 * comment and a deletion mark of its own.
 */
import { hasOne } from '../data/associations';
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import { Vehicle } from './Vehicle';

export class VehicleVacation extends record('VehicleVacation', 'vehiclesVacations', {
  vehicleId: int(),
  vacationFrom: int(),
  vacationTo: int(),
  comment: text(),
  isDeleted: int(),
}) {
  static readonly associations = {
    vehicle: hasOne(() => Vehicle, 'vehicleId', { dataName: 'vehicle', shared: true }),
  };
  declare vehicle?: Vehicle;
}
