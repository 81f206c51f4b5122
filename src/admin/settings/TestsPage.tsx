/*
 * Fills a settings page with fields whose values are stored in two ways. The standard hours are
 * records of their own, loaded through the tests manager and written back by save. The lengths and
 * both sort orders are JSON texts among the user settings, parsed in makeFields and turned back
 * into text by read. The compound fields are filled in makeFields, so it has to finish before read
 * or save gives anything meaningful.
 */
import type { Database } from '../../database/Database';
import { type SettingValues, settingsManager } from '../../managers/SettingsManager';
import { testsManager } from '../../managers/TestsManager';
import { create, FieldSet, ToggleField } from '../../platform/ui';
import { SettingsPage } from './SettingsPage';
import { SortLevels } from './SortLevels';
import { StandardHours } from './StandardHours';
import { TestLengths } from './TestLengths';

/** When tests take place, how long they last, and in which order students are put forward for them. */
export class TestsPage extends SettingsPage {
  static override readonly tag: string = 'tests-page';

  /**
   * The compound fields are kept as members because makeFields fills them and read or save asks
   * the same objects for their values later.
   */
  readonly #hours = create(StandardHours, { title: 'שעות סטנדרטיות' });
  readonly #lengths = create(TestLengths, { title: 'משכי טסטים' });
  readonly #candidates = create(SortLevels, {
    title: 'מיון מועמדים לטסט',
    keys: testsManager.getSortingTestCandidatesStudentsList(),
  });
  readonly #licensingOffice = create(SortLevels, {
    title: 'מיון תלמידים עבור דו"ח ברוש',
    keys: testsManager.getSortingStudentsListForBrosh(),
  });

  protected override async makeFields() {
    this.#hours.hours = (await testsManager.loadStandardTestHours()).records;
    this.#lengths.lengths = JSON.parse(settingsManager.getUserSetting('possibleTestDurations'));
    this.#candidates.levels = JSON.parse(settingsManager.getUserSetting('sortingTestCandidatesStudentsList'));
    this.#licensingOffice.levels = JSON.parse(settingsManager.getUserSetting('sortingStudentsListForBrosh'));
    return [
      this.#hours,
      this.#candidates,
      this.#lengths,
      <FieldSet>
        <ToggleField name="oneHourForDoubleTests" label="שעה אחידה לזוג טסטים" />
        <ToggleField name="checkTestDates" label="בדיקת תאריכים לטסט" />
        <ToggleField name="defaultSendSmsForResultTest" label="שליחת מסרון לתוצאת טסט ?" />
      </FieldSet>,
      this.#licensingOffice,
    ];
  }

  override read(): SettingValues {
    // The compound settings are added to what the base class reads, each as the JSON text that
    // makeFields parses; the two methods must agree on the keys and the format.
    return {
      ...super.read(),
      possibleTestDurations: JSON.stringify(this.#lengths.lengths),
      sortingTestCandidatesStudentsList: JSON.stringify(this.#candidates.levels),
      sortingStudentsListForBrosh: JSON.stringify(this.#licensingOffice.levels),
    };
  }

  override save(db: Database): Promise<void> {
    return testsManager.saveStandardTestHours(this.#hours.hours, { db });
  }
}
