/*
 * Builds the choices of the reports menu, each a text with an action that is given the router.
 * Most actions open a report's screen, whose file is imported only when the router asks for it; a
 * few ask the user for a student or a day, or nothing, and send straight away. movementsReport
 * stands apart from the list and is exported, so it can be opened with a student already named as
 * well as from the menu, where it gets none. An entry whose value is '' has nothing to run.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import type { EventClass } from '../core/events/event';
import { addressOf } from '../core/http';
import { reportsManager } from '../managers/ReportsManager';
import { userInterfaceManager } from '../managers/UserInterfaceManager';
import { today } from '../platform/DateUtils';
import type { ComponentClass, Config } from '../platform/ui/Component';
import { chooseDateTime } from '../platform/ui/pickers/chooseDateTime';
import type { Option } from '../platform/ui/pickers/options';
import { ask } from '../ui/ask';
import type { Router } from '../ui/router/Router';
import { type Opening, opening } from '../ui/router/route';
import { run } from '../ui/run';
import type { Screen } from '../ui/Screen';
import { sendStudentCard } from '../ui/sendStudentCard';

const events = controllerEvents;

/** What comes of a choice in the menu; '' for a report that is still to come. */
export type MenuAction = ((router: Router) => Promise<unknown>) | '';

/** Opens a screen of a file, which is fetched then. */
function screen<N extends string, S extends Screen>(
  load: () => Promise<{ readonly [K in N]: ComponentClass<S> }>,
  name: N,
  { config = {}, gone }: { config?: NoInfer<Config<S>>; gone?: EventClass } = {},
): MenuAction {
  // Built once, when the menu itself is built, and used again for each opening of that entry, so
  // the same config object is handed over each time and must not be changed by a screen. gone is
  // left off altogether when none was given, since spreading undefined adds no key.
  const opening: Opening<object> = {
    // The types tie name to the import: the file must export a component class under exactly that
    // name, or this doesn't compile. S is inferred from that class alone, as NoInfer keeps config
    // out of it, so a config key that the class lacks is an error too. For 'CreateVatReport' the
    // module is awaited and its export of that name is picked.
    screen: async () => (await load())[name],
    config: () => config,
    ...(gone && { gone }),
  };
  // The parameters are empty because config already closes over everything the screen is given.
  return (router) => router.open(opening, {});
}

/**
 * Waits for the StudentSelected that answers the request and takes only the student's id from it.
 * If the user leaves without choosing, chosen is falsy and nothing is sent.
 */
async function chooseAndSendCard(router: Router): Promise<void> {
  const chosen = await ask(router, new events.StudentSelectionRequested(), events.StudentSelected);
  if (chosen) await sendStudentCard(chosen.studentId);
}

/**
 * Asks for a day without a time, starting from today. Without a day it ends before run is entered,
 * so leaving the picker sends no messages.
 */
async function sendTestMessages(): Promise<void> {
  const day = await chooseDateTime({ isTimePicker: false, selectedDateTime: today() });
  if (day) await run(() => reportsManager.sendTestMessages(day));
}

/**
 * What run answers isn't looked at, so the document is opened also after the server has refused
 * the request, which reports.test.ts relies on. The await keeps the order: the request is over
 * before the document opens.
 */
async function sendStandingOrder(): Promise<void> {
  await run(() => reportsManager.sendDirectDebit());
  await userInterfaceManager.viewingUrl(addressOf('reports/DirectDebit.pdf'));
}

/** Of the student whom the request names, or else of one whom the user chooses there. */
export const movementsReport = opening({
  screen: () => import('./students/CreateMovementsReport').then((file) => file.CreateMovementsReport),
  // Hands on just these two fields, whatever else the given object holds. From the menu the object
  // is {}, so both arrive undefined and the screen has to let the user choose; from a student's
  // card both are set.
  config: ({ studentId, studentName }: { studentId?: number; studentName?: string }) => ({ studentId, studentName }),
  gone: events.CreateMovementsReportDestroyed,
});

/**
 * The tests find an entry by its text, so a text that changes here must change in reports.test.ts
 * as well. One screen may serve several entries: CreateVatReport is there twice, told apart only
 * by isReportDetails in its config. An action is stored and not called here, so building the list
 * loads no report. A new screen entry needs its import path and export name to agree, and one
 * whose closing has an event of its own names that event as gone.
 */
