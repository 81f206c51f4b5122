/*
 * Keeps the active students in one store, which prepare loads from the database, and builds the
 * picker's options from that store. The getters read this memory and answer at once. A save goes
 * to the database first, then patches the store and builds the options anew, so lists and lookups
 * stay in step. The options for select fields bypass the store and are loaded afresh on each call.
 */
import { getDataForSelectFromStore, type SelectOption } from '../core/selectOptions';
import type { OtherStudent } from '../model/OtherStudent';
import { RecordStore } from '../platform/RecordStore';
import { forwarding } from './forwarding';
import { Manager } from './Manager';
import { patchStore } from './patchStore';

const ACTIVE = { associations: { person: {} }, fields: { conditions: { isActive: { equals: 1 } } } } as const;
const nameOf = (student: OtherStudent) => student.getFormattedName();

/** The students of other schools for whom this school books tests. */
export class OtherStudentsManager extends forwarding(
  Manager,
  'loadOtherStudentByIdAndConfig',
  'loadOtherStudentsByConfig',
) {
  #active = new RecordStore<OtherStudent>();
  #options: SelectOption<OtherStudent | 0>[] = [];

  protected override async prepare(): Promise<void> {
    this.#active = await this.db.loadOtherStudentsByConfig(ACTIVE);
    this.#listOptions('ללא תלמיד');
  }

  #listOptions(none: string): void {
    this.#options = [{ text: none, value: 0 }, ...getDataForSelectFromStore(this.#active, nameOf, true)];
  }

  /** The active ones. */
  getOtherStudents(): RecordStore<OtherStudent> {
    return this.#active;
  }

  getOtherStudentsForPicker(): readonly SelectOption<OtherStudent | 0>[] {
    return this.#options;
  }

  getOtherStudentById(id: number): OtherStudent | undefined {
    return this.#active.getById(id);
  }

  getOtherStudentByName(formattedName: string): OtherStudent | undefined {
    // Compares the same formatted text that the options show; of two students with equal names,
    // the first in the store is found.
    return this.#active.records.find((student) => nameOf(student) === formattedName);
  }

  /** The professional who teaches a student at the other school. */
  getTeacherOtherStudentIdByOtherStudentId(id: number): number | undefined {
    return this.getOtherStudentById(id)?.teacherOtherStudentId;
  }

  async saveOtherStudent(otherStudent: OtherStudent): Promise<OtherStudent> {
    const saved = await this.db.saveOtherStudent(otherStudent);
    // An inactive student is handed on as undefined, since the store is meant for active ones.
    patchStore(this.#active, saved.id, saved.isActive ? saved : undefined);
    this.#listOptions('ללא');
    return saved;
  }

  async loadOtherStudentsForSelectField(): Promise<SelectOption<number | ''>[]> {
    const active = await this.db.loadOtherStudentsByConfig(ACTIVE);
    // Here '' stands for no choice, where the picker has 0.
    return [{ text: '(ללא)', value: '' }, ...getDataForSelectFromStore(active, nameOf)];
  }
}

export const otherStudentsManager = new OtherStudentsManager();
