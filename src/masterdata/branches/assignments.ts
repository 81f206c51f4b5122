import { controllerEvents } from '../../core/events/controllerEvents';
import { branchesManager } from '../../managers/BranchesManager';
import { teachersManager } from '../../managers/TeachersManager';
import type { Teacher } from '../../model/Teacher';
import { TeacherBranch } from '../../model/TeacherBranch';
import type { Vehicle } from '../../model/Vehicle';
import { VehicleBranch } from '../../model/VehicleBranch';
import { VehicleTeacher } from '../../model/VehicleTeacher';
import type { RecordStore } from '../../platform/RecordStore';
import { teachers, vehicles } from '../../ui/selections';
import { AssignmentEditor } from './AssignmentEditor';

const nameOfBranch = async (id: number) => (await branchesManager.loadBranchById(id))?.name ?? '';

/** The vehicles that a teacher may teach on. */
export class VehiclesOfTeacher extends AssignmentEditor<Vehicle, VehicleTeacher> {
  static override readonly tag: string = 'vehicles-of-teacher';
  protected override readonly heading = 'הגדר רכבים למורה';

  protected override readonly selection = vehicles;
  protected override readonly assigned = 'vehicleId';
  protected override readonly edited = controllerEvents.VehiclesTeacherEdited;

  protected override async describe() {
    const teacher = await teachersManager.loadTeacherByIdAndConfig(this.recordId, { associations: { person: {} } });
    return `רכבים ל${teacher?.getFormattedName() ?? ''}`;
  }
  protected override loadLinks() {
    const conditions = { teacherId: { equals: this.recordId } };
    return teachersManager.loadVehiclesTeacherByConfig({ fields: { conditions } });
  }
  protected override makeLink(vehicleId: number) {
    return new VehicleTeacher({ vehicleId, teacherId: this.recordId });
  }
  protected override saveLinks(links: RecordStore<VehicleTeacher>) {
    return teachersManager.saveVehiclesTeacher(links);
  }
}

export class VehiclesOfBranch extends AssignmentEditor<Vehicle, VehicleBranch> {
  static override readonly tag: string = 'vehicles-of-branch';
  protected override readonly heading = 'הגדר רכבים לסניף';

  protected override readonly selection = vehicles;
  protected override readonly assigned = 'vehicleId';
  protected override readonly edited = controllerEvents.VehiclesBranchEdited;

  protected override async describe() {
    return `רכבים לסניף ${await nameOfBranch(this.recordId)}`;
  }
  protected override loadLinks() {
    const conditions = { branchId: { equals: this.recordId } };
    return branchesManager.loadVehiclesBranchByConfig({ fields: { conditions } });
  }
  protected override makeLink(vehicleId: number) {
    return new VehicleBranch({ vehicleId, branchId: this.recordId });
  }
  protected override saveLinks(links: RecordStore<VehicleBranch>) {
    return branchesManager.saveVehiclesBranches(links);
  }
}

export class TeachersOfBranch extends AssignmentEditor<Teacher, TeacherBranch> {
  static override readonly tag: string = 'teachers-of-branch';
  protected override readonly heading = 'הגדר מורים לסניף';

  protected override readonly selection = teachers;
  protected override readonly assigned = 'teacherId';
  protected override readonly edited = controllerEvents.TeachersBranchEdited;

  protected override async describe() {
    return `מורים בסניף ${await nameOfBranch(this.recordId)}`;
  }
  protected override loadLinks() {
    const conditions = { branchId: { equals: this.recordId } };
    return branchesManager.loadTeachersBranchByConfig({ fields: { conditions } });
  }
  protected override makeLink(teacherId: number) {
    return new TeacherBranch({ teacherId, branchId: this.recordId });
  }
  protected override saveLinks(links: RecordStore<TeacherBranch>) {
    return branchesManager.saveTeachersBranches(links);
  }
}
