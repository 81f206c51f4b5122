/*
 * Checks the text about a moved lesson for students with different wishes about language and
 * calendar. The two managers are initialized first; the student, file and entry are built in
 * memory by `tell` and never stored, and only the teacher comes from the database.
 */
import { expect, test } from 'vitest';
import { aTeacher, at, emptySchool } from '../../test/school';
import { messagesManager } from '../managers/MessagesManager';
import { teachersManager } from '../managers/TeachersManager';
import { Entry } from '../model/Entry';
import { Person } from '../model/Person';
import { Student } from '../model/Student';
import { StudentEntry } from '../model/StudentEntry';
import { StudentFile } from '../model/StudentFile';
import { getChangeMessage } from './changeMessage';

test('names the days in Hebrew only, and the Hebrew date for those who want it; needs no readable template', async () => {
  await emptySchool();
  const { id: teacherId } = await aTeacher({ isActive: 1 });
  await messagesManager.init();
  await teachersManager.init();
  const tell = (wishes: Partial<Student>) => {
    const studentEntry = new StudentEntry({ teacherId });
    studentEntry.entry = new Entry({ start: at('2026-03-03 11:00') });
    studentEntry.studentFile = new StudentFile();
    studentEntry.studentFile.student = Object.assign(new Student(), wishes);
    studentEntry.studentFile.student.person = new Person({ firstName: 'נועה', lastName: 'לוי' });
    return getChangeMessage('ChangeLesson', new Date('2026-03-01 10:00'), studentEntry);
  };
  // The template's parts come out blank here, yet the name, both times and the teacher are still
  // told, without names of days.
  expect(tell({ messageLanguage: 2 })).toBe(' נועה לוי  01-03-2026 10:00,  03-03-2026  11:00,  מורה לוי.');
  // 1 March 2026 is a Sunday and 3 March a Tuesday; the Hebrew date stands beside the new date
  // alone.
  expect(tell({ showHebrewDate: 1 })).toContain(
    'שנקבע ב 01-03-2026 יום ראשון 10:00, השתנה לתאריך 03-03-2026 (י״ד אדר) יום שלישי בשעה 11:00,',
  );
  await messagesManager.setMessage('russianChangeLesson', '');
  // With its template overwritten, language 3 has to give the very text of language 2.
  expect(tell({ messageLanguage: 3 })).toBe(tell({ messageLanguage: 2 }));
});
