/*
 * Sends lists of students, such as balances, expired documents and birthdays. In most methods a
 * callback loads the rows, returns undefined when there are none, and otherwise returns them with
 * a caption in words; `report` takes that callback along with the messages for an empty or failed
 * report. The sponsor's list differs, as its rows come from the caller. Choices arrive as numbers
 * that both go to the query and pick the caption from an array, so the order of those arrays must
 * match the numbering of the request.
 */
import type { TimeSpan } from '../../core/TimeSpan';
import { database } from '../../database/Database';
import type { AssignedStudent } from '../../database/money/sponsors';
import type { Sponsor } from '../../model/Sponsor';
import { addDays, endOfDay, today, toSeconds } from '../../platform/DateUtils';
import { documentThresholds } from '../documentThresholds';
import { settingsManager } from '../SettingsManager';
import { caption, spanCaption, teachersCaption, vehiclesCaption } from './captions';
import { dataOf, type Ids, type Selection } from './gathering';
import { isSent, NO_CONNECTION, type NotSent, type ReportResult, report } from './send';

/**
 * The four switches go to the query unchanged, so they decide which rows come back and not how the
 * report draws them.
 */
export interface BalancesRequest {
  teacherIds: Ids;
  date: Date;
  sortBy: 'firstName' | 'lastName' | 'balance';
  showCredit: boolean;
  showZero: boolean;
  includeActive: boolean;
  includeInactive: boolean;
}

export interface StudentsListRequest {
  /** 0 for all. */
  vehicleId: number;
  teacherIds: Ids;
  /** 0 all, 1 those who are learning, 2 those who have stopped or passed. */
  students: number;
  showAddress: boolean;
  showPhone: boolean;
  /** 1 last name, 2 first name, 3 last event, 4 opening date. */
  sort: number;
  /** When the student was opened; null is whenever. */
  openingDates: TimeSpan | null;
}

export interface DataConcentrationRequest extends Selection {
  /** 0 all, 1 inactive, 2 active, 3 active who haven't passed. */
  students: number;
  /** 0 last name, 1 first name. */
  sort: number;
  /** 0 a document, 1 a spreadsheet. */
  format: number;
}

export interface SponsorStudentsRequest {
  sponsor: Sponsor;
  students: readonly AssignedStudent[];
  /** Which of them these are: 0 all, 1 the active ones, 2 the others. */
  choice: number;
}

const NOBODY: NotSent = { title: 'שגיאה', message: 'אין תלמידים בתנאים המבוקשים' };
const NOBODY_FOUND = {
  nothing: { title: 'אין נתונים', message: 'אין תלמידים בנתונים המבוקשים' },
  failed: NO_CONNECTION,
};

/**
 * These belong to two numberings. LEARNING is 1 as in `StudentsListRequest`, where 0 is all; ALL
 * is 2 as in the lists where 0 means the active ones.
 */
const LEARNING = 1;
const ALL = 2;

/**
 * Indexed by `students` of `StudentsListRequest`; a new choice needs its text at the same
 * position.
 */
const LIST_KINDS = ['כל התלמידים', 'פעילים שלא עברו טסט בהצלחה', 'לא פעילים או שעברו טסט בהצלחה'];
/**
 * Indexed by `students` of `DataConcentrationRequest`, where 1 is the inactive ones and 2 the
 * active ones.
 */
const DATA_KINDS = ['כל התלמידים', 'תלמידים לא פעילים', 'תלמידים פעילים', 'פעילים שלא עברו טסט בהצלחה'];
/**
 * Here all the students come last, at 2, while in the other three arrays they come first, at 0.
 */
const STATUSES = ['תלמידים פעילים', 'תלמידים לא פעילים', 'כל התלמידים'];
/**
 * Indexed by `choice` of `SponsorStudentsRequest`.
 */
const SPONSORED = ['כל התלמידים', 'תלמידים פעילים', 'תלמידים לא פעילים'];

/**
 * Without a period this gives null and not a text, and `caption` receives that null as one of its
 * parts.
 */
const openedCaption = (openingDates: TimeSpan | null) => openingDates && `נפתחו ${spanCaption(openingDates)}`;

