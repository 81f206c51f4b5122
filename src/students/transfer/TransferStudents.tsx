/*
 * Loads the files of the students assigned to the source vehicle, shows a ticked box for each, and
 * on confirmation sends the ids of those still ticked to the destination. The group boxes above
 * them tick students by a condition, and a change to a single student clears the groups again.
 * These two kinds of boxes update each other silently, so that neither sets off the other's
 * handler. Both vehicle ids have to be set before the screen initializes, because the load reads
 * them.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import type { FileOfVehicle } from '../../database/masterdata/vehicles';
import { studentsManager } from '../../managers/StudentsManager';
import { vehiclesManager } from '../../managers/VehiclesManager';
import { CheckboxField, create, FieldSet, Form } from '../../platform/ui';
import { Screen } from '../../ui/Screen';
import './TransferStudents.css';

/** Moves the students of one vehicle to another. */
export class TransferStudents extends Screen {
  static override readonly tag: string = 'transfer-students';

  /** The ids of the vehicles. */
  sourceVehicle = 0;
  destinationVehicle = 0;

  #files: { file: FileOfVehicle; box: CheckboxField }[] = [];
  /**
   * `unticks` marks the group that also works in reverse: unticking it clears the students, while
   * unticking another group leaves them as they are. It begins ticked because the students' boxes
   * do too.
   */
  readonly #groups = [
    { label: 'סמן הכל', ticks: () => true, unticks: true },
    { label: 'פעילים בלבד', ticks: ({ isActive }: FileOfVehicle) => isActive, unticks: false },
    { label: 'לא פעילים בלבד', ticks: ({ isActive }: FileOfVehicle) => !isActive, unticks: false },
  ].map(({ label, ticks, unticks }) => {
    const box: CheckboxField = create(CheckboxField, {
      label,
      checked: unticks,
      onChange: (_, isTicked) => {
        // With two active students and one inactive, ticking the second group ticks the two and
        // clears the third.
        if (isTicked) this.#tick(ticks, box);
        else if (unticks) this.#tick(() => false, box);
      },
    });
    return box;
  });

  protected override build(): void {
    this.title = 'העברת תלמידים';
    this.confirmButtonVisible = true;
  }

  protected override initialize(): void {
    void this.run(() => this.#load());
  }

  async #load(): Promise<void> {
    const describe = (id: number) => vehiclesManager.getVehicleById(id)?.toStringDescriptionOrLicensePlate() ?? '';
    const heading = `העברת תלמידים מ${describe(this.sourceVehicle)} ל${describe(this.destinationVehicle)}`;
    const files = await studentsManager.loadStudentFilesAssignedToVehicle(this.sourceVehicle);
    if (!files.length) {
      this.append(
        <p class="transfer-students-none">
          {heading} -<br />
          אין תלמידים המשוייכים לרכב זה
        </p>,
      );
      return;
    }
    this.#files = files.map((file) => ({ file, box: this.#makeBox(file) }));
    this.append(
      <Form>
        <FieldSet title={heading}>{this.#groups}</FieldSet>
        <FieldSet>{this.#files.map(({ box }) => box)}</FieldSet>
      </Form>,
    );
  }

  #makeBox({ firstName, lastName, isActive, successfulTest }: FileOfVehicle): CheckboxField {
    return create(CheckboxField, {
      label: `${firstName} ${lastName}${successfulTest ? ' עבר טסט' : ''}`,
      class: isActive ? 'active-student' : 'inactive-student',
      checked: true,
      onChange: () => {
        // After a choice by hand no group needs to hold any more. Without `silent`, clearing the
        // first group would untick the students too.
        for (const group of this.#groups) group.setValue(false, { silent: true });
      },
    });
  }

  #tick(isTicked: (file: FileOfVehicle) => boolean, by: CheckboxField): void {
    for (const group of this.#groups) if (group !== by) group.setValue(false, { silent: true });
    // Silent as well, or a student's box would clear the group that was just ticked.
    for (const { file, box } of this.#files) box.setValue(isTicked(file), { silent: true });
  }

  protected override async confirm(): Promise<void> {
    const chosen = this.#files.filter(({ box }) => box.checked).map(({ file }) => file.studentFileId);
    // Without files there is nothing to send and the screen just completes. Otherwise it completes
    // only when `run` reports success.
    const isDone =
      !this.#files.length ||
      (await this.run(() => studentsManager.transferStudents(chosen, this.destinationVehicle), {
        mask: 'מעביר שלב 1/3',
      }));
    if (isDone) this.complete(new controllerEvents.TransferStudentsCompleted());
  }
}
