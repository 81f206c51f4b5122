/*
 * Lists a student's study files and offers deleting, mailing the agreement or editing when one is
 * tapped. The `student` setter supplies the collection, and `reload` and `#delete` then work on
 * that collection instead of on the list. Editing isn't done here: the request goes out through
 * the event centre.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { eventCentral } from '../../core/events/EventCentral';
import { studentsManager } from '../../managers/StudentsManager';
import type { Student } from '../../model/Student';
import type { StudentFile } from '../../model/StudentFile';
import { ActionBar, alert, Component, create, List } from '../../platform/ui';
import { run } from '../../ui/run';
import { mailAgreement } from '../letters/mail';

/** The study files of a student, and what can be done with each. */
export class StudentFiles extends Component {
  static override readonly tag: string = 'student-files';

  /** The student's address as the form has it now. */
  email: (() => string) | undefined;

  #student: Student | undefined;
  readonly #list = create(List<StudentFile>, {
    row: (file) => <b>{file.getTitle()}</b>,
    onItemtap: (file: StudentFile) => this.#offer(file),
  });

  set student(student: Student) {
    this.#student = student;
    // Deleted files stay in the collection but are filtered out; `#delete` relies on this to make
    // a row vanish.
    student.files.filterBy(({ isDeleted }) => !isDeleted);
    this.#list.records = student.files;
  }

  /** Shows a file as it is stored now, if it is one of these. */
  async reload(studentFileId: number): Promise<void> {
    const files = this.#student?.files;
    // The editor passes on the id of whichever file was edited, so one of another student, or one
    // that comes before a student is set, is ignored.
    if (!files?.getById(studentFileId)) return;
    const file = await studentsManager.loadStudentFileByIdAndConfig(studentFileId, {
      associations: { vehicle: { optional: true } },
    });
    if (file) files.add(file);
  }

  #offer(file: StudentFile): void {
    const edit = new controllerEvents.StudentFileEditRequested({ studentFileId: file.id });
    create(ActionBar, {
      actions: [
        { text: 'מחק', icon: 'Delete', tap: () => void run(() => this.#delete(file), { mask: false }) },
        {
          text: 'שלח את ההסכם',
          icon: 'Handshake',
          // The address is asked for at the tap, so one just typed is used before it is stored.
          tap: () => void run(() => mailAgreement(file.id, this.email?.() ?? ''), { mask: false }),
        },
        { text: 'ערוך', icon: 'Pencil', tap: () => eventCentral.fire(this, edit) },
      ],
    }).show();
  }

  async #delete(file: StudentFile): Promise<void> {
    const { files } = this.#student!;
    if (files.getCount() < 2) return alert('לא ניתן למחוק תיק לימוד יחיד');
    if (await studentsManager.isFileInUse(file.id)) return alert('לא ניתן למחוק תיק לימוד זה');
    await studentsManager.deletingStudentFile(file.id);
    // Marked only after the manager is done, so a failed deletion leaves the row. The refresh then
    // applies the filter to the new mark.
    file.isDeleted = 1;
    files.refresh();
  }

  protected override build(): void {
    this.append(this.#list);
  }
}
