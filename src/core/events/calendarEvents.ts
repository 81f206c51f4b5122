import type { CalendarItem } from '../../model/kinds/CalendarItem';
import type { Student } from '../../model/Student';
import { declareEvents, event } from './event';

/** What the calendar asks of the screens around it. */
export const calendarEvents = declareEvents('Tamrix.components.calendar.events', {
  /** A lesson of a chain was stored, of which only the last one is announced as created. */
  EntryStored: event<{ item: CalendarItem }>(),
  /** All that a student has booked was priced anew. */
  EntriesRepriced: event<{ studentId: number }>(),
  EntryCreationRequested: event<
    {
      entryType: string;
      entryDateAndTime: Date;
      student?: Student;
      studentId?: number;
      /** Asks for the credit form of a financial document. */
      credit: boolean;
      /** What only one kind needs, such as a lesson's `length`. */
      entryParams: Readonly<Record<string, unknown>>;
    },
    'credit' | 'entryParams'
  >({ defaults: () => ({ credit: false, entryParams: {} }) }),
  /** Without a file it is for the student's current one. */
  FastLessonSchedulingRequested: event<{ studentId: number; studentFileId?: number | undefined }>(),
  LessonTimesCreationRequested: event<{ dateAndTime: Date }>(),
  StopFastLessonScheduling: event(),
});
