import { hasOne } from '../data/associations';
import { float, int } from '../data/fields';
import { record } from '../data/Model';
import { Person } from './Person';
import { Teacher } from './Teacher';

export class Professional extends record('Professional', 'professionals', {
  personId: int(),
  teacherId: int(),
  existingBalance: float(),
  defaultSettlingMethod: int(),
  isDeleted: int(),
  isActive: int(1),
  type: int(),
}) {
  static readonly associations = {
    person: hasOne(() => Person, 'personId'),
    teacher: hasOne(() => Teacher, 'teacherId', { shared: true }),
  };
  declare person?: Person;
  declare teacher?: Teacher;
}
