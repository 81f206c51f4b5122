/*
 * A form that asks for the dates, the groups of students and the licences, and then requests the
 * list of internal tests. The three selection lists are loaded after the form is built, and
 * confirming has no effect until they are there. Two toggles decide which group counts and show or
 * hide the list belonging to it. Confirming saves the choices as user settings first and fires the
 * request afterwards.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { settingsManager } from '../../managers/SettingsManager';
import { today } from '../../platform/DateUtils';
import { create, FieldSet, Form, ToggleField } from '../../platform/ui';
import { DateRangeFieldSet } from '../../ui/DateRangeFieldSet';
import { Screen } from '../../ui/Screen';
import { SelectionFieldSet } from '../../ui/SelectionFieldSet';
import { licenses, professionals, teachers } from '../../ui/selections';

/** Asks which internal tests to list. */
export class InternalTestsQuery extends Screen {
  static override readonly tag: string = 'internal-tests-query';

  override get holdsWork(): boolean {
    return false;
  }

  readonly #dates = create(DateRangeFieldSet, {
    title: 'תאריך',
    labels: ['מתאריך', 'עד תאריך'],
    from: new Date(today().setMonth(today().getMonth() - 1)),
    to: new Date(),
  });
  readonly #teachers = create(SelectionFieldSet, {
    selection: teachers as never,
    setting: 'internalTestsTeachersFilter',
    keepsNone: true,
  });
  readonly #professionals = create(SelectionFieldSet, {
    selection: professionals as never,
    setting: 'internalTestsProfessionalsFilter',
    keepsNone: true,
  });
  readonly #licenses = create(SelectionFieldSet, {
    selection: licenses as never,
    setting: 'internalTestsLicensesFilter',
    keepsNone: true,
  });
  /**
   * Field initializers run from top to bottom, and these two take the lists made above. They have
   * to stay below them, or they would read private fields that don't exist yet.
   */
  readonly #own = this.#makeToggle('תלמידים שלי', 'internalTestsStudentsSelected', this.#teachers);
  readonly #others = this.#makeToggle('תלמידים לא שלי', 'internalTestsOtherStudentsSelected', this.#professionals);
  /**
   * Turns true once the last of the three lists has loaded. If one of them fails, it stays false
   * and confirm keeps returning early.
   */
  #isReady = false;

  #makeToggle(
    label: string,
    setting: 'internalTestsStudentsSelected' | 'internalTestsOtherStudentsSelected',
    list: SelectionFieldSet,
  ): { field: ToggleField; list: HTMLElement } {
    // The wrapper is hidden, not the list itself. The list stays in the form, and its ids are
    // still read and saved when its toggle is off.
    const place = (<div>{list}</div>) as HTMLElement;
    const value = settingsManager.getUserSetting(setting);
    // The stored setting sets both the toggle and the wrapper, so they agree before the first
    // change.
    place.hidden = !value;
    const field = create(ToggleField, {
      label,
      value,
      onChange: (_, isOn) => {
        place.hidden = !isOn;
      },
    });
    return { field, list: place };
  }

  protected override build(): void {
    this.title = 'מבחנים פנימיים';
    this.confirmButtonVisible = true;
    this.append(
      <Form>
        {this.#dates}
        <FieldSet title="תלמידים">
          {this.#own.field}
          {this.#others.field}
        </FieldSet>
        {this.#own.list}
        {this.#others.list}
        {this.#licenses}
      </Form>,
    );
  }

  protected override initialize(): void {
    void this.run(async () => {
      // The lists load one after another, each waiting for the one before.
      for (const list of [this.#professionals, this.#teachers, this.#licenses]) {
        await list.load();
      }
      this.#isReady = true;
    });
  }

  protected override async confirm(): Promise<void> {
    // What isn't there yet can't be chosen.
    if (!this.#isReady) return;
    // Toggles and ids are read before the save is awaited. What is stored and what is requested
    // therefore match, even if a choice changes in the meantime.
    const [own, others] = [this.#own.field.value, this.#others.field.value];
    const [teacherIds, professionalIds, licenseIds] = [this.#teachers.ids, this.#professionals.ids, this.#licenses.ids];
    // The ids are stored as JSON text, including those of a group that is switched off, so that
    // its choice isn't lost.
    await settingsManager.setUserSettings({
      internalTestsStudentsSelected: own,
      internalTestsOtherStudentsSelected: others,
      internalTestsTeachersFilter: JSON.stringify(teacherIds),
      internalTestsProfessionalsFilter: JSON.stringify(professionalIds),
      internalTestsLicensesFilter: JSON.stringify(licenseIds),
    });
    // A group that is switched off sends an empty list in place of its chosen ids. With own on and
    // others off, the request carries the teacher ids and an empty list for the professionals.
    this.fire(
      new controllerEvents.InternalTestsListRequested({
        timeSpan: this.#dates.span,
        selectedLicenses: licenseIds,
        students: { teachers: own ? teacherIds : [] },
        otherStudents: { teachers: others ? professionalIds : [] },
      }),
    );
  }
}
