import type { TeacherBranch } from '../model/TeacherBranch';
import type { VehicleBranch } from '../model/VehicleBranch';
import type { RecordStore } from '../platform/RecordStore';
import { forwarding } from './forwarding';
import { Manager } from './Manager';
import { vehiclesManager } from './VehiclesManager';

/** The school's branches, and which vehicles and teachers belong to them. */
export class BranchesManager extends forwarding(
  Manager,
  'loadBranchById',
  'loadBranches',
  'loadTeachersBranchByConfig',
  'loadVehiclesBranchByConfig',
  'saveBranch',
) {
  async saveVehiclesBranches(links: RecordStore<VehicleBranch>): Promise<void> {
    await this.db.saveStore(links);
    // The vehicles at hand bring their branches along.
    await vehiclesManager.initActiveVehicles();
  }

  saveTeachersBranches(links: RecordStore<TeacherBranch>): Promise<void> {
    return this.db.saveStore(links);
  }
}

export const branchesManager = new BranchesManager();
