/*
 * Holds the settings pages as tabs, loads each when its tab is activated, and stores the opened
 * ones together. Confirming first asks the pages for a refusal, then collects their changes and
 * writes these and the pages' own data in one transaction. The add and trash buttons serve only
 * the colour tabs and act on the rules of whichever tab is active.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import type { UserSettingKey } from '../../core/userSettings';
import { database } from '../../database/Database';
import { settingsManager } from '../../managers/SettingsManager';
import { create, Tab, TabPanel } from '../../platform/ui';
import type { ComponentClass } from '../../platform/ui/Component';
import { refuse } from '../../ui/refuse';
import { Screen } from '../../ui/Screen';
import { CalendarColorsPage } from '../colors/CalendarColorsPage';
import { ColorRules } from '../colors/ColorRules';
import { StudentColorsPage } from '../colors/StudentColorsPage';
import { CalendarPage } from './CalendarPage';
import { ExpiryPage } from './ExpiryPage';
import { GeneralPage } from './GeneralPage';
import { SettingsPage } from './SettingsPage';
import { TestsPage } from './TestsPage';
import './SettingsScreen.css';

const tabs: { title: string; icon: string; page: ComponentClass<SettingsPage> }[] = [
  { title: 'יומן', icon: 'calendar', page: CalendarPage },
  { title: 'צבעי היומן', icon: 'calendar', page: CalendarColorsPage },
  { title: 'צבעי התלמיד', icon: 'Driver', page: StudentColorsPage },
  { title: 'פגי תוקף', icon: 'Overtime', page: ExpiryPage },
  { title: 'טסטים', icon: 'Graduation-Cap', page: TestsPage },
  { title: 'כללי', icon: 'About', page: GeneralPage },
];

/** How the school wants its calendar, lists and documents. What the opened tabs hold is stored all at once. */
export class SettingsScreen extends Screen {
  static override readonly tag: string = 'settings-screen';

  /** The rules of the colour tab that is open. */
  get #colorRules(): ColorRules | undefined {
    // Undefined while there is no panel or active tab, and on tabs without colour rules; adding
    // and trashing then do nothing.
    return this.down(TabPanel)?.activeTab?.down(ColorRules);
  }

  protected override build(): void {
    this.title = 'הגדרות';
    this.confirmButtonVisible = true;
    this.append(
      <TabPanel>
        {tabs.map(({ title, icon, page: type }) => {
          // The page exists from the start but has no fields until its tab is activated.
          const page = create(type);
          return (
            <Tab title={title} icon={icon} onActivate={() => void this.#open(page)}>
              {page}
            </Tab>
          );
        })}
      </TabPanel>,
    );
  }

  async #open(page: SettingsPage): Promise<void> {
    await this.run(() => page.open());
    // Asked after the wait and of the active tab, not of page: the user may have changed tabs
    // during loading, and the buttons must suit the tab now shown.
    const rules = this.#colorRules;
    if (rules) return rules.showButtons();
    this.addButtonVisible = false;
    this.trashButtonVisible = false;
  }

  protected override addItem(): void {
    this.#colorRules?.addRule();
  }

  protected override trash(): void {
    this.#colorRules?.removeTicked();
  }

  protected override async confirm(): Promise<void> {
    // Pages never opened have no fields to judge. An unopened CalendarPage would even refuse, as
    // its missing hours become NaN.
    const pages = this.all(SettingsPage).filter(({ isOpen }) => isOpen);
    const refusal = pages.map((page) => page.refusal()).find(Boolean);
    if (refusal) return refuse(this, refusal);
    // Names every setting on the opened pages, changed or not, whereas changes below holds only
    // those that differ.
    const keys = pages.flatMap((page) => Object.keys(page.read()) as UserSettingKey[]);
    const changes = Object.assign({}, ...pages.map((page) => page.changes()));
    const save = () =>
      database.transaction(async (db) => {
        await settingsManager.setUserSettings(changes, { db });
        for (const page of pages) await page.save(db);
      });
    // Without success the event is not sent and complete is not reached.
    if (!(await this.run(save))) return;
    this.complete(new controllerEvents.UserSettingsEdited({ keys }));
  }
}
