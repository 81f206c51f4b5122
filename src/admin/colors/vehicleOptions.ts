import type { Vehicle } from '../../model/Vehicle';
import { vehicles } from '../../ui/selections';

/** Vehicles that a rule may be for; those out of use look it. */
export const vehicleOptions = (records: Iterable<Vehicle>) =>
  Array.from(records, (vehicle) => ({
    text: vehicles.labelFn(vehicle),
    value: vehicle.id,
    class: vehicles.labelClsFn(vehicle),
  }));
