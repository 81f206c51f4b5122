import { messageKey, messagesManager, type Occasion, readParts } from '../managers/MessagesManager';
import { teachersManager } from '../managers/TeachersManager';
import { Message } from '../model/Message';
import type { StudentEntry } from '../model/StudentEntry';
import { getDayName } from '../platform/DateUtils';

/** What a message to the student of an entry is put together from, in the student's language. */
export function prepareMessage(occasion: Occasion, studentEntry: StudentEntry) {
  const student = studentEntry.getActualStudent()!;
  const teacher = teachersManager.loadActiveTeacherById(studentEntry.teacherId)?.person;
  const parts = readParts(messagesManager.getMessage(messageKey(student.messageLanguage, occasion)));
  return {
    student,
    teacher: teacher ? `${teacher.firstName} ${teacher.lastName}` : '',
    part: (number: number) => parts[`part${number}`] ?? '',
    /** Only Hebrew messages name the day. */
    dayOf: (date: Date) => (student.messageLanguage === Message.LANGUAGE_HEBREW ? `יום ${getDayName(date)} ` : ''),
  };
}
