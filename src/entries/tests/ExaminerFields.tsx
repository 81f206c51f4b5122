/*
 * Keeps an examiner together with two text fields for the names. Setting the tester, from the list
 * or after the separate editor, overwrites both fields, but typing does not touch the tester. The
 * two can therefore differ until resolve has been awaited, which keeps the tester, finds another
 * by name, stores a new one or clears it. Read the tester after that when the typed names matter.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { testersManager } from '../../managers/TestersManager';
import { Person } from '../../model/Person';
import { Tester } from '../../model/Tester';
import { alert, Button, chooseOption, create, TextField } from '../../platform/ui';
import { FieldSet } from '../../platform/ui/fields/FieldSet';
import { ask } from '../../ui/ask';
import { run } from '../../ui/run';

const { TesterCreated, TesterCreationRequested, TesterEdited, TesterEditionRequested } = controllerEvents;

/** The licensing office's examiner: typed, chosen from the list, or entered in the examiner's own editor. */
export class ExaminerFields extends FieldSet {
  static override readonly tag: string = 'examiner-fields';

  /**
   * The examiner last set or resolved, not necessarily the one whose names are in the fields.
   */
  #tester: Tester | undefined;
  readonly #firstName = create(TextField, { name: 'testerFirstName', label: 'שם פרטי' });
  readonly #lastName = create(TextField, { name: 'testerLastName', label: 'שם משפחה' });

  get tester(): Tester | undefined {
    return this.#tester;
  }
  set tester(tester: Tester | undefined) {
    // Undefined is allowed and empties both fields.
    this.#tester = tester;
    this.#firstName.value = tester?.person?.firstName ?? '';
    this.#lastName.value = tester?.person?.lastName ?? '';
  }

  /** Someone with the names that are typed, not stored. */
  draft(): Tester {
    const tester = new Tester();
    tester.person = new Person({ firstName: this.#firstName.value.trim(), lastName: this.#lastName.value.trim() });
    return tester;
  }

  /** The examiner whom both names mean, stored first where nobody has entered them yet. */
  async resolve(): Promise<void> {
    const draft = this.draft();
    const { firstName, lastName } = draft.person!;
    // Undefined without a tester, and then equal to no text, so the early return below can't be
    // taken.
    const known = this.#tester?.person;
    // Whoever was chosen stays while nobody types, also without one of the names, as older schools have them.
    if (known?.firstName.trim() === firstName && known.lastName.trim() === lastName) return;
    // One name is not enough to search or store by: if only the first name is typed, the examiner
    // becomes undefined.
    if (!firstName || !lastName) this.#tester = undefined;
    else {
      // Stores the draft only if the search by name finds nobody. The field is set directly, so
      // the typed text stays as it is.
      this.#tester = testersManager.getTesterByName(firstName, lastName) ?? (await testersManager.createTester(draft));
    }
  }

  async #choose(button: Button): Promise<void> {
    const testers = testersManager.getTestersForPicker();
    if (!testers.length) return alert('שגיאה', 'אין בוחנים במערכת');
    const chosen = await chooseOption(testers, { title: 'בוחן', beside: button });
    // A dismissed list leaves the examiner and the typed names alone.
    if (chosen) this.tester = chosen;
  }

  async #open(request: InstanceType<typeof TesterCreationRequested>): Promise<void> {
    // Waits for either event, so that one method serves both creating and editing. The examiner is
    // then fetched by id, and the setter shows the names in the fields.
    const event = await ask(this, request, TesterCreated, TesterEdited);
    if (event) this.tester = testersManager.getTesterById(event.testerId);
  }

  protected override build(): void {
    this.title = 'בוחן';
    this.instructions = 'הקלד או בחר מהרשימה';
    // Hands the tapped button on, so that the list can open beside it. The edit button does
    // nothing while there is no tester, even if names are typed.
    const button = (text: string, tap: (button: Button) => unknown, icon = '') => (
      <Button text={text} icon={icon} onTap={(tapped: Button) => void run(() => tap(tapped), { mask: false })} />
    );
    super.build([
      this.#firstName,
      this.#lastName,
      <div class="field-set-buttons">
        {button(
          'ערוך בוחן',
          () => this.#tester && this.#open(new TesterEditionRequested({ testerId: this.#tester.id })),
          'Pencil',
        )}
        {button('צור בוחן', () => this.#open(new TesterCreationRequested()))}
        {button('בחר מרשימה...', (tapped) => this.#choose(tapped))}
      </div>,
    ]);
  }
}
