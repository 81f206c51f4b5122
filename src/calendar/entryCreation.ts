import { calendarEvents } from '../core/events/calendarEvents';
import { studentsManager } from '../managers/StudentsManager';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import { ask } from '../ui/ask';
import { type BookingOptions, bookEntry } from '../ui/bookEntry';
import type { CalendarState } from './CalendarState';
import type { NewEntryType } from './newEntryTypes';

interface Wish {
  entryType: 'lesson' | 'test' | 'meeting' | 'lecture' | 'testOtherStudents';
  entryParams?: BookingOptions & { count?: number };
}

const wishes: Readonly<Record<NewEntryType, Wish>> = {
  lesson1: { entryType: 'lesson' },
  'lesson1.5': { entryType: 'lesson', entryParams: { length: 1.5 } },
  lesson2: { entryType: 'lesson', entryParams: { length: 2 } },
  internalTest: { entryType: 'test', entryParams: { isInternal: true } },
  test1: { entryType: 'test' },
  test2: { entryType: 'test', entryParams: { count: 2 } },
  meeting: { entryType: 'meeting' },
  lecture: { entryType: 'lecture' },
  testOtherStudents: { entryType: 'testOtherStudents' },
};

/** Lessons and tests are for the student being scheduled; all else is for nobody. */
const isForStudent = (type: NewEntryType) => ['lesson', 'test'].includes(wishes[type].entryType);

/** For whom a tap on a free time books, as the title of the question before it. */
export async function getBookingTitle({ values }: CalendarState): Promise<string> {
  const studentId = values.schedulingParameters?.studentId;
  if (!studentId || !isForStudent(values.entryTypeForNewEntries)) return '';
  const student = await studentsManager.loadStudentByIdAndConfig(studentId, { associations: { person: {} } });
  return student ? `קביעת רשומה ל${student.getFormattedName()}` : '';
}

/**
 * Creates what `entryTypeForNewEntries` says at a time: for the student being scheduled with that student's teacher
 * and vehicle, or without a student through the kind's editor. Resolves when it is stored, or given up.
 */
export async function createCalendarEntry(calendar: CalendarState, entryDateAndTime: Date): Promise<void> {
  const { entryTypeForNewEntries, schedulingParameters: scheduled } = calendar.values;
  const { entryType, entryParams = {} } = wishes[entryTypeForNewEntries];
  if (scheduled?.studentId && (entryType === 'lesson' || entryType === 'test')) {
    await bookEntry({
      type: entryType,
      start: entryDateAndTime,
      studentId: scheduled.studentId,
      studentFileId: scheduled.studentFileId ?? undefined,
      teacherId: scheduled.teacherId ?? undefined,
      vehicleId: scheduled.vehicleId ?? undefined,
      options: entryParams,
    });
  } else {
    await ask(
      calendar,
      new calendarEvents.EntryCreationRequested({ entryType, entryDateAndTime, entryParams: { ...entryParams } }),
    );
  }
}

export interface DocumentRequest {
  /** An invoice, or an invoice-receipt; else a receipt. */
  kind: 'invoice' | 'invoiceAndReceipt' | 'receipt';
  dateTime: Date;
  isCredit?: boolean;
  studentId: number;
  /** The item that is done once the document is stored. */
  entryCompletedInvoice?: CalendarItem;
}

const documentTypes = {
  invoice: 'studentInvoice',
  invoiceAndReceipt: 'studentInvoiceAndReceipt',
  receipt: 'studentReceipt',
};

/** Opens the editor of a student's new document. Resolves when that is stored, or given up. */
export async function createStudentDocument(request: DocumentRequest): Promise<void> {
  const { kind, dateTime, isCredit = false, studentId, entryCompletedInvoice } = request;
  await ask(
    entryCompletedInvoice,
    new calendarEvents.EntryCreationRequested({
      entryType: documentTypes[kind],
      entryDateAndTime: dateTime,
      studentId,
      credit: isCredit,
      entryParams: entryCompletedInvoice ? { entryCompletedInvoice } : {},
    }),
  );
}
