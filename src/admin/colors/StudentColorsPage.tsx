/*
 * Lets the user edit the colours of the list of students, with a switch between the rules for
 * active vehicles and those for all. Each position of the switch loads its own ColorRules, and
 * only one stays on the page. Saving takes the rules from whichever is there, so edits made in a
 * set that was switched away are not written.
 */
import type { Database } from '../../database/Database';
import { findStudentColors } from '../../managers/colors';
import { settingsManager } from '../../managers/SettingsManager';
import { studentListColorRulesManager } from '../../managers/StudentListColorRulesManager';
import { vehiclesManager } from '../../managers/VehiclesManager';
import { StudentFile } from '../../model/StudentFile';
import { StudentListColorRule } from '../../model/StudentListColorRule';
import { create, FieldSet, ToggleField } from '../../platform/ui';
import { run } from '../../ui/run';
import { SettingsPage } from '../settings/SettingsPage';
import { ColorRules } from './ColorRules';
import { vehicleOptions } from './vehicleOptions';

async function makeRules(onlyActiveVehicles: boolean): Promise<ColorRules<StudentListColorRule>> {
  const rules = await studentListColorRulesManager.loadStudentListColorRules(onlyActiveVehicles);
  const vehicles = await vehiclesManager.loadVehiclesByConfig(
    onlyActiveVehicles ? { fields: { conditions: { active: { equals: 1 } } } } : {},
  );
  // ColorRules expects options with a value, while the statuses carry a code.
  const statuses = StudentFile.getStatuses().map(({ code: value, text }) => ({ value, text }));
  return create(ColorRules<StudentListColorRule>, {
    heading: 'כל הרכבים, כל הסטטוסים',
    choices: [
      { name: 'vehicleId', label: 'רכב', options: vehicleOptions(vehicles) },
      { name: 'status', label: 'סטטוס', options: statuses },
    ],
    rules: [...rules],
    ruleClass: StudentListColorRule,
    findColors: findStudentColors,
  });
}

/** How the list of students colours its rows: by one set of rules for vehicles in use, or by one for all. */
export class StudentColorsPage extends SettingsPage {
  static override readonly tag: string = 'student-colors-page';

  /**
   * The load begun last; an exchange that finds another one here has been overtaken.
   */
  #loading: Promise<ColorRules<StudentListColorRule>> | undefined;

  protected override async makeFields() {
    const onlyActive = settingsManager.getUserSetting('displayActiveVehicle');
    return [
      <FieldSet>
        <ToggleField
          name="displayActiveVehicle"
          label="להציג רק רכבים פעילים?"
          value={onlyActive}
          onChange={(_, value) => void run(() => this.#exchange(value === 1))}
        />
      </FieldSet>,
      await makeRules(onlyActive === 1),
    ];
  }

  /** Shows the other set. Of several switches in a row, the last one counts. */
  async #exchange(onlyActiveVehicles: boolean): Promise<void> {
    // The old set goes before the wait, so it can be neither edited nor saved while the other one
    // loads.
    this.down(ColorRules)?.destroy();
    const loading = makeRules(onlyActiveVehicles);
    this.#loading = loading;
    const rules = await loading;
    // With three quick switches, three loads run at once. The first two find the third in #loading
    // and destroy what they made, in whatever order they finish. The same happens when the page
    // was closed meanwhile.
    if (loading !== this.#loading || this.isDestroyed) return rules.destroy();
    this.append(rules);
    // Ticks went with the old set, so the bar may have to change from deleting back to adding.
    rules.showButtons();
  }

  override async save(db: Database): Promise<void> {
    // There is no ColorRules while an exchange is loading; then no rules are written.
    const rules = this.down(ColorRules<StudentListColorRule>)?.rules;
    if (rules) await studentListColorRulesManager.saveStudentListColorRules(rules, { db });
  }
}
