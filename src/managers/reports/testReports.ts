/*
 * Sends the forms and lists about driving tests, internal tests and tests of other schools'
 * students. The forms are made from objects that the caller already holds, while most of the lists
 * load their rows first and return undefined when there are none. Notices to the students of a day
 * take a longer path: the day's tests are loaded, a message is tried for each, and the user is
 * told the count. Small helpers shared by these put failure reasons and periods into words.
 */
import { roundToCents } from '../../core/money';
import type { TimeSpan } from '../../core/TimeSpan';
import { validateEmailFormat } from '../../core/Validation';
import { database } from '../../database/Database';
import type { TestCandidate } from '../../database/figures/testCandidates';
import { Entry } from '../../model/Entry';
import type { Teacher } from '../../model/Teacher';
import type { Test } from '../../model/Test';
import type { TestFailureReason } from '../../model/TestFailureReason';
import type { TestOtherStudents } from '../../model/TestOtherStudents';
import { addDays, endOfDay, toSeconds } from '../../platform/DateUtils';
import { alert } from '../../platform/ui/messageBox';
import { settingsManager } from '../SettingsManager';
import { testsManager } from '../TestsManager';
import { failureReasonSeverities } from '../testOptions';
import { caption, spanCaption, teachersCaption, vehiclesCaption } from './captions';
import { among, dataOf, type Ids, isAll, type Selection } from './gathering';
import { isSent, myEmail, type NotSent, type ReportResult, report, teacherAnd } from './send';

/**
 * The form is built from this object and not reloaded, so what it holds at the time of sending is
 * what goes out.
 */
export interface TestForm {
  /** Made from the editor, with all that the form shows. */
  test: Test;
  failureReasons: Iterable<TestFailureReason>;
  sendToStudent?: boolean;
}

export interface TestOtherStudentsForm {
  test: TestOtherStudents;
  /** The school's teacher who gives these tests. */
  teacher: Teacher;
  failureReasons: Iterable<TestFailureReason>;
  sendToTeacher?: boolean;
  sendToStudent?: boolean;
  sendToSchool?: boolean;
}

export interface TestsRequest extends Selection {
  /** Null is all time. */
  period: TimeSpan | null;
  /**
   * These go to the report with the rows and play no part in the query, which loads the same rows
   * whatever is switched on.
   */
  columns: {
    includeNumOfLesson: boolean;
    includePrice: boolean;
    includeBalance: boolean;
    includeReservationBalance: boolean;
  };
}

export interface TestsOtherStudentsRequest {
  licenseIds: Ids;
  professionalIds: Ids;
  period: TimeSpan | null;
  sortBy: 'date' | 'teacher';
}

/**
 * The rows come from `students` alone. The vehicles and agreements serve the caption, so they must
 * be the choices with which the students were loaded.
 */
export interface TestCandidatesRequest {
  date: Date;
  vehicleIds: Ids;
  agreementIds: Ids;
  /** As `loadTestCandidatesStudents` answered them for the same choices. */
  students: readonly TestCandidate[];
}

const NOBODY: NotSent = { title: 'שגיאה', message: 'אין תלמידים בתנאים המבוקשים' };

/** The examiner's remarks in words. */
const describe = (reasons: Iterable<TestFailureReason>) =>
  Array.from(reasons, ({ failureReasonId, severity }) => {
    // A reason that isn't found keeps its place in the list with empty texts, and so does a
    // severity without a known option, so the number of remarks stays right.
    const reason = testsManager.getFailureReasons().getById(failureReasonId);
    return {
      category: reason?.failureReasonCategory?.name ?? '',
      name: reason?.name ?? '',
      severity: failureReasonSeverities[severity]?.text ?? '',
    };
  });

/**
 * Null has its own text here, so the caption says that all dates are meant instead of leaving the
 * period out.
 */
const periodOf = (period: TimeSpan | null) => (period ? spanCaption(period) : 'כל התאריכים');

