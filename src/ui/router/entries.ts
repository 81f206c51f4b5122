/*
 * Answers requests to edit calendar entries, to sign for them and to list a month's tests. An edit
 * request is turned into the name of a kind, which picks an opening from a table; the router then
 * opens the screen and its completion goes back to whoever asked. Whatever must happen after a
 * screen has ended, such as a callback or a further event, waits for that completion and is left
 * out when the screen was left without one.
 */
import { calendarEvents } from '../../core/events/calendarEvents';
import { controllerEvents } from '../../core/events/controllerEvents';
import { eventCentral } from '../../core/events/EventCentral';
import { testsManager } from '../../managers/TestsManager';
import type { CalendarItem } from '../../model/CalendarItem';
import { alert } from '../../platform/ui/messageBox';
import { chooseDateTime } from '../../platform/ui/pickers/chooseDateTime';
import type { Completion } from '../ask';
import { type AnyOpening, answers, opening, opens } from './route';

const events = controllerEvents;

interface EntryRequest {
  entry?: CalendarItem | undefined;
  entryId?: number | undefined;
  jumpToResult: boolean;
}

/** What tells the open editors of one kind apart. */
const once = ({ entryId }: EntryRequest) => entryId;
/**
 * Hands over the record along with its id; withResult leaves the record out and passes
 * jumpToResult instead.
 */
const withEntry = ({ entry, entryId }: EntryRequest) => ({ entry, entryId });
const withResult = ({ entryId, jumpToResult }: EntryRequest) => ({ entryId, jumpToResult });

/**
 * Serves both the editing of a lesson and its creation at given times; the import runs when a
 * screen is about to be made.
 */
const lessonEditor = () => import('../../entries/LessonEditor').then((file) => file.LessonEditor);

/** The editor of each kind of entry, by the name of its records' class. */
const editors: Readonly<Record<string, AnyOpening<EntryRequest>>> = {
  Lesson: opening({ once, screen: lessonEditor, config: ({ entryId }: EntryRequest) => ({ entryId }) }),
  Theory: opening({ once, config: withEntry }),
  Charge: opening({ once, config: withEntry }),
  Meeting: opening({ once, config: withEntry }),
  Lecture: opening({ once, config: withEntry }),
  Test: opening({ once, config: withResult }),
  TestOtherStudents: opening({ once, config: withResult }),
  StudentInvoice: opening({ once, config: withEntry }),
  StudentReceipt: opening({ once, config: withEntry }),
  Income: opening({
    once,
    config: ({ entryId }: EntryRequest) => ({ title: 'ערוך הכנסה', existingIncomeId: entryId }),
  }),
  Expense: opening({
    once,
    config: ({ entryId }: EntryRequest) => ({ title: 'ערוך הוצאה', existingExpenseId: entryId }),
  }),
};

/**
 * One shared object on purpose of identity: the router knows what is under way by the opening
 * itself, so one made inside the handler would let a second tap through.
 */
const coronaSignature = opening({
  config: ({ entry, readOnly }: { entry: CalendarItem; readOnly: boolean }) => ({
    title: 'חתימה קורונה',
    entry,
    readOnly,
  }),
});

async function chooseMonth(): Promise<{ date: Date } | undefined> {
  // Without a date the answer is undefined, which as the result of before opens nothing.
  const date = await chooseDateTime({ isTimePicker: false, datePickerMode: 'month', selectedDateTime: new Date() });
  return date && { date };
}

export const entryRoutes = [
  answers(events.EntryEditRequested, async (request, router): Promise<Completion> => {
    const { entry, jumpToResult, callback, scope } = request;
    const kind = entry?.getModelName() ?? request.modelName;
    // Has to come before the lookup: the table holds no Invoice, so the request would end in the
    // error below.
    if (kind === 'Invoice') {
      await alert('', 'צפייה בחשבוניות גוף מימון תתאפשר בגרסאות הבאות');
      return undefined;
    }
    const editor = editors[kind];
    // The router follows requests inside run, so this is shown to the user and the request ends
    // without a completion.
    if (!editor) throw new Error(`There is no editor for "${kind}"`);
    // An id in the request wins over the record's own; the latter counts only where the former is
    // null or undefined.
    const completion = await router.open(editor, { entry, entryId: request.entryId ?? entry?.id, jumpToResult });
    if (completion && callback && scope) callback.call(scope);
    return completion;
  }),
  opens(calendarEvents.LessonTimesCreationRequested, {
    screen: lessonEditor,
    config: ({ dateAndTime }) => ({ title: 'צור שיעור', entryDateAndTime: dateAndTime }),
  }),
  answers(events.CoronaSignatureRequested, async ({ entry, readOnly }, router): Promise<Completion> => {
    const completion = await router.open(coronaSignature, { entry, readOnly: readOnly ?? false });
    // Leaving the signature screen gives no completion, and then nobody is told of a change.
    if (completion) eventCentral.fire(router, new events.ImageSignatureChanged({ entry }));
    return completion;
  }),
  opens(events.SignatureCreationRequested, {
    screen: () => import('../Signature').then((file) => file.Signature),
    // All fields of the request but the title travel together as target.
    config: ({ title = '', ...target }) => ({ title, target }),
    gone: events.SignatureViewDestroyed,
  }),
  opens(events.MonthlyTestsRequested, {
    // Without standard hours the user gets a message and no month is asked for; the chosen month
    // replaces the request that config receives.
    before: async () => {
      const hours = await testsManager.loadStandardTestHours();
      if (hours.getCount()) return chooseMonth();
      await alert('שגיאה', 'יש לקבוע שעות סטנדרטיות לטסטים תחת הגדרות');
      return undefined;
    },
    config: ({ date }: { date?: Date }) => ({ date }),
  }),
];
