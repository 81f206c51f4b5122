/*
 * Makes the two vacation screens, one for teachers and one for vehicles, from the same factory.
 * They differ only in what is passed here: title, record class, owner field, the manager's load
 * and save, and the event sent after saving.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { vacationsManager } from '../../managers/VacationsManager';
import { TeacherVacation } from '../../model/TeacherVacation';
import { VehicleVacation } from '../../model/VehicleVacation';
import { vacationsScreen } from './vacationsScreen';

export const TeacherVacations = vacationsScreen('teacher-vacations', {
  title: 'חופשות המורה',
  vacation: TeacherVacation,
  owner: 'teacherId',
  // Wrapped in a function so that the method is called on the manager and keeps its this.
  load: (config) => vacationsManager.loadTeacherVacations(config),
  save: (vacations) => vacationsManager.saveTeacherVacation(vacations),
  edited: controllerEvents.TeacherVacationsEdited,
});

export const VehicleVacations = vacationsScreen('vehicle-vacations', {
  title: 'השבתת רכב',
  vacation: VehicleVacation,
  owner: 'vehicleId',
  load: (config) => vacationsManager.loadVehicleVacations(config),
  save: (vacations) => vacationsManager.saveVehicleVacations(vacations),
  edited: controllerEvents.VehicleVacationsEdited,
});
