/*
 * Stores a teacher as a role of a Person, reached through personId, and adds license numbers and a
 * school name. Branches are two steps away: teacherBranches holds the linking rows, and each row
 * leads to its branch.
 */
import { hasMany, hasOne } from '../data/associations';
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import type { RecordStore } from '../platform/RecordStore';
import { PersonRole } from './kinds/PersonRole';
import { Person } from './Person';
import { TeacherBranch } from './TeacherBranch';

export class Teacher extends record(
  'Teacher',
  'teachers',
  {
    personId: int(),
    isDeleted: int(),
    isActive: int(1),
    teacherLicense: int(),
    professionalManagerLicense: int(),
    schoolName: text(),
  },
  PersonRole,
) {
  static readonly associations = {
    person: hasOne(() => Person, 'personId'),
    teacherBranch: hasMany(() => TeacherBranch, 'teacherId', { property: 'teacherBranches' }),
  };
  /** The id of the school's owner, whose details stand among the settings too. */
  static readonly OWNER_ID = 1;
  /**
   * The name must match the association's property option; declare adds only the type and creates
   * no field.
   */
  declare teacherBranches: RecordStore<TeacherBranch>;
}
