import { controllerEvents } from '../../core/events/controllerEvents';
import { teachersManager } from '../../managers/TeachersManager';
import { vehiclesManager } from '../../managers/VehiclesManager';
import { VehicleTeacher } from '../../model/VehicleTeacher';
import { RecordStore } from '../../platform/RecordStore';
import { ask } from '../../ui/ask';

/**
 * A teacher on their own uses every vehicle. As soon as there are several, each uses those assigned to them: who taught
 * alone until now keeps them all, and the user is asked for those of all others who have none.
 */
export async function assignMissingVehicles(): Promise<void> {
  const teachers = await teachersManager.loadActiveTeachers();
  const vehicles = vehiclesManager.getActiveVehicles().records;
  if (teachers.getCount() < 2 || !vehicles.length) return;
  const { records: links } = await teachersManager.loadVehiclesTeacherByConfig();
  const equipped = new Set(
    links.filter((link) => vehiclesManager.getVehicleById(link.vehicleId)).map((link) => link.teacherId),
  );
  if (!equipped.size) {
    const { id: teacherId } = teachers.records[0]!;
    const kept = vehicles.map(({ id: vehicleId }) => new VehicleTeacher({ teacherId, vehicleId }));
    await teachersManager.saveVehiclesTeacher(new RecordStore(kept));
    equipped.add(teacherId);
  }
  // The one who has just come is first.
  for (const { id: teacherId } of teachers.records.toReversed()) {
    if (!equipped.has(teacherId)) await ask(null, new controllerEvents.VehiclesTeacherEditRequested({ teacherId }));
  }
}
