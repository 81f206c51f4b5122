/*
 * Lists the teachers with phone, signature and activity, and offers calling, vehicles, vacations
 * and editing for each. Teachers and signatures are loaded side by side; the images are kept in a
 * map by teacher id, which the signature column reads while drawing. Taking a signature updates
 * that map and redraws the list without loading it again. Switching a teacher on can lead to
 * questions about vehicles.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { chooseNumber } from '../../core/Message';
import { teachersManager } from '../../managers/TeachersManager';
import type { Teacher } from '../../model/Teacher';
import { TeacherSignature } from '../../model/TeacherSignature';
import { toSeconds } from '../../platform/DateUtils';
import { dial } from '../../platform/phone/handOff';
import { ActionSheet } from '../../platform/ui';
import { Hint } from '../../ui/Hint';
import { ListScreen } from '../../ui/ListScreen';
import { activityColumn, cellPhoneColumn, nameColumn, sortPeople } from '../../ui/people';
import { assignMissingVehicles } from './assignMissingVehicles';
import './TeachersList.css';

const {
  SignatureCreated,
  SignatureCreationRequested,
  TeacherCreationRequested,
  TeacherEdited,
  TeacherEditRequested,
  TeachersVacationsRequested,
  VehiclesTeacherEditRequested,
} = controllerEvents;

/** The school's teachers. A hold on one takes their signature. */
export class TeachersList extends ListScreen<Teacher> {
  static override readonly tag: string = 'teachers-list';

  /** The images by their teachers' ids. */
  readonly #signatures = new Map<number, string>();

  protected override readonly columns = [
    nameColumn('35%'),
    cellPhoneColumn('30%'),
    {
      title: 'חתימה',
      width: '20%',
      // Gives 1 or 0, so the column has a simple value while the renderer below draws the image or
      // the word אין.
      value: ({ id }: Teacher) => Number(this.#isSigned(id)),
      renderer: ({ id }: Teacher) =>
        this.#isSigned(id) ? <img class="teacher-signature" src={this.#signatures.get(id)} alt="חתום" /> : 'אין',
    },
    activityColumn('15%'),
  ];
  // Five texts side by side would leave a phone with icons alone.
  protected override readonly menu = ActionSheet;

  /**
   * An entry with an empty image counts as unsigned, just like no entry at all.
   */
  #isSigned(teacherId: number): boolean {
    return Boolean(this.#signatures.get(teacherId));
  }

  protected override build(): void {
    this.title = 'מורים';
    this.addButtonVisible = true;
    super.build();
    this.append(<Hint text="לחיצה ארוכה על מורה פותחת את חתימתו" />);
  }

  /**
   * The signatures are walked backwards because a later set overwrites an earlier one. If a
   * teacher has records A and B in this order, B is put in first and A then replaces it, so A is
   * shown. The map is filled before the teachers are returned, so the rows find their images when
   * they are drawn.
   */
  protected override async load() {
    const [teachers, signatures] = await Promise.all([
      teachersManager.loadTeachersByConfig({ associations: { person: {} } }),
      teachersManager.loadTeacherSignaturesByConfig({ fields: { heavy: ['signature'] } }),
    ]);
    // The first one of a teacher counts.
    for (const { teacherId, signature } of signatures.records.toReversed()) this.#signatures.set(teacherId, signature);
    return sortPeople(teachers);
  }

  protected override isActive({ isActive }: Teacher) {
    return isActive === 1;
  }

  protected override actions(teacher: Teacher) {
    const { id: teacherId } = teacher;
    return [
      this.activation(teacher, (changed) => this.#saveActivity(changed)),
      { text: 'התקשר', icon: 'Phone', tap: () => this.#call(teacher) },
      { text: 'שייך רכבים', icon: 'Car', tap: () => this.fire(new VehiclesTeacherEditRequested({ teacherId })) },
      { text: 'חופשות', icon: 'Cancel-2', tap: () => this.fire(new TeachersVacationsRequested({ teacherId })) },
      { text: 'ערוך', icon: 'Pencil', tap: () => this.edit(new TeacherEditRequested({ teacher })) },
    ];
  }

  /**
   * The order matters: a failed save ends the method, so no event tells of a change that wasn't
   * stored. A teacher who has become active may lack vehicles, and asking for them runs on its
   * own, without a mask and without holding up this method.
   */
  async #saveActivity(teacher: Teacher): Promise<void> {
    await teachersManager.saveTeacher(teacher);
    this.fire(new TeacherEdited({ teacherId: teacher.id }));
    if (teacher.isActive) void this.run(assignMissingVehicles, { mask: false });
  }

  async #call({ person }: Teacher): Promise<void> {
    // A teacher without a person yields an empty list of numbers. Without a number chosen, nothing
    // is dialled.
    const number = await chooseNumber(person?.getPhoneNumbersAsArray() ?? []);
    if (number) dial(number);
  }

  protected override addItem() {
    return this.edit(new TeacherCreationRequested());
  }

  /**
   * Takes up the stored signature if there is one, so signing again changes that record instead of
   * adding a second. Otherwise a new one is prepared, dated now in seconds.
   */
  protected override async hold(teacher: Teacher): Promise<void> {
    const { id: teacherId } = teacher;
    const stored = await teachersManager.loadTeacherSignaturesByConfig({
      fields: { conditions: { teacherId: { equals: teacherId } } },
    });
    const teacherSignature =
      stored.first() ?? new TeacherSignature({ teacherId, signatureDate: toSeconds(new Date()) });
    const title = `חתימת מורה-${teacher.getFormattedName()}`;
    // The request carries the record itself, and the signing screen puts the image into it. That
    // is why the same object can be saved afterwards. Without an answering SignatureCreated the
    // method stops and the stored signature stays.
    if (!(await this.ask(new SignatureCreationRequested({ title, teacherSignature }), SignatureCreated))) return;
    await teachersManager.saveTeacherSignature(teacherSignature);
    // Follows the save, so the list shows no image that failed to be stored. The refresh is needed
    // because changing the map doesn't redraw anything by itself.
    this.#signatures.set(teacherId, teacherSignature.signature);
    this.list.refresh();
  }
}
