/*
 * Answers a request to create something at a given time, by its type and by whether a student is
 * known. Some types need no student and open their editor at once, and tests without a student are
 * created in bulk without a screen. For the rest a missing student is chosen first; then lessons,
 * tests and theory are booked directly, while charges and documents open an editor. The order of
 * these checks matters, as each one relies on the earlier ones having returned. A student id of 0
 * means that there is none.
 */
import { calendarEvents } from '../../core/events/calendarEvents';
import { controllerEvents } from '../../core/events/controllerEvents';
import { eventCentral } from '../../core/events/EventCentral';
import { licensesManager } from '../../managers/LicensesManager';
import { testsManager } from '../../managers/TestsManager';
import type { CalendarItem } from '../../model/CalendarItem';
import { chooseFromList } from '../../platform/ui/pickers/chooseOption';
import { ask, type Completion } from '../ask';
import { type BookingOptions, bookEntry } from '../bookEntry';
import type { Router } from './Router';
import { type AnyOpening, answers, opening } from './route';

/** What a request may say beyond its time and student; each kind takes what concerns it. */
interface EntryParams extends BookingOptions {
  /** How many tests without a student. */
  count?: number;
  /**
   * Reaches the charge editor alone.
   */
  isCharge?: boolean;
  /** The completed entry that a document is for. */
  entryCompletedInvoice?: CalendarItem;
  /**
   * Has an effect only together with entryCompletedInvoice.
   */
  studentFileIdForShowStudyTask?: number;
}

interface Request {
  entryType: string;
  entryDateAndTime: Date;
  studentId: number;
  credit: boolean;
  entryParams: EntryParams;
}

/** An editor for an entry of nobody's, or of other schools' students. */
const editor = () =>
  opening({
    // The duration lies among the entryParams and is lifted to the top level for the screen.
    config: ({ entryDateAndTime, entryParams: { duration } }: Request) => ({ entryDateAndTime, duration }),
  });

/**
 * Looked at only while no student is known. Each kind gets an opening of its own, so a meeting
 * that is being opened doesn't hold back a lecture.
 */
const withoutStudent: Readonly<Record<string, AnyOpening<Request>>> = {
  meeting: editor(),
  lecture: editor(),
  testOtherStudents: editor(),
};

const chargeEditor = opening({
  config: ({ entryDateAndTime, studentId, entryParams: { isCharge } }: Request) => ({
    entryDateAndTime,
    studentId,
    isCharge,
  }),
});

const receiptEditor = opening({
  config: ({ entryDateAndTime, studentId, credit }: Request) => ({ entryDateAndTime, studentId, credit }),
});

const invoiceEditor = opening({
  // The flag comes from the type's name: studentInvoiceAndReceipt contains the text and gives
  // true, studentInvoice gives false.
  config: ({ entryType, entryDateAndTime, studentId, credit, entryParams: { entryCompletedInvoice } }: Request) => ({
    entryDateAndTime,
    studentId,
    credit,
    isInvoiceAndReceipt: entryType.includes('nvoiceAndReceipt'),
    entryCompletedInvoice,
  }),
});

/**
 * The two invoice types share one opening, so while one is being opened a request for the other is
 * dropped as well.
 */
const forStudent: Readonly<Record<string, AnyOpening<Request>>> = {
  charge: chargeEditor,
  studentInvoiceAndReceipt: invoiceEditor,
  studentInvoice: invoiceEditor,
  studentReceipt: receiptEditor,
};

/**
 * These are booked through bookEntry and have no editor in the tables above.
 */
const isBookable = (type: string) => type === 'lesson' || type === 'test' || type === 'theory';

/** What the student is chosen for, as the list's title says it. */
function getPurpose(type: string, { length = 1, count = 1 }: EntryParams): string {
  const purpose = { lesson: 'לשיעור', test: 'למ.פ', theory: 'לתאוריה' }[type] ?? '';
  // A lesson of length 2 gets the mark, and so do two tests of length 1; where both are absent
  // they count as 1 and the purpose stands alone.
  return length > 1 || count > 1 ? `${purpose}*2` : purpose;
}

/**
 * Answers undefined where the selection ends without a student, and the creation stops there.
 */
async function chooseStudent(router: Router, type: string, params: EntryParams): Promise<number | undefined> {
  const { StudentSelectionRequested, StudentSelected } = controllerEvents;
  const suffix = getPurpose(type, params);
  return (await ask(router, new StudentSelectionRequested({ suffix }), StudentSelected))?.studentId;
}

/** Tests whose students are chosen later are for one kind of licence. */
async function createEmptyTests(start: Date, params: EntryParams): Promise<void> {
  const categories = licensesManager.getLicenseCategoriesForPicker();
  // One category is taken without asking. With none, the value is undefined and nothing is
  // created.
  const licenseCategory =
    categories.length > 1 ? await chooseFromList(categories, { title: 'בחר רשיונות לטסט' }) : categories[0]?.value;
  if (licenseCategory !== undefined) await testsManager.createEntry(start, { ...params, licenseCategory });
}

export const entryCreationRoutes = [
  answers(calendarEvents.EntryCreationRequested, async (request, router): Promise<Completion> => {
    const { entryType: type, entryDateAndTime, credit, student } = request;
    const entryParams: EntryParams = request.entryParams;
    // Read from the student record first, and from the bare id if the record is absent or has no
    // id.
    const known = student?.id ?? request.studentId;
    const unnamed = known ? undefined : withoutStudent[type];
    if (unnamed) return router.open(unnamed, { ...request, entryParams, studentId: 0 });
    // An internal test goes on to the choice of a student instead.
    if (!known && type === 'test' && !entryParams.isInternal) {
      await createEmptyTests(entryDateAndTime, entryParams);
      return undefined;
    }
    // With || and not ??, so that an id of 0 also leads to the choice.
    const studentId = known || (await chooseStudent(router, type, entryParams));
    if (!studentId) return undefined;
    if (isBookable(type)) {
      // No screen was opened here, so whoever asked gets no completion.
      await bookEntry({ type, start: entryDateAndTime, studentId, options: entryParams });
      return undefined;
    }
    const found = forStudent[type];
    if (!found) throw new Error(`There is no way to create "${type}"`);
    // Answers when the editor has completed or gone, so what follows doesn't run while it is open.
    const completion = await router.open(found, { entryType: type, entryDateAndTime, studentId, credit, entryParams });
    const { entryCompletedInvoice, studentFileIdForShowStudyTask: studentFileId } = entryParams;
    if (entryCompletedInvoice && studentFileId) {
      eventCentral.fire(router, new controllerEvents.ShowStudentTasksRequested({ studentFileId }));
    }
    return completion;
  }),
];
