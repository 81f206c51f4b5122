/*
 * Puts together the message about a moved appointment from the numbered parts of a template, with
 * the old time, the new time and the teacher between them. The place is added only if the entry
 * has one.
 */
import type { Occasion } from '../managers/MessagesManager';
import type { StudentEntry } from '../model/StudentEntry';
import { formatDate } from '../platform/formatDate';
import { prepareMessage } from './studentMessage';

/** What a student reads whose appointment was moved, in the student's language. */
export function getChangeMessage(occasion: Occasion, old: Date, studentEntry: StudentEntry): string {
  const { place } = studentEntry;
  const { student, teacher, part, dayOf } = prepareMessage(occasion, studentEntry);
  // The entry must already hold its new time when this is called; the old one is known only from
  // `old`.
  const start = studentEntry.getStartDate();
  // `dayOf` brings its own trailing space, or is empty, which is why nothing separates it from the
  // hour that follows.
  return [
    `${part(1)} ${student.getFormattedName()} ${part(2)} `,
    `${formatDate(old, 'd-m-Y')} ${dayOf(old)}${formatDate(old, 'H:i')}, `,
    `${part(3)} ${student.writeDate(start)} ${dayOf(start)}`,
    `${part(4)} ${formatDate(start, 'H:i')}, `,
    `${part(5)} ${teacher}.`,
    place ? `${part(6)}-${place.name}.` : '',
  ].join('');
}
