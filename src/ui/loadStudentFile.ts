import { UserError } from '../core/UserError';
import { studentsManager } from '../managers/StudentsManager';
import type { StudentFile } from '../model/StudentFile';

/** A student's file, the current one unless another is named, with all that a booking needs to know. */
export async function loadStudentFile(studentId: number, studentFileId = 0): Promise<StudentFile> {
  const student = await studentsManager.loadStudentByIdAndConfig(studentId, {
    associations: {
      person: {},
      studentFile: { associations: { vehicle: { optional: true, associations: { license: {} } } } },
    },
  });
  const file = student?.files.getById(studentFileId) ?? student?.getActualStudentFile();
  if (!file) throw new UserError('לתלמיד אין תיק לימוד');
  file.student = student;
  return file;
}
