/*
 * Ties events that ask for a screen to the screens that answer them. Calendar items go through a
 * table from model name to editor: editsEntries finds the kind, opens its editor with the
 * request's data and returns the completion. The other requests, for lesson times, health
 * declarations and monthly tests, have routes of their own. Screens are imported inside functions,
 * so a module is loaded only when its function is called.
 */
import { calendarEvents } from '../core/events/calendarEvents';
import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import { testsManager } from '../managers/TestsManager';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import { alert } from '../platform/ui/messageBox';
import { chooseDateTime } from '../platform/ui/pickers/chooseDateTime';
import type { Completion } from '../ui/ask';
import { answers, type Opening, opening, opens, type Route } from '../ui/router/route';

const events = controllerEvents;

/**
 * What editsEntries passes to an editor; entryId is undefined if neither the request nor its entry
 * has an id.
 */
export interface EntryRequest {
  entryId: number | undefined;
  jumpToResult: boolean;
  moveTo: Date | undefined;
}

/** Editors of calendar items, by the name of their records' class. */
export type EntryEditors = Readonly<Record<string, Opening<EntryRequest>>>;

/**
 * Editors know the entry as recordId. The flag jumpToResult is left out here and added by
 * examined, for the two test editors.
 */
const stored = ({ entryId, moveTo }: EntryRequest) => ({ recordId: entryId, moveTo });
const examined = (request: EntryRequest) => ({ ...stored(request), jumpToResult: request.jumpToResult });
const lessonEditor = () => import('./LessonEditor').then((file) => file.LessonEditor);

export const entryEditors: EntryEditors = {
  Lesson: opening({
    screen: lessonEditor,
    config: stored,
  }),
  Theory: opening({
    screen: () => import('./TheoryEditor').then((file) => file.TheoryEditor),
    config: stored,
  }),
  Charge: opening({
    screen: () => import('./ChargeEditor').then((file) => file.ChargeEditor),
    // Unlike the other editors, this one is given no moveTo.
    config: ({ entryId }: EntryRequest) => ({ recordId: entryId }),
    gone: events.ChargeDestroyed,
  }),
  Meeting: opening({
    screen: () => import('./MeetingEditor').then((file) => file.MeetingEditor),
    config: stored,
  }),
  Lecture: opening({
    screen: () => import('./LectureEditor').then((file) => file.LectureEditor),
    config: stored,
  }),
  Test: opening({
    screen: () => import('./tests/TestEditor').then((file) => file.TestEditor),
    config: examined,
  }),
  TestOtherStudents: opening({
    screen: () => import('./tests/TestOtherStudentsEditor').then((file) => file.TestOtherStudentsEditor),
    config: examined,
  }),
};

/** Opens the editor of any calendar item. */
export const editsEntries = (editors: EntryEditors): Route =>
  answers(events.EntryEditRequested, async (request, router): Promise<Completion> => {
    const { entry, jumpToResult, moveTo, callback, scope } = request;
    // The entry's own class goes before the name in the request, whereas for the id below the
    // request goes before the entry.
    const kind = entry?.getModelName() ?? request.modelName;
    // Has to come before the lookup: the table here has no such kind, and the lookup would end in
    // the error.
    if (kind === 'Invoice') {
      await alert('', 'צפייה בחשבוניות גוף מימון תתאפשר בגרסאות הבאות');
      return undefined;
    }
    const editor = editors[kind];
    if (!editor) throw new Error(`There is no editor for "${kind}"`);
    const entryId = request.entryId ?? entry?.id;
    const completion = await router.open(editor, { entryId, jumpToResult, moveTo });
    // Runs only after a completed edit, with scope as its this; a callback without a scope is not
    // called.
    if (completion && callback && scope) callback.call(scope);
    return completion;
  });

const healthDeclaration = opening({
  screen: () => import('./HealthDeclaration').then((file) => file.HealthDeclaration),
  config: ({ entry, readOnly }: { entry: CalendarItem; readOnly: boolean }) => ({ entry, readOnly }),
});

async function chooseMonth(): Promise<{ date: Date } | undefined> {
  const date = await chooseDateTime({ isTimePicker: false, datePickerMode: 'month', selectedDateTime: new Date() });
  // By the month alone, so that choosing it again finds its open screen.
  return date && { date: new Date(date.getFullYear(), date.getMonth(), 1) };
}

export const entryRoutes = [
  opens(calendarEvents.LessonTimesCreationRequested, {
    screen: lessonEditor,
    config: ({ dateAndTime }) => ({ entryDateAndTime: dateAndTime }),
  }),
  answers(events.CoronaSignatureRequested, async ({ entry, readOnly }, router): Promise<Completion> => {
    // A request that leaves readOnly out opens the declaration for signing.
    const completion = await router.open(healthDeclaration, { entry, readOnly: readOnly ?? false });
    // Nothing is announced when the declaration is closed without completion.
    if (completion) eventCentral.fire(router, new events.ImageSignatureChanged({ entry }));
    return completion;
  }),
  opens(events.MonthlyTestsRequested, {
    // Asks for the month before the screen opens. Without standard hours the user gets a message
    // instead, since the screen makes its list of standard times from them. The undefined of a
    // dismissed picker is passed on in the same way.
    before: async () => {
      const hours = await testsManager.loadStandardTestHours();
      if (hours.getCount()) return chooseMonth();
      await alert('שגיאה', 'יש לקבוע שעות סטנדרטיות לטסטים תחת הגדרות');
      return undefined;
    },
    screen: () => import('./monthly/MonthlyTests').then((file) => file.MonthlyTests),
    // Takes the date in the shape that chooseMonth returns, already set to the first of the month.
    config: ({ date }: { date?: Date }) => ({ date }),
  }),
];
