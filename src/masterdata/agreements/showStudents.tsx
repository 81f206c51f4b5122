import { studentsManager } from '../../managers/StudentsManager';
import type { Agreement } from '../../model/Agreement';
import { Person } from '../../model/Person';
import { create, Panel } from '../../platform/ui';
import './showStudents.css';

/** Says whose entries an agreement prices. */
export async function showStudents({ id, description }: Agreement): Promise<void> {
  const students = await studentsManager.loadStudentAssignedToAgreement(id);
  create(Panel, {
    title: `תלמידים המשוייכים להסכם ${description}`,
    width: '21.5em',
    height: '30em',
    children: students.length ? (
      <ul class="students-of-agreement">
        {students.map(({ idNum, isActive, vehicle, firstName, nickName, lastName }) => (
          <li class={isActive > 0 ? 'active' : 'inactive'}>
            {[idNum, new Person({ firstName, nickName, lastName }).getFormattedName(), vehicle].join(' ')}
          </li>
        ))}
      </ul>
    ) : (
      <p class="students-of-agreement">אין תלמידים המשוייכים להסכם זה</p>
    ),
  }).show();
}
