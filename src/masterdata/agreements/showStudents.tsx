/*
 * Opens a panel with the students assigned to an agreement, or a sentence saying that there are
 * none.
 */
import { listAssignedStudents } from '../../managers/assignedStudents';
import { studentsManager } from '../../managers/StudentsManager';
import type { Agreement } from '../../model/Agreement';
import { create, Panel } from '../../platform/ui';

/** Says whose entries an agreement prices. */
export async function showStudents({ id, description }: Agreement): Promise<void> {
  // Loaded before the panel is made, so it opens with its final content, and not at all if loading
  // fails.
  const students = await studentsManager.loadStudentAssignedToAgreement(id);
  create(Panel, {
    title: `תלמידים המשוייכים להסכם ${description}`,
    width: '21.5em',
    height: '30em',
    children: students.length ? (
      listAssignedStudents(students)
    ) : (
      <p class="assigned-students">אין תלמידים המשוייכים להסכם זה</p>
    ),
  }).show();
}
