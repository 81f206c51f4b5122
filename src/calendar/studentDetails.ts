import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import type { CalendarItem } from '../model/CalendarItem';

/** Shows who the student of an entry is, with the ways on to the student's file, card and money. */
export async function showStudentDetails(studentId: number, entry: CalendarItem): Promise<void> {
  eventCentral.fire(entry, new controllerEvents.StudentEditRequested({ studentId }));
}
