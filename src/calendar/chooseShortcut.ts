/*
 * Works out what can be done with a calendar item, offers it in a sheet and carries out the
 * choice. `chooseShortcut` gathers the shortcuts for the person and for the item's details, adds
 * editing and moving, and runs the chosen `act` once the sheet has answered. Most acts fire an
 * event on the central bus, with the item as its sender, and leave the work to whoever handles it;
 * others call helpers that can be awaited. Several of these acts are exported, so they can be used
 * without the sheet.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import type { BusEvent } from '../core/events/event';
import { sendAsAsked } from '../core/Message';
import { instantTextsManager } from '../managers/InstantTextsManager';
import { testOtherStudentsIncomesManager } from '../managers/TestOtherStudentsIncomesManager';
import { userInterfaceManager } from '../managers/UserInterfaceManager';
import type { CalendarItem, DetailName } from '../model/kinds/CalendarItem';
import { Lecture } from '../model/Lecture';
import { Lesson } from '../model/Lesson';
import { StudentEntry } from '../model/StudentEntry';
import { Test } from '../model/Test';
import { TestOtherStudents } from '../model/TestOtherStudents';
import type { Action } from '../platform/ui/ActionSheet';
import { askInPanel } from '../platform/ui/askInPanel';
import { create } from '../platform/ui/Component';
import { chooseFromSheet } from '../platform/ui/pickers/chooseOption';
import { ask } from '../ui/ask';
import { getUsualDocument } from './documentTypes';
import { EntryShortcuts } from './EntryShortcuts';
import { createStudentDocument } from './entryCreation';
import { canMove, moveEntry } from './moveEntry';
import { quickChanges } from './quickChanges';
import { showStudentDetails } from './studentDetails';

const events = controllerEvents;
const { EntryEditRequested } = events;

/**
 * What the sheet shows, plus `act`, which runs only after the shortcut was chosen.
 */
type Shortcut = Pick<Action, 'text' | 'icon'> & { act: () => unknown };

const fire = (item: CalendarItem, event: BusEvent) => eventCentral.fire(item, event);

/** Opens the item's own editor. */
export const editEntry = (item: CalendarItem, jumpTo: { jumpToResult?: boolean } = {}) =>
  fire(item, new EntryEditRequested({ entryId: item.id, modelName: item.getModelName(), ...jumpTo }));

/**
 * Holds for student entries that already have a student and are not cancelled; an entry still
 * without one is served by the `noStudent` detail instead.
 */
export const canChangeStudent = (item: CalendarItem): boolean =>
  StudentEntry.isStudentEntry(item) && !!item.getStudentId() && !item.isCancelled();

/**
 * Lets the teacher choose who gets the item: for a test one of the candidates, unless all students are to be offered.
 * Resolves when that student has it, or nobody was chosen.
 */
export async function changeStudent(item: CalendarItem, usePlainList = false): Promise<void> {
  await ask(item, new events.SwitchEntryStudentRequested({ entry: item, usePlainList }));
}

/** What the student of the item has learnt so far. */
export function showStudyTasks(item: CalendarItem): void {
  const studentFileId = item.getStudentEntry?.().studentFileId;
  // An item without a student file is passed over silently.
  if (studentFileId) fire(item, new events.ShowStudentTasksRequested({ studentFileId }));
}

/** First what concerns the person behind an item: tasks and card, a call, a quick text. */
function getPersonShortcuts(item: CalendarItem): Shortcut[] {
  const file = item.getStudentEntry?.().studentFile;
  // Not all kinds of item have these methods, hence the optional calls; an item without numbers
  // gets neither call nor text.
  const numbers = item.getPhoneNumbersForDailyCalendar?.() ?? [];
  const shortcuts: Shortcut[] = [];
  if (file) {
    const { studentId } = file;
    const showCard = () => fire(item, new events.ShowStudentCardRequested({ studentId }));
    shortcuts.push({ text: 'מטלות לימוד', icon: 'Checklist', act: () => showStudyTasks(item) });
    shortcuts.push({ text: 'כרטסת', icon: 'Bill', act: showCard });
  }
  if (numbers.length) {
    const call = () => userInterfaceManager.handleCallForPhoneNumbers(numbers);
    shortcuts.push({ text: 'התקשר', icon: 'Phone', act: call });
    shortcuts.push({ text: 'מסרון', icon: 'Chat', act: () => sendQuickText(item, numbers) });
  }
  return shortcuts;
}

async function sendQuickText(item: CalendarItem, numbers: readonly string[]): Promise<void> {
  // Only active texts are offered, in alphabetical order.
  const texts = await instantTextsManager.loadInstantTextsForPicker({
    fields: { conditions: { isActive: { equals: 1 } }, order: { text: 'ASC' } },
  });
  const chosen = await chooseFromSheet(texts, { title: 'מסרון' });
  // Closing the sheet without a text sends nothing.
  if (!chosen) return;
  // The student's preferred message type is passed along where there is a student; otherwise it is
  // undefined.
  await sendAsAsked(numbers, chosen.text, item.getStudentFile?.()?.student?.messageType);
}

function showIncome({ id: testOtherStudentsId }: TestOtherStudents): void {
  // The income is looked up by the test's id, and both ids travel in the event.
  const incomeId = testOtherStudentsIncomesManager.getIncomeIdByTestOtherStudentsId(testOtherStudentsId);
  eventCentral.fire(null, new events.TestOtherStudentIncomeRequested({ testOtherStudentsId, incomeId }));
}

