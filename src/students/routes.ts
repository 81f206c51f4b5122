/*
 * Connects the events about students with the screens that answer them. Descriptions made with
 * `opening` are shared by several routes and turn a request into the configuration of a screen.
 * Routes made with `answers` run code of their own, such as a check or a choice from a list,
 * before they return a completion, while those made with `opens` lead straight to a screen.
 * Screens are imported dynamically, so their code is loaded only when one is needed.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import type { BusEvent } from '../core/events/event';
import { agreementsManager } from '../managers/AgreementsManager';
import { testsManager } from '../managers/TestsManager';
import { vehiclesManager } from '../managers/VehiclesManager';
import { fromSeconds } from '../platform/DateUtils';
import { alert } from '../platform/ui/messageBox';
import type { Completion } from '../ui/ask';
import type { Router } from '../ui/router/Router';
import { answers, opening, opens } from '../ui/router/route';
import { chooseStudent, onSelected, type Selection } from './list/chooseStudent';

const events = controllerEvents;

interface StudentRequest {
  studentId?: number;
  /**
   * A plain yes or no here, whereas `FileRequest` names the tab under the same key.
   */
  jumpToCard?: boolean;
}

/** The student's details and card; without an id, a new student. */
const studentEditor = opening({
  screen: () => import('./editor/StudentEditor').then((file) => file.StudentEditor),
  config: ({ studentId, jumpToCard }: StudentRequest) => ({ recordId: studentId, jumpToCard }),
});

/**
 * Positions of the tabs in the file editor: 'agreements' gives `activeItem` 2, and a request
 * without a tab gives 0. They have to follow the order of the tabs there.
 */
const fileTabs = { dates: 1, agreements: 2, studyTasks: 3 };

interface FileRequest {
  studentFileId: number;
  jumpToCard?: keyof typeof fileTabs;
}

const studentFileEditor = opening({
  screen: () => import('./file/StudentFileEditor').then((file) => file.StudentFileEditor),
  gone: events.StudentFileDestroyed,
  config: ({ studentFileId, jumpToCard }: FileRequest) => ({
    recordId: studentFileId,
    activeItem: jumpToCard ? fileTabs[jumpToCard] : 0,
  }),
});

const studentList = opening({
  screen: () => import('./list/StudentList').then((file) => file.StudentList),
  config: ({ suffix }: { suffix?: string }) => ({ title: suffix ? `בחר תלמיד ${suffix}` : 'בחר תלמיד' }),
});
const testCandidates = opening({
  screen: () => import('./candidates/TestCandidatesStudentsQuery').then((file) => file.TestCandidatesStudentsQuery),
  config: ({ date, licenseCategory }: { date: Date; licenseCategory: number }) => ({ date, licenseCategory }),
});

type SelectionRequest = BusEvent & InstanceType<typeof events.StudentSelectionRequested>;

/**
 * The list of candidates depends on the test's date and licence category, so the test is loaded
 * first. The start time lies two associations away, on the entry of the student entry, hence the
 * nested configuration. If the test or a link to its entry is missing, the start falls back to 0,
 * and the category does so without a test.
 */
async function chooseTestCandidate(router: Router, { testId = 0 }: SelectionRequest): Promise<Selection | undefined> {
  const test = await testsManager.loadEntryById(testId, {
    associations: { studentEntry: { associations: { entry: {} } } },
  });
  const date = fromSeconds(test?.studentEntry?.entry?.start ?? 0);
  return chooseStudent(router, testCandidates, { date, licenseCategory: test?.licenseCategory ?? 0 });
}

/**
 * Returns the request only if there is an active vehicle and a default agreement. The vehicles are
 * checked first, so a school lacking both is told only of the vehicles; either alert leads to
 * undefined.
 */
async function checkNewStudent(request: StudentRequest): Promise<StudentRequest | undefined> {
  if (!vehiclesManager.getNumberOfActiveVehicles()) await alert('', 'אין רכבים פעילים במערכת');
  else if (await agreementsManager.loadDefaultAgreementId()) return request;
  else await alert('', 'אין הסכם במערכת');
  return undefined;
}

/**
 * Shared by creation and editing; only the edit route passes a `recordId`, and without one the
 * editor starts a new student.
 */
const otherStudentEditor = () => import('./others/OtherStudentEditor').then((file) => file.OtherStudentEditor);

export const studentRoutes = [
  answers(events.StudentCreationRequested, async (_request, router): Promise<Completion> => {
    const checked = await checkNewStudent({});
    // A failed check passes undefined on as the completion, and no editor opens.
    return checked && router.open(studentEditor, checked);
  }),
  answers(events.StudentEditRequested, async ({ studentId }, router): Promise<Completion> => {
    if (studentId) return router.open(studentEditor, { studentId });
    // It stays open while one student after another is edited.
    const list = await router.show(studentList, {});
    // Fires the same event again, now with an id, so this route runs a second time and takes the
    // branch above that opens the editor.
    if (list) onSelected(list, ({ studentId }) => list.fire(new events.StudentEditRequested({ studentId })));
    return undefined;
  }),
  answers(events.ShowStudentCardRequested, ({ studentId }, router) =>
    router.open(studentEditor, { studentId, jumpToCard: true }),
  ),
  answers(events.StudentSelectionRequested, async (request, router): Promise<Completion> => {
    // Both branches give undefined when the user leaves the list without choosing.
    const selection = request.testCandidatesRequested
      ? await chooseTestCandidate(router, request)
      : await chooseStudent(router, studentList, request);
    const { callback, scope } = request;
    // An ordinary selection reports back even when nothing was chosen, with null as the id; a
    // selection of test candidates calls back only after a choice. The callback runs with `scope`
    // as its `this`, and without a scope it is not called.
    if (callback && scope && (selection || !request.testCandidatesRequested)) {
      callback.call(scope, selection?.studentId ?? null);
    }
    // The selection is itself the event that completes the request; without one the completion is
    // undefined.
    return selection && { event: selection };
  }),

  // Student files
  answers(events.StudentFileEditRequested, (request, router) => router.open(studentFileEditor, request)),
  answers(events.ShowStudentTasksRequested, ({ studentFileId }, router) =>
    router.open(studentFileEditor, { studentFileId, jumpToCard: 'studyTasks' }),
  ),

  // What is sent to a student
  opens(events.SendStudentFinancialDocumentsRequested, {
    screen: () => import('./card/SendStudentFinancialDocuments').then((file) => file.SendStudentFinancialDocuments),
    config: ({ studentId }) => ({ studentId }),
    gone: events.SendStudentFinancialDocumentsDestroyed,
  }),
  opens(events.TransferStudentsRequested, {
    screen: () => import('./transfer/TransferStudents').then((file) => file.TransferStudents),
    config: ({ destinationVehicle, sourceVehicle }) => ({ destinationVehicle, sourceVehicle }),
  }),

  // Other schools' students
  opens(events.OtherStudentsListRequested, {
    screen: () => import('./others/OtherStudentsList').then((file) => file.OtherStudentsList),
  }),
  opens(events.OtherStudentCreationRequested, {
    screen: otherStudentEditor,
    gone: events.OtherStudentEditedDestroyed,
  }),
  opens(events.OtherStudentEditRequested, {
    screen: otherStudentEditor,
    // A request without an id is not passed on, because the editor would take the missing
    // `recordId` for a new student.
    before: (request) => (request.otherStudentId ? request : undefined),
    config: ({ otherStudentId }) => ({ recordId: otherStudentId }),
    gone: events.OtherStudentEditedDestroyed,
  }),
];
