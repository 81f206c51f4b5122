/*
 * Stores a teacher's absence as a span from vacationFrom to vacationTo with a comment. The teacher
 * is attached through a shared association.
 */
import { hasOne } from '../data/associations';
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import { Teacher } from './Teacher';

export class TeacherVacation extends record('TeacherVacation', 'teachersVacations', {
  teacherId: int(),
  vacationFrom: int(),
  vacationTo: int(),
  comment: text(),
  isDeleted: int(),
}) {
  static readonly associations = {
    teacher: hasOne(() => Teacher, 'teacherId', { dataName: 'teacher', shared: true }),
  };
  declare teacher?: Teacher;
}