/** The invoice-receipt that an item was paid with. */
export const showInvoice = (item: CalendarItem, studentInvoiceId: number) =>
  fire(item, new EntryEditRequested({ entryId: studentInvoiceId, modelName: 'StudentInvoice' }));

/** Takes money from an item's student. */
export async function writeDocument(item: CalendarItem, studentId: number): Promise<void> {
  // Only an item with a duration gives a date for the usual document.
  const paidFor = item.doesHaveDuration() ? item.getStartDate() : undefined;
  // The student comes after the spread, so this id wins over any that the usual document may hold.
  await createStudentDocument({ ...(await getUsualDocument(paidFor)), studentId });
}

/** What single details of an item lead to, where it has them. */
function getDetailShortcuts(item: CalendarItem): Shortcut[] {
  // The details an item lists for its icon panel decide which of the shortcuts below it gets.
  const names = new Set<DetailName | undefined>(item.getFieldsForNewIconDetailPanel().map(({ name }) => name));
  const studentId = item.getStudentId?.();
  const studentInvoiceId = item.getStudentEntry?.().studentInvoiceId;
  // The quick changes are offered for lessons and tests only; for other items this is undefined
  // and drops those shortcuts.
  const quick = item instanceof Lesson || item instanceof Test ? item : undefined;
  // The order here is the order in the sheet. A condition that fails leaves false or undefined in
  // its place, which the filter at the end removes.
  const shortcuts: (Shortcut | false | undefined)[] = [
    names.has('result') && {
      text: 'תוצאה',
      icon: 'Diploma-1',
      act: () => editEntry(item, { jumpToResult: true }),
    },
    canChangeStudent(item) && { text: 'תלמיד אחר', icon: 'User-Group', act: () => changeStudent(item) },
    names.has('licenseCategory') && {
      text: 'מועמד לטסט',
      icon: 'Graduation-Cap',
      // Without the second argument this offers the candidates, whereas the `noStudent` shortcut
      // below passes true to offer all students.
      act: () => changeStudent(item),
    },
    names.has('noStudent') && { text: 'תלמיד', icon: 'User-Group', act: () => changeStudent(item, true) },
    !!studentInvoiceId && {
      text: 'חשבונית קבלה',
      icon: 'Money',
      act: () => showInvoice(item, studentInvoiceId),
    },
    !!studentId && { text: 'תקבול', icon: 'Shekel', act: () => writeDocument(item, studentId) },
    item instanceof TestOtherStudents && { text: 'הכנסה', icon: 'Shekel', act: () => showIncome(item) },
    item instanceof Lecture && {
      text: 'כרטסת לקוח',
      icon: 'Bill',
      act: () => fire(item, new events.ClientCardFileRequested({ clientId: item.clientId })),
    },
    item instanceof Lecture &&
      names.has('clientInvoice') && {
        text: 'חשבונית',
        icon: 'Money',
        act: () => fire(item, new events.IncomeEditionRequested({ incomeId: item.incomeId })),
      },
    quick && names.has('vehicle') && { text: 'רכב', icon: 'Car', act: () => quickChanges.vehicle(quick) },
    quick && names.has('teacher') && { text: 'מורה', icon: 'Classroom', act: () => quickChanges.teacher(quick) },
    quick &&
      names.has('pickupPlace') && {
        text: 'מקום איסוף',
        icon: 'Location',
        act: () => quickChanges.pickupPlace(quick),
      },
    names.has('coronaSignature') && {
      text: 'הצהרת בריאות',
      icon: 'Stethoscope',
      // Opens the declaration for reading only; the shortcut for other students' tests below
      // leaves that flag out.
      act: () => fire(item, new events.CoronaSignatureRequested({ entry: item, readOnly: true })),
    },
    item instanceof TestOtherStudents &&
      item.otherStudentId > 0 && {
        text: 'קורונה',
        icon: 'Stethoscope',
        act: () => fire(item, new events.CoronaSignatureRequested({ entry: item })),
      },
    !!studentId && { text: 'פרטי תלמיד', icon: 'Driver', act: () => showStudentDetails(studentId, item) },
  ];
  return shortcuts.filter((shortcut) => !!shortcut);
}

/**
 * Offers all that can be done with an item and for its person, and resolves when that is done. Answers whether
 * anything was chosen. Where there is only the editor, that opens at once.
 */
export async function chooseShortcut(item: CalendarItem): Promise<boolean> {
  const forPerson = getPersonShortcuts(item);
  const ofDetails = getDetailShortcuts(item);
  // Editing and moving are not counted here, so an item that could only be edited or moved goes
  // straight to its editor.
  if (!forPerson.length && !ofDetails.length) {
    editEntry(item);
    return true;
  }
  const shortcuts: Shortcut[] = [
    ...forPerson,
    { text: 'ערוך', icon: 'Pencil', act: () => editEntry(item) },
    ...(canMove(item) ? [{ text: 'שנה שעה', icon: 'Clock', act: () => moveEntry(item) }] : []),
    ...ofDetails,
  ];
  // The sheet answers with the chosen function itself and does not run it, so the action starts
  // only after the question is settled.
  const act = await askInPanel((answer: (act: Shortcut['act']) => void) => {
    // The sheet's own `tap` takes the place of `act`, which is kept out of the action passed on.
    const actions = shortcuts.map(({ act, ...action }) => ({ ...action, tap: () => answer(act) }));
    return create(EntryShortcuts, { item, actions });
  });
  // Awaited, so callers go on only when an action that returns a promise is done, and a failure in
  // it reaches them.
  await act?.();
  // Tells whether a shortcut was chosen, not whether it achieved anything: opening the quick texts
  // and picking none still gives true.
  return act !== undefined;
}