function sendTests(
  name: 'tests' | 'internalTests',
  { vehicleIds, teacherIds, period, columns }: TestsRequest,
): Promise<ReportResult> {
  return report(
    name,
    async () => {
      // `name` picks both the report and the query; the two queries take the same arguments, so
      // the rest is shared.
      const rows = await (name === 'tests'
        ? database.loadTestsForReport(vehicleIds, teacherIds, period)
        : database.loadInternalTestsForReport(vehicleIds, teacherIds, period));
      if (!rows.length) return undefined;
      const limits = caption(periodOf(period), teachersCaption(teacherIds), vehiclesCaption(vehicleIds));
      return { caption: await limits, rows, columns, teacherIds };
    },
    { nothing: NOBODY },
  );
}

/** The driving tests of a day that stand, with their students. */
function loadTestsOfDay(day: Date) {
  const { STATUS_RESERVATION, STATUS_COMPLETE } = Entry;
  // Internal tests are left out by `isInternal`, and cancelled ones by the status, so nobody gets
  // a notice of a test that was called off. The condition on the start sits on the entry, which is
  // reached through the student's entry.
  return database.loadTestsByConfig({
    fields: { conditions: { isInternal: { equals: 0 } } },
    associations: {
      studentEntry: {
        associations: {
          entry: {
            fields: {
              conditions: {
                start: { between: [addDays(day, 0), endOfDay(day)] },
                status: { containedIn: [STATUS_RESERVATION, STATUS_COMPLETE] },
              },
              order: { start: 'asc' },
            },
          },
          studentFile: { associations: { student: { associations: { person: {} } } } },
          vehicle: { optional: true },
          place: { optional: true },
        },
      },
    },
  });
}

async function sendTestMessage(test: Test): Promise<boolean> {
  const student = test.getStudent();
  const email = student?.person?.email ?? '';
  // Both addresses must be valid, the student's and the user's own. A test that fails this gives
  // false without trying to send, and is then missing from the count of messages sent.
  if (!student || !validateEmailFormat(email) || !validateEmailFormat(myEmail())) return false;
  return isSent('testMessage', async () => {
    // An absent balance counts as 0. The reservation balance is added before rounding, because
    // sums of fractions drift: 0.1 + 0.2 gives 0.30000000000000004.
    const balance = (await database.getStudentBalanceNoCache(student.id)) ?? 0;
    return {
      test: dataOf(test),
      student: dataOf(student),
      balance: roundToCents(balance + (await database.loadReservationBalance(student.id))),
      recipients: { student: email },
    };
  });
}

