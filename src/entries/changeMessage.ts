import { messageKey, messagesManager, type Occasion } from '../managers/MessagesManager';
import { teachersManager } from '../managers/TeachersManager';
import { Message } from '../model/Message';
import type { StudentEntry } from '../model/StudentEntry';
import { getDayName } from '../platform/DateUtils';
import { formatDate } from '../platform/formatDate';

/** What a student reads whose appointment was moved, in the student's language. */
export function getChangeMessage(occasion: Occasion, old: Date, studentEntry: StudentEntry): string {
  const { place } = studentEntry;
  const student = studentEntry.getActualStudent()!;
  const teacher = teachersManager.loadActiveTeacherById(studentEntry.teacherId)?.person;
  const start = studentEntry.getStartDate();
  const parts = JSON.parse(messagesManager.getMessage(messageKey(student.messageLanguage, occasion)) ?? '{}');
  const part = (number: number) => String(parts[`part${number}`] ?? '');
  const dayOf = (date: Date) => (student.messageLanguage === Message.LANGUAGE_HEBREW ? `יום ${getDayName(date)} ` : '');
  return [
    `${part(1)} ${student.getFormattedName()} ${part(2)} `,
    `${formatDate(old, 'd-m-Y')} ${dayOf(old)}${formatDate(old, 'H:i')}, `,
    `${part(3)} ${student.writeDate(start)} ${dayOf(start)}`,
    `${part(4)} ${formatDate(start, 'H:i')}, `,
    `${part(5)} ${teacher ? `${teacher.firstName} ${teacher.lastName}` : ''}.`,
    place ? `${part(6)}-${place.name}.` : '',
  ].join('');
}
