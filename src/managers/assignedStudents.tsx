import { Person } from '../model/Person';
import './assignedStudents.css';

export interface AssignedStudent {
  firstName: string;
  nickName: string;
  lastName: string;
  idNum: number;
  isActive: number | boolean;
  vehicle?: string;
}

/** The students of an agreement or of a sponsor, one a line; those who have stopped stand back. */
export const listAssignedStudents = (students: readonly AssignedStudent[]): HTMLElement =>
  (
    <ul class="assigned-students">
      {students.map(({ idNum, isActive, vehicle, ...names }) => (
        <li class={isActive ? 'active' : 'inactive'}>
          {[idNum, new Person(names).getFormattedName(), vehicle].filter(Boolean).join('   ')}
        </li>
      ))}
    </ul>
  ) as HTMLElement;