export const menu: readonly Option<MenuAction>[] = [
  { text: 'כרטסת תלמיד', value: chooseAndSendCard },
  { text: 'כרטסת תלמידים', value: screen(() => import('./students/AllStudentsCardsReport'), 'AllStudentsCardsReport') },
  { text: 'פירוט תנועות', value: (router) => router.open(movementsReport, {}) },
  {
    text: 'שליחת תנועות לבית ספר',
    value: screen(() => import('./students/StudentsMovementsExcelReport'), 'StudentsMovementsExcelReport', {
      gone: events.CreateMovementsReportDestroyed,
    }),
  },
  { text: 'יומן יומי', value: screen(() => import('./diary/DailyJournalReport'), 'DailyJournalReport') },
  { text: 'חשבוניות/קבלות', value: screen(() => import('./money/CreateInvoicesReport'), 'CreateInvoicesReport') },
  { text: 'דו"ח מע"מ', value: screen(() => import('./money/CreateVatReport'), 'CreateVatReport') },
  {
    text: 'פרטי דו"ח מע"מ',
    value: screen(() => import('./money/CreateVatReport'), 'CreateVatReport', { config: { isReportDetails: true } }),
  },
  { text: 'ממשק פתוח', value: screen(() => import('./money/CreateOpenFormat'), 'CreateOpenFormat') },
  { text: 'דו"ח מקדמות מס הכנסה', value: screen(() => import('./money/CreateIrsTaxReport'), 'CreateIrsTaxReport') },
  { text: 'שליחת הודעות על הטסט לתלמידים', value: sendTestMessages },
  {
    text: 'יתרות תלמידים',
    value: screen(() => import('./students/CreateStudentsNegBalanceReport'), 'CreateStudentsNegBalanceReport', {
      gone: events.StudentsNegBalanceReportDestroy,
    }),
  },
  {
    text: 'תלמידים ללא ארוע',
    value: screen(() => import('./students/CreateStudentsWithoutEvent'), 'CreateStudentsWithoutEvent'),
  },
  {
    text: 'תאריכי תלמידים פגי תוקף',
    value: screen(() => import('./students/CreateStudentsExpiredDate'), 'CreateStudentsExpiredDate'),
  },
  {
    text: 'רשימת תלמידים',
    value: screen(() => import('./students/CreateStudentsListReport'), 'CreateStudentsListReport'),
  },
  { text: 'תלמידים לברוש', value: screen(() => import('./students/StudentsForBroshReport'), 'StudentsForBroshReport') },
  { text: 'דו"ח טסטים', value: screen(() => import('./tests/TestsReport'), 'TestsReport') },
  { text: 'דו"ח מבחנים פנימיים', value: screen(() => import('./tests/InternalTestsReport'), 'InternalTestsReport') },
  {
    text: 'תלמידים מועמדים לטסט',
    value: screen(() => import('./tests/TestCandidatesStudentsReport'), 'TestCandidatesStudentsReport'),
  },
  { text: 'דוח ימי הולדת', value: screen(() => import('./students/CreateBirthDayReport'), 'CreateBirthDayReport') },
  { text: 'דוח נגשו לטסט ביתרת חובה', value: '' },
  { text: 'דוח נתוני תלמידים', value: '' },
  {
    text: 'סיכום חודשי לשנה',
    value: screen(() => import('./money/CreateMonthlySummaryByYearReport'), 'CreateMonthlySummaryByYearReport'),
  },
  { text: 'מד אוץ', value: screen(() => import('./diary/CreateMileageEntriesReport'), 'CreateMileageEntriesReport') },
  {
    text: 'הכנסות מאמצעי תשלום',
    value: screen(() => import('./money/CreatePaymentsReceivedReport'), 'CreatePaymentsReceivedReport', {
      gone: events.PaymentsReceivedReportDestroy,
    }),
  },
  {
    text: 'דוח מאזן תקופתי',
    value: screen(() => import('./money/CreatePeriodicBalanceReport'), 'CreatePeriodicBalanceReport'),
  },
  {
    text: 'דוח הוצאות לפי סוג הוצאה',
    value: screen(() => import('./money/CreateExpenseByExpenseTypeReport'), 'CreateExpenseByExpenseTypeReport'),
  },
  { text: 'דוח מעמ מס הכנסה ביטוח לאומי', value: '' },
  { text: 'דוח הכנסות אחרות', value: '' },
  { text: 'דוח טסטים בין תאריכים', value: '' },
  { text: 'טבלת סוגי הוצאות', value: '' },
  { text: 'דוח סטטיסטי למורה כמותי כספי', value: '' },
  { text: 'דוח סטטיסטי לרכבים כמותי כספי', value: '' },
  { text: 'דוח סטטיסטי לטסטים', value: '' },
  { text: 'דוח סיכום יומי לתקופה', value: '' },
  { text: 'דוח סיכום לפי מורים ורכבים', value: '' },
  { text: 'דוח רשומות מבוטלות', value: '' },
  {
    text: 'דוח רשומות בהזמנה',
    value: screen(() => import('./diary/CreateReservedEntriesReport'), 'CreateReservedEntriesReport'),
  },
  { text: 'הוראת קבע לVelmora מחשבים', value: sendStandingOrder },
  {
    text: 'יצוא חשבוניות/קבלות לאקסל',
    value: screen(() => import('./money/CreateInvoicesExcelReport'), 'CreateInvoicesExcelReport'),
  },
  {
    text: 'דו"ח מבחנים פנימיים(ת.אחרים)',
    value: screen(() => import('./tests/TestsOtherStudentsReport'), 'TestsOtherStudentsReport'),
  },
  {
    text: 'דו"ח ריכוז נתוני תלמיד',
    value: screen(() => import('./students/StudentDataConcentrationReport'), 'StudentDataConcentrationReport'),
  },
];