export const testReports = {
  sendTestForm({ test, failureReasons, sendToStudent = false }: TestForm): Promise<boolean> {
    // The student's part is false when he isn't to get the form, and an empty string when he is
    // but has no address.
    return isSent('testForm', () => ({
      test: dataOf(test),
      failureReasons: describe(failureReasons),
      recipients: teacherAnd({ student: sendToStudent && (test.getStudent()?.person?.email ?? '') }),
    }));
  },

  sendTestOtherStudentsForm({ test, teacher, failureReasons, ...to }: TestOtherStudentsForm): Promise<boolean> {
    // `to` holds what is left of the form after the three named fields; a flag that wasn't given
    // counts as false.
    const { sendToTeacher = false, sendToStudent = false, sendToSchool = false } = to;
    // The teacher of the school goes into the form as the examiner, while `sendToTeacher` concerns
    // the professional of the test, whose address comes from the test itself.
    return isSent('testOtherStudentsForm', () => ({
      test: dataOf(test),
      examiner: dataOf(teacher),
      failureReasons: describe(failureReasons),
      recipients: teacherAnd({
        professional: sendToTeacher && (test.professional?.person?.email ?? ''),
        student: sendToStudent && (test.otherStudent?.person?.email ?? ''),
        school: sendToSchool && settingsManager.getUserSetting('schoolEmail'),
      }),
    }));
  },

  /** A notice to each student who is tested on the day; then the user is told how many went out. */
  async sendTestMessages(day: Date): Promise<void> {
    // Copied into an array, since the length and `map` are needed below.
    const tests = [...(await loadTestsOfDay(day))];
    if (!tests.length) return alert('הודעות על הטסט', 'אין תלמידים עם טסט ביום זה');
    // The messages go out together and not in turn. `filter` keeps the true answers, so 5 tests of
    // which one has no valid address are told as 4 out of 5. The count is of tests, so a student
    // with two on the day counts twice. If one promise rejects, `Promise.all` rejects and the
    // closing message isn't shown.
    const sent = (await Promise.all(tests.map(sendTestMessage))).filter(Boolean);
    return alert('הודעות על הטסט', `נשלחו ${sent.length} הודעות מתוך ${tests.length}`);
  },

  testsReport: (request: TestsRequest) => sendTests('tests', request),
  internalTestsReport: (request: TestsRequest) => sendTests('internalTests', request),

  testsOtherStudentsReport(request: TestsOtherStudentsRequest): Promise<ReportResult> {
    const { licenseIds, professionalIds, period, sortBy } = request;
    return report(
      'testsOtherStudents',
      async () => {
        // Without a period this is undefined, so the start is given no limits.
        const between = period ? { between: [period.start, period.finish] as const } : undefined;
        // Only completed tests are listed. When licenses are chosen the student becomes a required
        // part, so that the condition on his license limits the tests themselves. For all licenses
        // he is optional, and a test without a student can still be listed, which is why the rows
        // below have fallbacks.
        const tests = await database.loadTestsOtherStudentsByConfig({
          fields: { conditions: { teacherOtherStudentId: among(professionalIds) } },
          associations: {
            entry: {
              fields: {
                conditions: { start: between, status: { equals: Entry.STATUS_COMPLETE } },
                order: { start: 'asc' },
              },
            },
            otherStudent: {
              fields: { conditions: { licenseId: among(licenseIds) } },
              associations: { person: {}, license: { optional: true } },
              optional: isAll(licenseIds),
            },
            professional: { optional: true, associations: { person: {} } },
          },
        });
        const rows = Array.from(tests, (test) => ({
          date: test.getEntry().start,
          student: test.otherStudent?.getFormattedName() ?? '',
          idNum: test.otherStudent?.getIdNum() ?? 0,
          license: test.otherStudent?.license?.name ?? '',
          teacher: test.getTeacherOtherStudentTextForCalendar(),
          result: test.getPassedAsString(),
          price: test.price,
          isPaid: test.isPaid === 1,
        }));
        if (!rows.length) return undefined;
        // The query already orders by start, so sorting by date needs nothing here. The sort is
        // stable, so the tests of one teacher stay in order of time. Names are compared by Hebrew
        // rules.
        if (sortBy === 'teacher') rows.sort((a, b) => a.teacher.localeCompare(b.teacher, 'he'));
        // Groups come in the order in which teachers first appear, so the counts follow the rows:
        // tests by A, B and A give A 2 and B 1.
        const counts = [...Map.groupBy(rows, ({ teacher }) => teacher)];
        return {
          caption: periodOf(period),
          rows,
          counts: counts.map(([teacher, { length }]) => ({ teacher, count: length })),
        };
      },
      { nothing: NOBODY },
    );
  },

  sendTestCandidatesStudents({
    date,
    vehicleIds,
    agreementIds,
    students,
  }: TestCandidatesRequest): Promise<ReportResult> {
    return report('testCandidates', async () => {
      // For all agreements nothing is loaded, `names` stays empty, and the caption says that all
      // are meant.
      const agreements = isAll(agreementIds)
        ? []
        : [
            ...(await database.loadAgreementsByConfig({
              fields: { conditions: { id: { containedIn: agreementIds } } },
            })),
          ];
      const names = agreements.map(({ description }) => description).join(', ');
      return {
        caption: await caption(vehiclesCaption(vehicleIds), names ? `הסכמים: ${names}` : 'כל ההסכמים'),
        date: toSeconds(date),
        rows: students,
      };
    });
  },
};
