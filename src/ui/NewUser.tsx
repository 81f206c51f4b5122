/*
 * Shows the form for a school's first teacher, checks the identity number and both names on
 * submit, and saves an active teacher with a new person. Clicks in the component are counted
 * beside that, and a series of exactly five leads to the question whether to generate demo data.
 * Both paths do their storing inside `run` and emit `userCreated` as the last step, so a save that
 * fails ends without that event.
 */
import { validateIdNum } from '../core/Validation';
import { createDebugSingleTeacherSystem } from '../managers/developer/demoSchool';
import { teachersManager } from '../managers/TeachersManager';
import { Person } from '../model/Person';
import { Teacher } from '../model/Teacher';
import { Button } from '../platform/ui/Button';
import { Component, type ComponentEvents } from '../platform/ui/Component';
import { FieldSet } from '../platform/ui/fields/FieldSet';
import { getFieldValue } from '../platform/ui/fields/Form';
import { DigitsField, TextField } from '../platform/ui/fields/TextField';
import { alert, confirm } from '../platform/ui/messageBox';
import { run } from './run';
import './NewUser.css';

const TAPS_FOR_DEMO = 5;
/**
 * Milliseconds that have to pass without a further tap before a series is judged.
 */
const TAPS_END = 1000;

/** Asks a new school for its first teacher. Five quick taps offer a made-up school in its place. */
export class NewUser extends Component {
  static override readonly tag: string = 'new-user';
  declare readonly events: ComponentEvents & { userCreated: [] };

  #taps = 0;
  #tapsEnd = 0;

  protected override build(): void {
    this.append(
      <form
        onsubmit={(event) => {
          event.preventDefault();
          void this.#create();
        }}
      >
        <img src={`${import.meta.env.BASE_URL}icon.svg`} alt="" />
        <h1>הקמת מערכת</h1>
        <FieldSet instructions="נא הזן השדות לעיל">
          <DigitsField name="idNum" label="ת.ז" labelWidth="50%" />
          <TextField name="firstName" label="שם פרטי" labelWidth="50%" />
          <TextField name="lastName" label="שם משפחה" labelWidth="50%" />
        </FieldSet>
        <div class="new-user-buttons">
          <Button text="אישור" look="strong" type="submit" />
        </div>
      </form>,
    );
  }

  protected override initialize(): void {
    this.addEventListener('click', () => this.#count());
    // A series still waiting for its end would otherwise open the demo question after the form is
    // gone.
    this.whenDestroyed(() => clearTimeout(this.#tapsEnd));
  }

  #values() {
    const textOf = (name: string) => String(getFieldValue(this, name) ?? '').trim();
    return { idNum: textOf('idNum'), firstName: textOf('firstName'), lastName: textOf('lastName') };
  }

  #validate(): string | undefined {
    const { idNum, firstName, lastName } = this.#values();
    // An empty field gives 0 and letters give NaN; both are refused before `validateIdNum` is
    // asked.
    if (!Number(idNum) || !validateIdNum(Number(idNum))) return 'מספר תעודת זהות אינו תקין';
    if (!firstName) return 'יש להזין שם פרטי';
    if (!lastName) return 'יש להזין שם משפחה';
    return undefined;
  }

  async #create(): Promise<void> {
    const message = this.#validate();
    if (message) return alert('', message);
    await run(async () => {
      const { idNum, ...name } = this.#values();
      const teacher = new Teacher({ isActive: 1 });
      teacher.person = new Person({ idNum: Number(idNum), ...name });
      await teachersManager.saveTeacher(teacher);
      this.emit('userCreated');
    });
  }

  /**
   * Each tap puts the end off by another second, so a series is judged once, after its last tap.
   * Six quick taps give 6 and no offer, and the next series starts from 0.
   */
  #count(): void {
    this.#taps++;
    clearTimeout(this.#tapsEnd);
    this.#tapsEnd = window.setTimeout(() => {
      if (this.#taps === TAPS_FOR_DEMO) void this.#offerDemo();
      this.#taps = 0;
    }, TAPS_END);
  }

  async #offerDemo(): Promise<void> {
    if (!(await confirm('', 'לייצר מערכת פיקטיבית?'))) return;
    await run(async () => {
      await createDebugSingleTeacherSystem();
      this.emit('userCreated');
    });
  }
}