export const studentLists = {
  /** What students owed at the end of a day, or had left. */
  sendStudentsNegBalanceReport({ teacherIds, date, sortBy, ...shown }: BalancesRequest): Promise<ReportResult> {
    const { showCredit, showZero, includeActive, includeInactive } = shown;
    return report(
      'studentBalances',
      async () => {
        // One moment serves both as the limit of the query and as the date on the report, so the
        // two can't disagree.
        const end = endOfDay(date);
        const rows = await database.loadStudentsForNegBalanceReport(
          teacherIds,
          end,
          sortBy,
          showCredit,
          showZero,
          includeActive,
          includeInactive,
        );
        return rows.length ? { date: toSeconds(end), rows, teacherIds } : undefined;
      },
      { nothing: NOBODY, failed: NO_CONNECTION },
    );
  },

  studentsListReport(request: StudentsListRequest): Promise<ReportResult> {
    const { vehicleId, teacherIds, students, showAddress, showPhone, sort, openingDates } = request;
    return report(
      'studentsList',
      async () => {
        const { rows, total } = await database.loadStudentsListForReport(
          teacherIds,
          vehicleId,
          students,
          sort,
          openingDates,
        );
        if (!rows.length) return undefined;
        // The single vehicle id is wrapped in an array because `vehiclesCaption` takes a list; 0
        // goes in as [0]. A null `total` becomes undefined in `passed`.
        return {
          caption: await caption(LIST_KINDS[students]!, vehiclesCaption([vehicleId]), openedCaption(openingDates)),
          rows,
          passed: total ?? undefined,
          showAddress,
          showPhone,
          teacherIds,
        };
      },
      { nothing: NOBODY },
    );
  },

  /** Those who are learning, for the ministry's own system, in the order that the settings hold. */
  studentsForBroshReport({
    teacherIds,
    openingDates,
  }: {
    teacherIds: Ids;
    openingDates: TimeSpan | null;
  }): Promise<ReportResult> {
    return report(
      'licensingOfficeList',
      async () => {
        // This query takes the teachers as one text, so [3, 7] goes in as "3,7". The sort order is
        // stored as JSON and parsed inside the callback, so a setting that can't be parsed rejects
        // the callback's promise instead of throwing at the caller.
        const { rows } = await database.loadStudentsForBroshReport(
          teacherIds.join(),
          0,
          LEARNING,
          JSON.parse(settingsManager.getUserSetting('sortingStudentsListForBrosh')),
          settingsManager.getUserSetting('theoryValidityInMonths'),
          openingDates,
        );
        if (!rows.length) return undefined;
        return { caption: await caption(teachersCaption(teacherIds), openedCaption(openingDates)), rows, teacherIds };
      },
      { nothing: NOBODY },
    );
  },

  studentDataConcentrationReport(request: DataConcentrationRequest): Promise<ReportResult> {
    const { teacherIds, vehicleIds, students, sort, format } = request;
    // Only 1 gives the spreadsheet; any other format gives the document. Both have the same rows
    // and caption.
    return report(
      format === 1 ? 'studentDataSpreadsheet' : 'studentData',
      async () => {
        const { rows, total } = await database.loadStudentDataConcentrationForReport(
          teacherIds,
          vehicleIds,
          students,
          sort,
        );
        if (!rows.length) return undefined;
        return {
          caption: await caption(DATA_KINDS[students]!, teachersCaption(teacherIds), vehiclesCaption(vehicleIds)),
          rows,
          passed: total ?? undefined,
          teacherIds,
        };
      },
      { nothing: NOBODY },
    );
  },

  /** `students` here and below: 0 the active ones, 1 the others, 2 all. */
  studentsWithoutEvent({ days, students }: { days: number; students: number }): Promise<ReportResult> {
    return report(
      'studentsWithoutEvent',
      async () => {
        // Counts back from today: 30 days on the 31st of a month give the 1st as the limit.
        const rows = await database.loadStudentsWithoutEvent(addDays(today(), -days), students);
        return rows.length ? { caption: `${STATUSES[students]} ללא אירוע ${days} ימים`, rows } : undefined;
      },
      NOBODY_FOUND,
    );
  },

  sendStudentsExpiredDateReport({
    students,
    sortBy,
  }: {
    students: number;
    sortBy: 'firstName' | 'lastName';
  }): Promise<ReportResult> {
    return report(
      'expiredDates',
      async () => {
        // Read once and used twice: the query picks the rows by these thresholds and the report
        // receives the same ones.
        const thresholds = documentThresholds();
        const rows = await database.loadStudentsExpiredDate(students, sortBy, thresholds);
        return rows.length ? { caption: STATUSES[students]!, rows, thresholds } : undefined;
      },
      NOBODY_FOUND,
    );
  },

  /** So many days before and after today. */
  sendBirthDayReport(days: number): Promise<ReportResult> {
    return report(
      'birthdays',
      async () => {
        // Both ends are days of the range, so 7 days on the 15th run from the 8th to the 22nd. The
        // query gets the 23rd as its end, so that birthdays on the 22nd are covered, while the
        // report still names the 22nd.
        const [from, to] = [addDays(today(), -days), addDays(today(), days)];
        const rows = await database.loadStudentsBirthDate(toSeconds(from), toSeconds(addDays(to, 1)), ALL);
        return rows.length ? { from: toSeconds(from), to: toSeconds(to), rows } : undefined;
      },
      NOBODY_FOUND,
    );
  },

  sendStudentsForSponsor({ sponsor, students, choice }: SponsorStudentsRequest): Promise<boolean> {
    // Nothing is loaded or checked for being empty here: the caller's students go out as they are,
    // and `choice` only words the caption, so it must fit the students given.
    return isSent('sponsorStudents', () => ({
      caption: SPONSORED[choice]!,
      sponsor: dataOf(sponsor),
      rows: students,
    }));
  },
};
