/*
 * Lists students of other schools by name, phone and activity, and offers adding, editing and
 * switching a student between active and inactive. The records are loaded with their persons and
 * sorted before they are shown. Adding and editing go out as requests through `edit`, so this list
 * does not depend on the editor's class.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { otherStudentsManager } from '../../managers/OtherStudentsManager';
import type { OtherStudent } from '../../model/OtherStudent';
import { ListScreen } from '../../ui/ListScreen';
import { activityColumn, cellPhoneColumn, nameColumn, sortPeople } from '../../ui/people';

const { OtherStudentCreationRequested, OtherStudentEdited, OtherStudentEditRequested } = controllerEvents;

/** Students of other schools, who come for an internal test. */
export class OtherStudentsList extends ListScreen<OtherStudent> {
  static override readonly tag: string = 'other-students-list';

  protected override readonly columns = [nameColumn('45%'), cellPhoneColumn('35%'), activityColumn('20%')];
  protected override readonly searchPlaceholder = 'חפש';

  protected override build(): void {
    // Title and add button are set before `super.build()`, so that the base class finds them when
    // it builds.
    this.title = 'תלמידים לא שלי';
    this.addButtonVisible = true;
    super.build();
  }

  protected override async load() {
    return sortPeople(await otherStudentsManager.loadOtherStudentsByConfig({ associations: { person: {} } }));
  }

  protected override isActive({ isActive }: OtherStudent) {
    return isActive === 1;
  }

  /**
   * Only the name is offered to the search, so a phone number typed there is not among the texts
   * compared.
   */
  protected override searchTexts(student: OtherStudent) {
    return [student.getFormattedName()];
  }

  protected override actions(student: OtherStudent) {
    const { id: otherStudentId } = student;
    return [
      this.activation(student, async (changed) => {
        // Saved first and announced afterwards, so that whoever hears the event can rely on the
        // change being stored.
        await otherStudentsManager.saveOtherStudent(changed);
        this.fire(new OtherStudentEdited({ otherStudentId }));
      }),
      { text: 'ערוך', icon: 'Pencil', tap: () => this.edit(new OtherStudentEditRequested({ otherStudentId })) },
    ];
  }

  protected override addItem() {
    return this.edit(new OtherStudentCreationRequested());
  }
}
