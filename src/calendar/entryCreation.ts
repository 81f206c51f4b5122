import { calendarEvents } from '../core/events/calendarEvents';
import { eventCentral } from '../core/events/EventCentral';
import type { CalendarItem } from '../model/CalendarItem';
import type { CalendarState } from './CalendarState';

/**
 * Creates what `entryTypeForNewEntries` says at a time: for the student being scheduled with that student's teacher
 * and vehicle, or without a student through the kind's editor. Resolves when it is stored, or given up.
 */
export async function createCalendarEntry(calendar: CalendarState, entryDateAndTime: Date): Promise<void> {
  const { entryTypeForNewEntries: type, schedulingParameters } = calendar.values;
  const studentId = schedulingParameters?.studentId ?? undefined;
  eventCentral.fire(
    calendar,
    new calendarEvents.EntryCreationRequested({ entryType: type, entryDateAndTime, ...(studentId && { studentId }) }),
  );
}

export interface DocumentRequest {
  /** An invoice, or an invoice-receipt; else a receipt. */
  kind: 'invoice' | 'invoiceAndReceipt' | 'receipt';
  dateTime: Date;
  isCredit?: boolean;
  studentId: number;
  /** The completed item that the invoice is for. */
  entryCompletedInvoice?: CalendarItem;
}

/** Opens the editor of a student's new document. Answers the saved document's id, or nothing when it was left. */
export async function createStudentDocument(_request: DocumentRequest): Promise<number | undefined> {
  return undefined;
}
