/*
 * Defines a professional as a role of a person, with a balance, a link to a teacher and numbered
 * constants for settling methods and types.
 */
import { hasOne } from '../data/associations';
import { float, int } from '../data/fields';
import { record } from '../data/Model';
import { PersonRole } from './kinds/PersonRole';
import { Person } from './Person';
import { Teacher } from './Teacher';

export class Professional extends record(
  'Professional',
  'professionals',
  {
    personId: int(),
    teacherId: int(),
    existingBalance: float(),
    defaultSettlingMethod: int(),
    isDeleted: int(),
    isActive: int(1),
    type: int(),
  },
  PersonRole,
) {
  static readonly SETTLING_METHOD_PROFESSIONAL_NONE = 1;
  static readonly SETTLING_METHOD_PROFESSIONAL_IS_CHARGED = 2;
  static readonly SETTLING_METHOD_PROFESSIONAL_IS_CHARGING = 3;
  /**
   * This constant is 0 and so falsy: compare with === instead of testing for truth.
   */
  static readonly TYPE_PROFESSIONAL = 0;
  static readonly TYPE_TEACHER_OTHER_STUDENT = 1;

  static readonly associations = {
    person: hasOne(() => Person, 'personId'),
    teacher: hasOne(() => Teacher, 'teacherId', { shared: true }),
  };
  declare teacher?: Teacher;
}
