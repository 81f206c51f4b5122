import { controllerEvents } from '../core/events/controllerEvents';
import { studentsManager } from '../managers/StudentsManager';
import type { Student } from '../model/Student';
import { PickerField } from '../platform/ui/fields/PickerField';
import { ask } from '../ui/ask';
import { confirmAgreementChange } from '../ui/confirmAgreementChange';
import { run } from '../ui/run';

const { StudentSelected, StudentSelectionRequested } = controllerEvents;

/** A student with the study files, each with what it proposes for an entry. */
export async function loadStudent(studentId: number): Promise<Student | undefined> {
  const student = await studentsManager.loadStudentByIdAndConfig(studentId, {
    associations: {
      person: {},
      place: { optional: true },
      studentFile: {
        associations: {
          vehicle: { optional: true, associations: { license: { optional: true } } },
          teacher: { optional: true, associations: { person: {} } },
        },
      },
    },
  });
  if (!student) return undefined;
  if (!student.files.getCount()) throw new Error('No files for student');
  for (const file of student.files) file.student = student;
  return student;
}

/** Whose entry it is. A tap opens the list of students. */
export class StudentField extends PickerField<Student | null> {
  static override readonly tag: string = 'student-field';
  protected override readonly empty = null;

  protected override textOf(student: Student | null): string {
    return student?.getFormattedName() ?? '';
  }

  /** A student whose agreement has changed comes with all earlier entries priced anew, or not at all. */
  protected override async pick(): Promise<Student | undefined> {
    const chosen = await ask(this, new StudentSelectionRequested(), StudentSelected);
    if (!chosen) return undefined;
    let student: Student | undefined;
    await run(async () => {
      student = await loadStudent(chosen.studentId);
    });
    const file = student?.getActualStudentFile();
    return file && (await confirmAgreementChange(file)) ? student : undefined;
  }

  protected override build(children: Node[]): void {
    this.label ||= 'תלמיד';
    this.placeholder ||= 'בחר תלמיד';
    this.icon = 'Pencil';
    super.build(children);
  }
}
