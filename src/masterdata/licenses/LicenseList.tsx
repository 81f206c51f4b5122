/*
 * Lists the licence categories sorted by name, with their legal figures and the waiting days.
 * Opening the screen loads the records into the list; holding a row asks for the editor with that
 * row's id. When the answer to that request is truthy, the same load runs again, so order and
 * contents come from one path.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { licensesManager } from '../../managers/LicensesManager';
import type { License } from '../../model/License';
import { create, List } from '../../platform/ui';
import { Hint } from '../../ui/Hint';
import { Screen } from '../../ui/Screen';
import './LicenseList.css';

/** What the law asks for each category of licence. A hold on one opens what the school may change. */
export class LicenseList extends Screen {
  static override readonly tag: string = 'license-list';

  readonly #list = create(List<License>, {
    ariaLabel: 'דרגות רישיון',
    row: (license) => [
      <h2>{license.name}</h2>,
      <p>{license.description}</p>,
      <p>גיל מינימלי למבחן מעשי {license.minAgePracticalTest}</p>,
      <p>גיל מינימלי למבחן עיוני {license.minAgeTheoreticalTest}</p>,
      <p>גיל מינימלי ללימוד {license.minAgeLearning}</p>,
      <p>גיל מינימלי לקבלת רשיון {license.minAgeForLicense}</p>,
      <p>מספר שיעורים מינימלי{license.minAmountLessons}</p>,
      <p>מרווח ימים בין טסט לטסט {license.waitingDaysBetweenTests}</p>,
      <p>{license.remarks}</p>,
    ],
    onItemhold: ({ id: licenseId }) => void this.run(() => this.#edit(licenseId), { mask: false }),
  });

  async #edit(licenseId: number): Promise<void> {
    // Waits until the edit is answered. A falsy answer leaves the rows as they are and saves a
    // reload.
    if (await this.ask(new controllerEvents.LicenseEditionRequested({ licenseId }))) await this.#load();
  }

  async #load(): Promise<void> {
    const licenses = await licensesManager.loadLicenses();
    // Compares by character code, not by language rules: "A" before "B" gives -1, the reverse
    // Number(true) = 1, equal names Number(false) = 0.
    licenses.sort((a, b) => (a.name < b.name ? -1 : Number(a.name > b.name)));
    this.#list.records = licenses;
  }

  protected override build(): void {
    this.title = 'דרגות רישיון';
    this.append(<Hint text="לחיצה ארוכה על דרגה פותחת אותה לעריכה" />, this.#list);
  }

  protected override initialize(): void {
    super.initialize();
    void this.run(() => this.#load(), { mask: false });
  }
}
