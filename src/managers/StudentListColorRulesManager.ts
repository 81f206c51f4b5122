import type { Student } from '../model/Student';
import type { StudentListColorRule } from '../model/StudentListColorRule';
import { RecordStore } from '../platform/RecordStore';
import { type Colors, findColors } from './colors';
import { forwarding } from './forwarding';
import { Manager } from './Manager';
import { settingsManager } from './SettingsManager';

const ALL = 0;
const ACTIVE = 1;
const INACTIVE = 2;

/** How the list of students colours its rows: by one set of rules for vehicles in use, and by one for all. */
export class StudentListColorRulesManager extends forwarding(Manager, 'loadStudentListColorRules') {
  #ofActiveVehicles = new RecordStore<StudentListColorRule>();
  #ofInactiveVehicles = new RecordStore<StudentListColorRule>();

  protected override async prepare(): Promise<void> {
    await this.#load(true);
    await this.#load(false);
  }

  async #load(onlyActiveVehicles: boolean): Promise<void> {
    const rules = await this.loadStudentListColorRules(onlyActiveVehicles);
    if (onlyActiveVehicles) this.#ofActiveVehicles = rules;
    else this.#ofInactiveVehicles = rules;
  }

  /** Callers give the user setting `displayActiveVehicle`. */
  getStudentListColorRules(onlyActiveVehicles: boolean | number): RecordStore<StudentListColorRule> {
    return onlyActiveVehicles ? this.#ofActiveVehicles : this.#ofInactiveVehicles;
  }

  /** New rules, changed ones and ones marked as deleted. */
  async saveStudentListColorRules(rules: Iterable<StudentListColorRule>): Promise<void> {
    await this.db.saveStudentListColorRules([...rules]);
    await this.#load(settingsManager.getUserSetting('displayActiveVehicle') === 1);
  }

  /** The student comes with the files; a rule for the student's own state goes before one for all. */
  getRuleForStudent(student: Student, rules: RecordStore<StudentListColorRule>): Colors | undefined {
    if (!rules.getCount()) return undefined;
    const status = student.files.records.some(({ active }) => active === 1) ? ACTIVE : INACTIVE;
    const vehicleId = student.getActualStudentFile()?.defaultVehicleId ?? 0;
    const isFor = (wanted: number) => (rule: StudentListColorRule) =>
      rule.vehicleId === vehicleId && rule.status === wanted;
    return findColors(rules.records, isFor(status), isFor(ALL));
  }
}

export const studentListColorRulesManager = new StudentListColorRulesManager();
