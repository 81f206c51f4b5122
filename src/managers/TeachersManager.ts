/*
 * Keeps a store of the active teachers with their persons, from which names, counts and select
 * fields are served without a query. Preparing fills it; saving or deleting a teacher writes to
 * the database and then brings that one teacher in the store in step. When this happens inside a
 * transaction that is undone, the store goes back as well. The prompt for a teacher reads from the
 * database instead of the store.
 */
import { getDataForSelectFromStore, type SelectOption } from '../core/selectOptions';
import { provide } from '../core/services';
import type { LoadConfig } from '../data/loadConfig';
import type { TeachersForRecords } from '../model/services';
import type { Teacher } from '../model/Teacher';
import type { TeacherSignature } from '../model/TeacherSignature';
import type { VehicleTeacher } from '../model/VehicleTeacher';
import { RecordStore } from '../platform/RecordStore';
import { chooseFromList } from '../platform/ui/pickers/chooseOption';
import { forwarding } from './forwarding';
import { type Joining, Manager } from './Manager';
import { patchStore } from './patchStore';

/**
 * Serves for the whole list and for a single id alike. A teacher who is not active is therefore
 * not found by id either, and #refresh relies on that.
 */
const ACTIVE: LoadConfig<typeof Teacher> = {
  associations: { person: {} },
  fields: { conditions: { isActive: { equals: 1 } } },
};

const nameOf = (teacher: Teacher) => teacher.getFormattedName();

/** Keeps the active teachers at hand, so that items and documents show their names at once. */
export class TeachersManager
  extends forwarding(
    Manager,
    'countTeachers',
    'isTeacherOccupied',
    'isTeacherOnVacation',
    'isTeacherPermittedOnVehicle',
    'loadDefaultTeacherId',
    'loadFirstTeacherIdNum',
    'loadFirstTeacherIdNumAndName',
    'loadTeacherByIdAndConfig',
    'loadTeacherSignatureByStudentFileId',
    'loadTeacherSignaturesByConfig',
    'loadTeachersByConfig',
    'loadVehiclesTeacherByConfig',
    'saveTeacherBranch',
  )
  implements TeachersForRecords
{
  readonly #activeTeachers = new RecordStore<Teacher>();

  protected override async prepare(): Promise<void> {
    // Fills the existing store instead of replacing it, as the field is readonly.
    this.#activeTeachers.setRecords(await this.loadActiveTeachers());
  }

  getNumberOfActiveTeachers(): number {
    return this.#activeTeachers.getCount();
  }

  /** Nothing for a teacher who is no longer active. */
  loadActiveTeacherById(teacherId: number): Teacher | undefined {
    return this.#activeTeachers.getById(teacherId);
  }

  /** As they are stored now. */
  loadActiveTeachers(): Promise<RecordStore<Teacher>> {
    return this.loadTeachersByConfig(ACTIVE);
  }

  async saveTeacher(teacher: Teacher, { db = this.db }: Joining = {}): Promise<Teacher> {
    const saved = await db.saveTeacher(teacher);
    // Must use the same `db` as the save: within a transaction, another one might not see the
    // teacher yet.
    await this.#refresh(saved.id, db);
    return saved;
  }

  async deleteTeacher(teacherId: number): Promise<void> {
    await this.db.deleteTeacher(teacherId);
    await this.#refresh(teacherId);
  }

  async #refresh(teacherId: number, db = this.db): Promise<void> {
    const before = this.#activeTeachers.getById(teacherId);
    // For a teacher who was deleted or is no longer active the load finds nothing, and the entry
    // is taken out of the store.
    patchStore(this.#activeTeachers, teacherId, await db.loadTeacherByIdAndConfig(teacherId, ACTIVE));
    // On an undo the earlier record returns. For a newly added teacher `before` is undefined, so
    // the undo removes the entry again.
    db.onUndo(() => patchStore(this.#activeTeachers, teacherId, before));
  }

  async loadTeachersForSelectField(): Promise<SelectOption<number | ''>[]> {
    // The choice of no teacher has an empty text as its value, while the others have numeric ids.
    return [{ text: '(ללא)', value: '' }, ...getDataForSelectFromStore(this.#activeTeachers, nameOf)];
  }

  async loadTeachersForPicker(): Promise<SelectOption<Teacher>[]> {
    return [...this.#activeTeachers].map((teacher) => ({ text: nameOf(teacher), value: teacher }));
  }

  /** Nothing when none was chosen. */
  async promptUserToSelectActiveTeacher(selectedId?: number): Promise<number | undefined> {
    const teachers = getDataForSelectFromStore(await this.loadActiveTeachers(), nameOf);
    // Without active teachers no list is opened, and the answer is the same as when none was
    // chosen.
    return teachers.length ? chooseFromList(teachers, { title: 'בחר מורה', selected: selectedId }) : undefined;
  }

  saveVehiclesTeacher(permissions: RecordStore<VehicleTeacher>): Promise<void> {
    return this.db.saveStore(permissions.allRecords);
  }

  saveTeacherSignature(signature: TeacherSignature): Promise<TeacherSignature> {
    return this.db.saveStudentFileSignature(signature);
  }
}

/**
 * Until prepare has run, the store is empty: the count is 0 and no teacher is found by id.
 */
export const teachersManager = provide('TeachersManager', new TeachersManager());
