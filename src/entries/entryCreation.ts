import { calendarEvents } from '../core/events/calendarEvents';
import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import { testsManager } from '../managers/TestsManager';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import { ask, type Completion } from '../ui/ask';
import { type BookingOptions, bookEntry } from '../ui/bookEntry';
import type { Router } from '../ui/router/Router';
import { answers, type Opening, opening, type Route } from '../ui/router/route';
import { chooseLicenseCategory } from './tests/chooseForTest';

/** What a request may say beyond its time and student; each kind takes what concerns it. */
interface EntryParams extends BookingOptions {
  /** How many tests without a student. */
  count?: number;
  isCharge?: boolean;
  /** The completed entry that a document is for. */
  entryCompletedInvoice?: CalendarItem;
  studentFileIdForShowStudyTask?: number;
}

export interface CreationRequest {
  entryType: string;
  entryDateAndTime: Date;
  /** 0 for what belongs to no student. */
  studentId: number;
  /** Asks for the credit form of a document. */
  credit: boolean;
  entryParams: EntryParams;
}

/** Editors for new calendar items, by the type that is asked for. */
export type EntryCreators = Readonly<Record<string, Opening<CreationRequest>>>;

const atTime = ({ entryDateAndTime, entryParams: { duration } }: CreationRequest) => ({ entryDateAndTime, duration });

/** For entries of nobody's, or of other schools' students. */
export const creatorsWithoutStudent: EntryCreators = {
  meeting: opening({
    screen: () => import('./MeetingEditor').then((file) => file.MeetingEditor),
    config: atTime,
  }),
  lecture: opening({
    screen: () => import('./LectureEditor').then((file) => file.LectureEditor),
    config: atTime,
  }),
  testOtherStudents: opening({
    screen: () => import('./tests/TestOtherStudentsEditor').then((file) => file.TestOtherStudentsEditor),
    config: atTime,
  }),
};

export const creatorsForStudent: EntryCreators = {
  charge: opening({
    screen: () => import('./ChargeEditor').then((file) => file.ChargeEditor),
    config: ({ entryDateAndTime, studentId, entryParams: { isCharge = false } }: CreationRequest) => ({
      entryDateAndTime,
      studentId,
      isCharge,
    }),
    gone: controllerEvents.ChargeDestroyed,
  }),
};

const isBookable = (type: string) => type === 'lesson' || type === 'test' || type === 'theory';

/** What the student is chosen for, as the list's title says it. */
function getPurpose(type: string, { length = 1, count = 1 }: EntryParams): string {
  const purpose = { lesson: 'לשיעור', test: 'למ.פ', theory: 'לתאוריה' }[type] ?? '';
  return length > 1 || count > 1 ? `${purpose}*2` : purpose;
}

async function chooseStudent(router: Router, type: string, params: EntryParams): Promise<number | undefined> {
  const { StudentSelectionRequested, StudentSelected } = controllerEvents;
  const suffix = getPurpose(type, params);
  return (await ask(router, new StudentSelectionRequested({ suffix }), StudentSelected))?.studentId;
}

/** Tests whose students are chosen later are for one kind of licence. */
async function createEmptyTests(start: Date, params: EntryParams): Promise<void> {
  const licenseCategory = await chooseLicenseCategory();
  if (licenseCategory !== undefined) await testsManager.createEntry(start, { ...params, licenseCategory });
}

/** Books or opens the editor of any new calendar item. */
export const createsEntries = (withoutStudent: EntryCreators, forStudent: EntryCreators): Route =>
  answers(calendarEvents.EntryCreationRequested, async (request, router): Promise<Completion> => {
    const { entryType: type, entryDateAndTime, credit, student } = request;
    const entryParams: EntryParams = request.entryParams;
    const known = student?.id ?? request.studentId;
    const unnamed = known ? undefined : withoutStudent[type];
    if (unnamed) {
      return router.open(unnamed, { entryType: type, entryDateAndTime, studentId: 0, credit, entryParams });
    }
    if (!known && type === 'test' && !entryParams.isInternal) {
      await createEmptyTests(entryDateAndTime, entryParams);
      return undefined;
    }
    const studentId = known || (await chooseStudent(router, type, entryParams));
    if (!studentId) return undefined;
    if (isBookable(type)) {
      await bookEntry({ type, start: entryDateAndTime, studentId, options: entryParams });
      return undefined;
    }
    const found = forStudent[type];
    if (!found) throw new Error(`There is no way to create "${type}"`);
    const completion = await router.open(found, { entryType: type, entryDateAndTime, studentId, credit, entryParams });
    const { entryCompletedInvoice, studentFileIdForShowStudyTask: studentFileId } = entryParams;
    if (entryCompletedInvoice && studentFileId) {
      eventCentral.fire(router, new controllerEvents.ShowStudentTasksRequested({ studentFileId }));
    }
    return completion;
  });
