import { declareEvents, event } from './event';

/** What the database announces, much of it noticed by its own triggers. */
export const dataEvents = declareEvents('Tamrix.data.event', {
  DatabaseReady: event(),
  StudentChangedActiveState: event<{ studentId: number }>({ id: 'data_evtStudentChangedActiveState' }),
  VehicleChangedActiveState: event<{ vehicleId: number }>({ id: 'data_evtVehicleChangedActiveState' }),
  VehicleCreated: event<{ vehicleId: number }>({ id: 'data_evtVehicleCreated' }),
  VehicleDeleted: event<{ vehicleId: number }>({ id: 'data_evtVehicleDeleted' }),
});
