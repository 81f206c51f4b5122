/*
 * Holds the active professionals of both types in one store, loaded by prepare and patched after
 * each save. The store has a filter that its readers share: asking for the managers sets it, while
 * counting teachers and looking up an id clear it first. The options for select fields don't touch
 * that store, but query the database by type.
 */
import { getDataForSelectFromStore, type SelectOption } from '../core/selectOptions';
import { Professional } from '../model/Professional';
import { RecordStore } from '../platform/RecordStore';
import { forwarding } from './forwarding';
import { Manager } from './Manager';
import { patchStore } from './patchStore';

const SETTLING_METHODS: readonly SelectOption[] = [
  { text: 'ללא התחשבנות', value: Professional.SETTLING_METHOD_PROFESSIONAL_NONE },
  { text: 'מנהל מקצועי מקבל חשבונית', value: Professional.SETTLING_METHOD_PROFESSIONAL_IS_CHARGED },
  { text: 'מנהל מקצועי מספק חשבונית', value: Professional.SETTLING_METHOD_PROFESSIONAL_IS_CHARGING },
];

/** Professional managers, who hold internal tests, and the teachers of other schools' students. */
export class ProfessionalManager extends forwarding(
  Manager,
  'loadProfessionalByIdAndConfig',
  'loadProfessionalsByConfig',
) {
  /** The active ones of both types. */
  #professionals = new RecordStore<Professional>();

  protected override async prepare(): Promise<void> {
    this.#professionals = await this.db.loadProfessionalsByConfig({
      associations: { person: {} },
      fields: { conditions: { isActive: { equals: 1 } } },
    });
  }

  getSettlingMethodsForSelectField(): readonly SelectOption[] {
    return SETTLING_METHODS;
  }

  loadProfessionalsForSelectField(): Promise<SelectOption[]> {
    return this.#loadOptions(Professional.TYPE_PROFESSIONAL);
  }

  loadTeachersOtherStudentForSelectField(): Promise<SelectOption[]> {
    return this.#loadOptions(Professional.TYPE_TEACHER_OTHER_STUDENT);
  }

  /**
   * Loads the active ones of one type from the database, so the filter on the shared store has no
   * say in the result.
   */
  async #loadOptions(type: number): Promise<SelectOption[]> {
    const professionals = await this.db.loadProfessionalsByConfig({
      associations: { person: {} },
      fields: { conditions: { isActive: { equals: 1 }, type: { equals: type } } },
    });
    const options = getDataForSelectFromStore(professionals, (professional) => professional.getFormattedName());
    // The value 0 stands for no professional.
    return [{ text: '(ללא)', value: 0 }, ...options];
  }

  /** The professional managers: the shared store, which shows only them until another call here shows all again. */
  getProfessionals(): RecordStore<Professional> {
    this.#professionals.filterBy(({ type }) => type === Professional.TYPE_PROFESSIONAL);
    return this.#professionals;
  }

  getNumberOfTeachersOtherStudent(): number {
    // A filter left by getProfessionals would hide the teachers: with three managers and two
    // teachers the count would be 0 instead of 2.
    this.#professionals.clearFilter();
    return this.#professionals.records.filter(({ type }) => type === Professional.TYPE_TEACHER_OTHER_STUDENT).length;
  }

  getProfessionalById(id: number): Professional | undefined {
    // Clears the filter first, so that an id of either type can be found after getProfessionals.
    this.#professionals.clearFilter();
    return this.#professionals.getById(id);
  }

  async saveProfessional(professional: Professional): Promise<Professional> {
    const saved = await this.db.saveProfessional(professional);
    // An inactive professional is handed on as undefined, because the store was loaded with active
    // ones.
    patchStore(this.#professionals, saved.id, saved.isActive ? saved : undefined);
    return saved;
  }
}

export const professionalManager = new ProfessionalManager();
