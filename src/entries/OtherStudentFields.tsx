/*
 * Lets the user pick, create or edit a student of another school, together with the teacher there.
 * The owner fills the fields through assign and reads student and teacherId back. Picking from the
 * list and returning from the student's own editor both end in the same private step, which sets
 * the name and the teacher together so that the two stay in line.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import { otherStudentsManager } from '../managers/OtherStudentsManager';
import { professionalManager } from '../managers/ProfessionalManager';
import { testsOtherStudentsManager } from '../managers/TestsOtherStudentsManager';
import type { OtherStudent } from '../model/OtherStudent';
import { TestOtherStudents } from '../model/TestOtherStudents';
import { Button, chooseOption, create, SelectField, TextAreaField, ToggleField } from '../platform/ui';
import { FieldSet } from '../platform/ui/fields/FieldSet';
import { ask } from '../ui/ask';
import { run } from '../ui/run';

const { OtherStudentCreated, OtherStudentCreationRequested, OtherStudentEdited, OtherStudentEditRequested } =
  controllerEvents;

/** Who teaches at another school, also when out of use by now. */
export const loadTeacherOtherStudent = (id: number) =>
  professionalManager.loadProfessionalByIdAndConfig(id, { associations: { person: {} } });

/** A student of another school, and who teaches there. The teacher of a student that is chosen from the list is known. */
export class OtherStudentFields extends FieldSet {
  static override readonly tag: string = 'other-student-fields';

  #student: OtherStudent | undefined;
  readonly #name = create(TextAreaField, {
    name: 'otherStudent',
    label: 'תלמיד',
    readOnly: true,
    children: <Button icon="Pencil" look="plain" ariaLabel="ערוך תלמיד" onTap={() => this.#edit()} />,
  });
  readonly #teacher = create(SelectField<number>, { name: 'teacherOtherStudentId', label: 'מורה' });
  /** Whether those who have passed a test are offered too. */
  readonly #everyone = create(ToggleField, { name: 'everyone', label: 'כולם' });

  get student(): OtherStudent | undefined {
    return this.#student;
  }
  /** 0 for none. */
  get teacherId(): number {
    return this.#teacher.value ?? 0;
  }

  /**
   * The options must be there before the teacher is set: #show looks at whether the value matches
   * one of them, and loads the teacher by id if not.
   */
  async assign(student: OtherStudent | undefined, teacherId: number): Promise<void> {
    this.#teacher.options = await professionalManager.loadTeachersOtherStudentForSelectField();
    await this.#show(student, teacherId);
  }

  /**
   * Leaving out teacherId, or passing undefined, takes the student's own teacher, or 0 without a
   * student. An explicit id wins, as for a test stored with teacher 7 whose student belongs to
   * teacher 4.
   */
  async #show(student: OtherStudent | undefined, teacherId = student?.teacherOtherStudentId ?? 0): Promise<void> {
    this.#student = student;
    this.#name.value = student?.getFormattedName() ?? 'ללא תלמיד';
    this.#teacher.value = teacherId;
    if (this.#teacher.selected) return;
    // Who is out of use by now isn't offered, but still named.
    const teacher = await loadTeacherOtherStudent(teacherId);
    if (teacher) this.#teacher.choose({ text: teacher.getFormattedName(), value: teacherId });
  }

  async #choose(button: Button): Promise<void> {
    const passed = await testsOtherStudentsManager.loadEntries({
      associations: { entry: {} },
      fields: { conditions: { passed: { equals: TestOtherStudents.PASSED } } },
    });
    // With the toggle on, the set is empty and nobody is left out. Otherwise a student with one
    // passed test is dropped from the list, while the option without a student has a falsy value
    // and stays.
    const done = new Set(this.#everyone.value ? [] : [...passed].map(({ otherStudentId }) => otherStudentId));
    const offered = otherStudentsManager
      .getOtherStudentsForPicker()
      .filter(({ value }) => !value || !done.has(value.id));
    const chosen = await chooseOption(offered, { searchable: true, beside: button });
    // Undefined means that the list was closed without a choice, and everything stays. 0 is a real
    // choice: no student.
    if (chosen === undefined) return;
    // A chosen student brings the teacher along, so the field is locked; with no student it is
    // open to the user.
    this.#teacher.disabled = chosen !== 0;
    await this.#show(chosen || undefined);
  }

  #edit(): void {
    const { student } = this;
    if (student) this.#open(new OtherStudentEditRequested({ otherStudentId: student.id }));
  }

  #open(request: InstanceType<typeof OtherStudentCreationRequested>): void {
    const follow = async () => {
      // Remembered before the other screen opens, to tell afterwards whether the same student came
      // back with the same teacher.
      const { id, teacherOtherStudentId } = this.#student ?? {};
      const event = await ask(this, request, OtherStudentCreated, OtherStudentEdited);
      if (!event) return;
      const config = { associations: { person: {} } };
      const student = await otherStudentsManager.loadOtherStudentByIdAndConfig(event.otherStudentId, config);
      // The test may be another teacher's than the student is by now: it goes over only with the student.
      const isKept = student?.id === id && student?.teacherOtherStudentId === teacherOtherStudentId;
      // If the test has teacher 7 and the student had and still has teacher 4, then 7 stays. If
      // the student now has teacher 5, or is another student, undefined makes #show take the
      // student's teacher.
      await this.#show(student, isKept ? this.teacherId : undefined);
    };
    void run(follow, { mask: false });
  }

  protected override build(): void {
    this.title = 'תלמיד לא שלי';
    super.build([
      this.#name,
      <div class="field-set-buttons">
        <Button text="צור תלמיד חדש" onTap={() => this.#open(new OtherStudentCreationRequested())} />
        <Button
          text="בחר מרשימה..."
          onTap={(button: Button) => void run(() => this.#choose(button), { mask: false })}
        />
      </div>,
      this.#everyone,
      this.#teacher,
    ]);
  }
}
