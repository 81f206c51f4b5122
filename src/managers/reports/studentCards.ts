/*
 * Builds student cards, which join a student's record with his files, counts, balance and history,
 * and hands them over for sending, one card or many. Both reports share one assembly that loads
 * the data for all the ids together and joins it in memory by student or file id. While joining,
 * it may find that a student began before his stored creation date. The card then shows the
 * earlier date at once, and the database is updated in the background.
 */
import { logger } from '../../core/Log';
import { database } from '../../database/Database';
import { type HistoryKind, historyKinds } from '../../database/students/studentHistory';
import { Entry } from '../../model/Entry';
import { settingsManager } from '../SettingsManager';
import { studentsManager } from '../StudentsManager';
import { dataOf } from './gathering';
import { type History, loadHistories } from './history';
import { isSent, NO_CONNECTION, type Progress, type ReportResult, report, teacherAnd } from './send';

/**
 * Index of the date within a history row, the same for the kinds of records that are compared
 * below.
 */
const DATE = 1;

const { STATUS_RESERVATION, STATUS_COMPLETE, STATUS_CANCELLED, STATUS_CANCELLED_CHARGED } = Entry;
/**
 * A charged cancellation counts as standing, so hiding cancelled entries doesn't hide it; only
 * STATUS_CANCELLED depends on `hideCancelled`.
 */
const STANDING = [STATUS_RESERVATION, STATUS_COMPLETE, STATUS_CANCELLED_CHARGED];
/** Cancelled invoices never show, whatever else does. */
const NEVER_CANCELLED: readonly HistoryKind[] = ['invoices', 'sponsorInvoices'];

/** When the student really began: at the stored date, or with the first thing that came before it. */
export function computeTrackedValue(creationDate: number, history: History): number {
  // Sponsor invoices are left out, so they can't move the beginning back.
  const { sponsorInvoices, ...own } = history;
  // Looks at the first row of each kind, so the rows must come oldest first. A kind without rows
  // gives NaN, which `|| []` turns into nothing, as it does a date of 0. With a creation date of
  // 1000, a first lesson at 900 and no payments, the dates are [900] and the result is 900.
  const dates = Object.values(own).flatMap((rows) => Number(rows[0]?.[DATE]) || []);
  return Math.min(creationDate, ...dates);
}

/**
 * If a student has two rows, the later one wins. A student without a row gives undefined, which
 * adds nothing when it is spread into the card.
 */
const byStudent = <R extends { studentId: number }>(rows: readonly R[]) =>
  new Map(rows.map((row) => [row.studentId, row]));

/** The cards of students in the order of these ids, from as many statements as there are kinds of records. */
export async function assembleStudentCards(
  studentIds: readonly number[],
  hideCancelled: boolean,
  onProgress?: Progress,
): Promise<{ columns: object; cards: object[] }> {
  const listed = hideCancelled ? STANDING : [...STANDING, STATUS_CANCELLED];
  const histories = await loadHistories(
    historyKinds,
    (kind) => ({ studentIds, statuses: NEVER_CANCELLED.includes(kind) ? STANDING : listed }),
    onProgress,
  );
  const students = await database.loadStudentsByConfig({
    associations: { person: {}, place: { optional: true } },
    fields: { conditions: { id: { containedIn: studentIds } } },
  });
  // The cards follow `studentIds`, not the order in which the database answers, so students are
  // looked up by id.
  const studentOf = new Map(Array.from(students, (student) => [student.id, student]));
  const files = await database.loadStudentFilesByConfig({
    associations: {
      teacher: { optional: true, associations: { person: {} } },
      vehicle: { optional: true, associations: { license: { optional: true } } },
      sponsor: { optional: true, associations: { person: {} } },
      studentFileAgreement: { associations: { agreement: {} } },
    },
    fields: { conditions: { studentId: { containedIn: studentIds } } },
  });
  const lessonsOf = await studentsManager.loadLessonCountsOfFiles(Array.from(files, ({ id }) => id));
  const countsOf = byStudent(await studentsManager.loadCountsOfStudents(studentIds));
  const balanceOf = byStudent(await database.loadBalancesOfStudents(studentIds));
  const filesOf = Map.groupBy(files, ({ studentId }) => studentId);
  const begun: [number, number][] = [];
  // An id without a loaded student gives no card, so there may be fewer cards than ids.
  const cards = studentIds.flatMap((id) => {
    const student = studentOf.get(id);
    if (!student) return [];
    const history = histories.of(id);
    const creationDate = computeTrackedValue(student.creationDate, history);
    if (creationDate !== student.creationDate) begun.push([id, creationDate]);
    // The order of the spreads matters: `creationDate` must come after the stored data to replace
    // the stored date.
    return {
      student: { ...dataOf(student), creationDate, ...countsOf.get(id), ...balanceOf.get(id) },
      files: (filesOf.get(id) ?? []).map((file) => ({
        ...dataOf(file),
        title: file.getTitle(),
        numOfLessons: lessonsOf.get(file.id),
      })),
      ...history,
    };
  });
  if (begun.length) storeBeginnings(begun);
  return { columns: histories.columns, cards };
}

/** Nobody waits for this, and the cards are right without it. */
function storeBeginnings(dates: [number, number][]): void {
  // The reload waits for the update, so that it reads the new dates. A failure of either step ends
  // in the log and doesn't reach the report.
  database
    .updateCreationDates(dates)
    .then(() => studentsManager.onReloadedActiveStudentsRequested())
    .catch((error) => logger.error('The dates on which students began were not stored', error, 'ReportsManager'));
}

export const studentCards = {
  createStudentCardReport(
    studentId: number,
    { sendToStudent = false }: { sendToStudent?: boolean } = {},
  ): Promise<boolean> {
    return isSent('studentCard', async () => {
      const hideCancelled = settingsManager.getUserSetting('studentCardHideCancelledEntries') === 1;
      const { columns, cards } = await assembleStudentCards([studentId], hideCancelled);
      if (!cards[0]) return undefined;
      // False when the student isn't to get the card, and an empty string when he is but no
      // address was found.
      const email = sendToStudent && ((await database.getStudentEmailByStudentId(studentId)) ?? '');
      return { columns, card: cards[0], recipients: teacherAnd({ student: email }) };
    });
  },

  createStudentCardForAllStudentsCardsReport(
    studentIds: readonly number[],
    onProgress?: Progress,
  ): Promise<ReportResult> {
    return report(
      'studentCards',
      async () => {
        // Cancelled entries are hidden here whatever the user's setting says, unlike in the single
        // card.
        const assembled = await assembleStudentCards(studentIds, true, onProgress);
        return assembled.cards.length ? assembled : undefined;
      },
      { failed: { ...NO_CONNECTION, message: 'לא ניתן לשלוח את הכרטסת. אנא בדוק חיבור לאינטרנט' } },
    );
  },
};
