import type { Student } from '../../model/Student';
import type { StudentFile } from '../../model/StudentFile';
import type { Database } from '../Database';
import { allOf, type Records, saveOwned } from '../saving';

const agreementsOf = (db: Database, studentFileId: number) =>
  db.values<string>(
    `SELECT agreementId || ' ' || coalesce(expirationDate, '') FROM studentFileAgreements
     WHERE studentFileId = ? AND isDeleted IS NOT 1 ORDER BY expirationDate, rowid`,
    [studentFileId],
  );

export const savingStudents = {
  /** The file with its agreements. When these change, what is already priced waits to be priced anew. */
  saveStudentFile(this: Database, file: StudentFile): Promise<StudentFile> {
    return this.transaction(async (db) => {
      const before = file.phantom ? undefined : await agreementsOf(db, file.id);
      await file.saveIncludingHasOneAssociations(db);
      await saveOwned(db, file.studentFileAgreements, 'studentFileId', file.id);
      if (before && String(before) !== String(await agreementsOf(db, file.id))) {
        // Its entries may have been priced since the file was read, so the mark is written in any case.
        await db.query('UPDATE studentFiles SET didAgreementChange = 1 WHERE rowid = ?', [file.id]);
        file.learn({ didAgreementChange: 1 });
      }
      return file;
    });
  },

  /** The student with person and licences. */
  saveStudentWithoutStudentFiles(this: Database, student: Student): Promise<Student> {
    return this.transaction(async (db) => {
      await student.saveIncludingHasOneAssociations(db);
      await saveOwned(db, student.studentLicenses, 'studentId', student.id);
      return student;
    });
  },

  /** The student with person, licences, files and their agreements. */
  saveStudent(this: Database, student: Student): Promise<Student> {
    return this.transaction(async (db) => {
      await db.saveStudentWithoutStudentFiles(student);
      for (const file of allOf(student.files)) {
        file.studentId = student.id;
        await db.saveStudentFile(file);
      }
      return student;
    });
  },

  saveStudents<S extends Records<Student>>(this: Database, students: S): Promise<S> {
    return this.transaction(async (db) => {
      for (const student of allOf(students)) await db.saveStudent(student);
      return students;
    });
  },
};
