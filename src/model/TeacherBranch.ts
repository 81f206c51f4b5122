/*
 * Links a teacher to a branch, so that one teacher can belong to several branches. Teacher holds
 * these rows as teacherBranches, and both ends can be followed from a row.
 */
import { belongsTo } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { Branch } from './Branch';
import { Teacher } from './Teacher';

export class TeacherBranch extends record('TeacherBranch', 'teachersBranches', {
  teacherId: int(),
  branchId: int(),
  isDeleted: int(),
}) {
  static readonly associations = {
    teacher: belongsTo(() => Teacher, 'teacherId', { dataName: 'teacher' }),
    branch: belongsTo(() => Branch, 'branchId', { dataName: 'branch' }),
  };
  declare teacher?: Teacher;
  declare branch?: Branch;
}
