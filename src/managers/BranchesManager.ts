import type { TeacherBranch } from '../model/TeacherBranch';
import type { VehicleBranch } from '../model/VehicleBranch';
import type { RecordStore } from '../platform/RecordStore';
import { forwarding } from './forwarding';
import { Manager } from './Manager';

/** The school's branches, and which vehicles and teachers belong to them. */
export class BranchesManager extends forwarding(
  Manager,
  'loadBranchById',
  'loadBranches',
  'loadTeachersBranchByConfig',
  'loadVehiclesBranchByConfig',
  'saveBranch',
) {
  saveVehiclesBranches(links: RecordStore<VehicleBranch>): Promise<void> {
    return this.db.saveStore(links);
  }

  saveTeachersBranches(links: RecordStore<TeacherBranch>): Promise<void> {
    return this.db.saveStore(links);
  }
}

export const branchesManager = new BranchesManager();
