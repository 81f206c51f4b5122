/*
 * Defines three assignment screens by handing `assignmentEditor` what differs between them: what
 * can be chosen, the link model, its two id fields, and how to load, save and name things. The
 * editor calls `describe` and `load` when it opens, then `load` again and `save` on confirming, so
 * these functions keep no state of their own.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { branchesManager } from '../../managers/BranchesManager';
import { teachersManager } from '../../managers/TeachersManager';
import { TeacherBranch } from '../../model/TeacherBranch';
import { VehicleBranch } from '../../model/VehicleBranch';
import { VehicleTeacher } from '../../model/VehicleTeacher';
import { teachers, vehicles } from '../../ui/selections';
import { assignmentEditor } from './assignmentEditor';

/**
 * A teacher who isn't found gives an empty name, and the title then consists of its fixed words.
 * The same holds for branches below.
 */
const nameOfTeacher = async (id: number) =>
  (await teachersManager.loadTeacherByIdAndConfig(id, { associations: { person: {} } }))?.getFormattedName() ?? '';
const nameOfBranch = async (id: number) => (await branchesManager.loadBranchById(id))?.name ?? '';

/** The vehicles that a teacher may teach on. */
export const VehiclesOfTeacher = assignmentEditor('vehicles-of-teacher', {
  selection: vehicles,
  link: VehicleTeacher,
  assigned: 'vehicleId',
  owner: 'teacherId',
  // Wrapped in a function, as the bare method would lose its `this`.
  load: (config) => teachersManager.loadVehiclesTeacherByConfig(config),
  save: (links) => teachersManager.saveVehiclesTeacher(links),
  title: 'הגדר רכבים למורה',
  describe: async (id) => `רכבים ל${await nameOfTeacher(id)}`,
  edited: controllerEvents.VehiclesTeacherEdited,
});

/**
 * Here the branch owns the link and the vehicle is what gets ticked.
 */
export const VehiclesOfBranch = assignmentEditor('vehicles-of-branch', {
  selection: vehicles,
  link: VehicleBranch,
  assigned: 'vehicleId',
  owner: 'branchId',
  load: (config) => branchesManager.loadVehiclesBranchByConfig(config),
  save: (links) => branchesManager.saveVehiclesBranches(links),
  title: 'הגדר רכבים לסניף',
  // For the branch חיפה this gives "רכבים לסניף חיפה".
  describe: async (id) => `רכבים לסניף ${await nameOfBranch(id)}`,
  edited: controllerEvents.VehiclesBranchEdited,
});

/**
 * `teacherId` is the assigned side here but the owner in `VehiclesOfTeacher`. Swapping the two
 * fields would load and write links by the wrong id.
 */
export const TeachersOfBranch = assignmentEditor('teachers-of-branch', {
  selection: teachers,
  link: TeacherBranch,
  assigned: 'teacherId',
  owner: 'branchId',
  load: (config) => branchesManager.loadTeachersBranchByConfig(config),
  save: (links) => branchesManager.saveTeachersBranches(links),
  title: 'הגדר מורים לסניף',
  describe: async (id) => `מורים בסניף ${await nameOfBranch(id)}`,
  edited: controllerEvents.TeachersBranchEdited,
});
