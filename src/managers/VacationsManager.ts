/*
 * Offers the vacation loads and saves named below on one shared manager, adding no logic of its
 * own.
 */
import { forwarding } from './forwarding';
import { Manager } from './Manager';

/** When teachers and vehicles are away. */
export class VacationsManager extends forwarding(
  Manager,
  'loadTeacherVacations',
  'loadVehicleVacations',
  'saveTeacherVacation',
  'saveVehicleVacations',
) {}

export const vacationsManager = new VacationsManager();
