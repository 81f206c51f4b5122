import { sendAsAsked } from '../core/Message';
import { messageKey, messagesManager, readParts } from '../managers/MessagesManager';
import { studentsManager } from '../managers/StudentsManager';
import type { Student } from '../model/Student';
import { alert, ask } from '../platform/ui/messageBox';

/** Reminds a student of a debt, if the user means it, in the student's language and by the way that the student prefers. */
export async function remindOfDebt(student: Student, debt: number): Promise<void> {
  if (debt <= 0) return;
  const isSure = await ask({
    message: 'שליחת מסרון על החוב לתלמיד',
    choices: [
      { text: 'ביטול', value: false },
      { text: 'אישור', value: true, look: 'strong' },
    ],
  });
  if (!isSure) return;
  const template = messagesManager.getMessage(messageKey(student.messageLanguage, 'Debt'));
  const { part1, part2, part3, part4 } = readParts(template);
  if (![part1, part2, part3, part4].some((part) => part?.trim())) {
    return alert('שגיאה', 'אין נוסח להודעה על חוב בשפת התלמיד. אפשר להוסיף אותו במסך המסרונים.');
  }
  const [file] = await studentsManager.loadStudentFilesByConfig({
    associations: { teacher: { optional: true, associations: { person: {} } } },
    // The course that all lists tell the teacher of: the first that goes on, else the first.
    fields: { conditions: { studentId: { equals: student.id } }, order: [{ active: 'desc' }, { id: 'asc' }] },
  });
  const date = student.writeDate(new Date());
  const teacher = file?.teacher?.getFormattedName();
  const text = [part1, student.getFormattedName(), part2, date, part3, debt, part4, teacher].filter(Boolean).join(' ');
  await sendAsAsked(student.person?.getPhoneNumbersAsArray() ?? [], text, student.messageType);
}
