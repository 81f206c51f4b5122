/*
 * Links a student to a license by their ids. The student is read as student here, but its
 * association uses the data name studentOfStudentLicense.
 */
import { belongsTo } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { Student } from './Student';

export class StudentLicense extends record('StudentLicense', 'studentLicense', {
  studentId: int(),
  licenseId: int(),
  isDeleted: int(),
}) {
  static readonly associations = {
    student: belongsTo(() => Student, 'studentId', { dataName: 'studentOfStudentLicense' }),
  };
  declare student?: Student;
}
