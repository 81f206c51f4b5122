/*
 * Lists the branches and offers three actions on each: assigning teachers, assigning vehicles, and
 * switching it in or out of use. The two assignments are only requested here, by events that carry
 * the branch's id; the switch is stored through the manager. Loading, filtering and the menu's
 * handling are left to `ListScreen`.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { branchesManager } from '../../managers/BranchesManager';
import type { Branch } from '../../model/Branch';
import { ActionSheet } from '../../platform/ui';
import { ListScreen } from '../../ui/ListScreen';
import { activityColumn } from '../../ui/people';

const { TeachersBranchesEditRequested, VehiclesBranchesEditRequested } = controllerEvents;

/** The branches that the school has, and who and what belongs to each. */
export class BranchesList extends ListScreen<Branch> {
  static override readonly tag: string = 'branches-list';

  protected override readonly columns = [{ title: 'שם', width: '80%', field: 'name' as const }, activityColumn('20%')];

  protected override readonly menu = ActionSheet;

  protected override build(): void {
    this.title = 'סניפים';
    super.build();
  }

  protected override load() {
    // Branches in use come first, as 1 sorts before 0 in descending order, and each group goes by
    // name.
    return branchesManager.loadBranches({ fields: { order: [{ isActive: 'desc' }, { name: 'asc' }] } });
  }

  protected override isActive({ isActive }: Branch) {
    return isActive === 1;
  }

  /**
   * Called with the branch that the menu is for. `activation` gets the way to store it as a
   * function, so the base class needn't know the manager.
   */
  protected override actions(branch: Branch) {
    const { id: branchId } = branch;
    return [
      {
        text: 'שייך מורים',
        icon: 'Classroom',
        tap: () => this.fire(new TeachersBranchesEditRequested({ branchId })),
      },
      { text: 'שייך רכבים', icon: 'Car', tap: () => this.fire(new VehiclesBranchesEditRequested({ branchId })) },
      this.activation(branch, (changed) => branchesManager.saveBranch(changed)),
    ];
  }
}
