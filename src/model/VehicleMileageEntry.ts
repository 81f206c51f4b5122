/*
 * Records a vehicle's mileage from a start to an end reading, with a date, type and comment.
 */
import { hasOne } from '../data/associations';
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import { presence } from '../data/validation';
import { Vehicle } from './Vehicle';

export class VehicleMileageEntry extends record('VehicleMileageEntry', 'vehicleMileageEntries', {
  type: int(),
  startKm: int(),
  endKm: int(),
  date: int(),
  comment: text(),
  vehicleId: int(),
  isDeleted: int(),
}) {
  /**
   * The end reading and the comment are not required, so an entry can be saved with just its
   * start.
   */
  static readonly validations = [presence('type'), presence('startKm'), presence('date'), presence('vehicleId')];

  static readonly associations = {
    vehicle: hasOne(() => Vehicle, 'vehicleId', { shared: true }),
  };
  declare vehicle?: Vehicle;
}
