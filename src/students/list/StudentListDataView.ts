/*
 * Fills the rows of the student list and remembers the selection by the student's id, not by row,
 * so that it outlasts the reuse of rows. Filling a row looks up its colours, chooses its details
 * and restores its selected state. A tap changes the selection, updates the existing rows and then
 * tells listeners what happened.
 */
import { settingsManager } from '../../managers/SettingsManager';
import { studentListColorRulesManager } from '../../managers/StudentListColorRulesManager';
import { vehiclesManager } from '../../managers/VehiclesManager';
import type { Student } from '../../model/Student';
import { create } from '../../platform/ui/Component';
import type { ListEvents } from '../../platform/ui/lists/RecordList';
import { RowList } from '../../platform/ui/lists/RowList';
import { type StudentDetail, StudentListDataItem } from './StudentListDataItem';

/** The rows of the student list, of which one at most is selected. */
export class StudentListDataView extends RowList<Student, StudentListDataItem> {
  static override readonly tag: string = 'student-list-data-view';
  declare readonly events: ListEvents<Student> & {
    studentSelected: [student: Student];
    studentDeselected: [student: Student];
  };

  showActions = true;
  /** The details of each row; what tells the school's students apart where none are named. */
  fields: readonly StudentDetail[] | undefined;
  numberOfTeachers = 0;

  /**
   * 0 while nothing is selected; `clearSelection` and a second tap on the selected student both
   * return to it.
   */
  #selectedId = 0;

  override makeRow = () => create(StudentListDataItem, { showActions: this.showActions });

  override fillRow = (row: StudentListDataItem, student: Student) => {
    const onlyActive = settingsManager.getUserSetting('displayActiveVehicle');
    const rules = studentListColorRulesManager.getStudentListColorRules(onlyActive);
    const colors = studentListColorRulesManager.getRuleForStudent(student, rules);
    // Only undefined leads to the automatic choice; an empty `fields` array stays as it is and
    // shows no details.
    row.present(student, this.fields ?? this.#chooseFields(), colors);
    row.selected = student.id === this.#selectedId;
  };

  /**
   * A detail is worth showing only if it can differ between students: 3 active vehicles and 1
   * teacher give just 'vehicle'.
   */
  #chooseFields(): StudentDetail[] {
    const fields: StudentDetail[] = [];
    if (vehiclesManager.getNumberOfActiveVehicles() > 1) fields.push('vehicle');
    if (this.numberOfTeachers > 1) fields.push('teacher');
    return fields;
  }

  clearSelection(): void {
    this.#select(0);
  }

  #select(id: number): void {
    this.#selectedId = id;
    // Updates the rows that exist now; rows filled later compare with `#selectedId` in `fillRow`.
    for (const row of this.all(StudentListDataItem)) row.selected = row.student.id === id;
  }

  protected override tapped(student: Student, row: HTMLElement): void {
    super.tapped(student, row);
    // Has to be read before `#select` changes the id, or the two events would be swapped.
    const isSelected = student.id === this.#selectedId;
    this.#select(isSelected ? 0 : student.id);
    this.emit(isSelected ? 'studentDeselected' : 'studentSelected', student);
  }
}
