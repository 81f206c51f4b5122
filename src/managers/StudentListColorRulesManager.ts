/*
 * Holds two sets of colour rules in memory and works out from one of them how a student's row is
 * coloured. Both sets are loaded at the start; callers fetch the one that fits the user's setting
 * and hand it back to getRuleForStudent for each row, so that colouring needs no query.
 */
import type { Student } from '../model/Student';
import type { StudentListColorRule } from '../model/StudentListColorRule';
import { RecordStore } from '../platform/RecordStore';
import { type Colors, findStudentColors } from './colors';
import { forwarding } from './forwarding';
import { type Joining, Manager } from './Manager';
import { settingsManager } from './SettingsManager';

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

  async #load(onlyActiveVehicles: boolean, db = this.db): Promise<void> {
    // The set is replaced only after the load has succeeded, and as a new store: whoever holds the
    // old one keeps the old rules.
    const rules = await db.loadStudentListColorRules(onlyActiveVehicles);
    if (onlyActiveVehicles) this.#ofActiveVehicles = rules;
    else this.#ofInactiveVehicles = rules;
  }

  /** Callers give the user setting `displayActiveVehicle`. */
  getStudentListColorRules(onlyActiveVehicles: boolean | number): RecordStore<StudentListColorRule> {
    return onlyActiveVehicles ? this.#ofActiveVehicles : this.#ofInactiveVehicles;
  }

  /** New rules, changed ones and ones marked as deleted. */
  async saveStudentListColorRules(
    rules: Iterable<StudentListColorRule>,
    { db = this.db }: Joining = {},
  ): Promise<void> {
    // Kept from before the reload, so that an undo can put both stores back as they were.
    const [active, inactive] = [this.#ofActiveVehicles, this.#ofInactiveVehicles];
    await db.saveStudentListColorRules([...rules]);
    // Reads through the same `db` as the save, so that inside a transaction the new rules are
    // found.
    await this.#load(settingsManager.getUserSetting('displayActiveVehicle') === 1, db);
    db.onUndo(() => {
      [this.#ofActiveVehicles, this.#ofInactiveVehicles] = [active, inactive];
    });
  }

  /** The student comes with the files. */
  getRuleForStudent(student: Student, rules: RecordStore<StudentListColorRule>): Colors | undefined {
    if (!rules.getCount()) return undefined;
    // One active file is enough: files with `active` 0 and 1 give ACTIVE. A student without files
    // counts as INACTIVE with vehicle 0.
    return findStudentColors(rules.records, {
      vehicleId: student.getActualStudentFile()?.defaultVehicleId ?? 0,
      status: student.files.records.some(({ active }) => active === 1) ? ACTIVE : INACTIVE,
    });
  }
}

export const studentListColorRulesManager = new StudentListColorRulesManager();
