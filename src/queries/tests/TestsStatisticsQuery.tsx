/*
 * Shows how the tests of a period ended, with a small table per group of the chosen category. A
 * category can bring a selection of its own, for which #change prompts before it accepts the
 * category. The chosen ids travel through the user settings: #change saves them, and load reads
 * them back and passes them to the category's count together with the period. present then draws
 * the groups.
 */
import { settingsManager } from '../../managers/SettingsManager';
import { userInterfaceManager } from '../../managers/UserInterfaceManager';
import { alert, create, SelectField } from '../../platform/ui';
import { restoreIds } from '../../ui/selections';
import { PeriodBar } from '../PeriodBar';
import { QueryScreen } from '../QueryScreen';
import { categories, type Group } from './categories';
import './tests.css';

const testsOf = ({ passed, failed, unknown }: Group) => passed + failed + unknown;
/**
 * Tests with an unknown result count in the divisor: 3 passed, 1 failed and 1 unknown give 60.00.
 * A group without tests gives 0, which avoids dividing by zero.
 */
const shareOf = (group: Group) => {
  const tests = testsOf(group);
  return tests ? ((group.passed / tests) * 100).toFixed(2) : '0';
};

/** How the driving tests of a period ended, by teacher, car, examiner and more. */
export class TestsStatisticsQuery extends QueryScreen<Group[]> {
  static override readonly tag: string = 'tests-statistics-query';

  /**
   * The index into categories that load goes by. It follows the select field only after #change
   * has accepted the choice, and it must be declared before that field, which starts from it.
   */
  #category = settingsManager.getUserSetting('testsStatisticsCategoryFilter');
  readonly #choice: SelectField<number> = create(SelectField<number>, {
    label: 'קטגוריה:',
    options: categories.map(({ text }, value) => ({ text, value })),
    value: this.#category,
    onChange: (_, category) => void this.run(() => this.#change(category ?? 0), { mask: false }),
  });
  readonly #period: PeriodBar = create(PeriodBar, {
    subject: 'סטטיסטיקה לטסטים',
    setting: 'testsStatisticsDateFilter',
    onChange: () => void this.refresh(),
  });
  readonly #groups = (<div class="test-groups" />) as HTMLElement;

  protected override get heading(): string {
    return this.#period.heading;
  }

  protected override prepare(): void {
    this.append(<div class="query-bar">{this.#choice}</div>, this.#period, this.#groups);
  }

  /** Whose tests are counted is asked each time that the category is chosen. */
  async #change(category: number): Promise<void> {
    const { among } = categories[category]!;
    if (among) {
      const { prompt: title, labelForAll, labelFn, labelClsFn, load } = among.selection;
      const { records } = await load();
      // The ids saved last time are looked up in the fresh records, so that the prompt opens with
      // them already selected.
      const selectedIndices = restoreIds(settingsManager.getUserSetting(among.setting), records);
      const options = { title, labelForAll, labelFn, labelClsFn, selectedIndices };
      const ids = await userInterfaceManager.promptUserToSelect(records, options);
      // Nothing chosen means that the old category stays. The field is set back silently so that
      // this doesn't count as a new choice and prompt again. The alert appears for an empty choice
      // or when there were no records; if the prompt returns no list although there were records,
      // it ends without a word.
      if (!ids?.length) {
        this.#choice.setValue(this.#category, { silent: true });
        if (ids || !records.length) await alert('שגיאה', 'אין נתונים בחיפוש המבוקש');
        return;
      }
      // This has to be saved before the refresh, because load takes the ids from the setting and
      // not from here.
      await settingsManager.setUserSetting(among.setting, JSON.stringify(ids));
    }
    this.#category = category;
    await settingsManager.setUserSetting('testsStatisticsCategoryFilter', category);
    await this.refresh();
  }

  protected override async load() {
    // A category without a selection skips the loading, and its count gets an empty list of ids.
    // Otherwise the records are loaded again, as the saved ids are restored against them.
    const { among, count } = categories[this.#category]!;
    const { records = [] } = (await among?.selection.load()) ?? {};
    const ids = among ? restoreIds(settingsManager.getUserSetting(among.setting), records) : [];
    return count(this.#period.span, ids);
  }

  protected override present(groups: Group[]): void {
    // A group without tests is left out unless it is marked to appear regardless.
    this.#groups.replaceChildren(
      ...groups
        .filter((group) => group.always || testsOf(group))
        .map((group) => (
          <table>
            <caption>{group.label}</caption>
            <thead>
              <tr>
                {['נגשו', 'עברו', 'נכשלו', 'לא ידוע', 'אחוז שעברו'].map((title) => (
                  <th scope="col">{title}</th>
                ))}
              </tr>
            </thead>
            <tbody>
              <tr>
                {[testsOf(group), group.passed, group.failed, group.unknown, shareOf(group)].map((value) => (
                  <td>{value}</td>
                ))}
              </tr>
            </tbody>
          </table>
        )),
    );
    // The new tables start from the top, wherever the former ones had been scrolled to.
    this.#groups.scrollTop = 0;
  }
}
