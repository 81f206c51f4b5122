import { controllerEvents } from '../../core/events/controllerEvents';
import { teachersManager } from '../../managers/TeachersManager';
import { vehiclesManager } from '../../managers/VehiclesManager';
import { ask } from '../../ui/ask';

/**
 * A teacher on their own uses every vehicle. As soon as there are several, each uses those assigned to them: asks for
 * the vehicles of all who have none.
 */
export async function assignMissingVehicles(): Promise<void> {
  const teachers = await teachersManager.loadActiveTeachers();
  if (teachers.getCount() < 2 || !vehiclesManager.getNumberOfActiveVehicles()) return;
  const { records } = await teachersManager.loadVehiclesTeacherByConfig();
  const usable = records.filter(({ vehicleId }) => vehiclesManager.getVehicleById(vehicleId));
  // The one who has just come is first.
  for (const { id: teacherId } of teachers.records.toReversed()) {
    if (usable.some((link) => link.teacherId === teacherId)) continue;
    await ask(null, new controllerEvents.VehiclesTeacherEditRequested({ teacherId }));
  }
}
