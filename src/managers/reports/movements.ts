/*
 * Reports what students did and paid in a period, either for one student or as a spreadsheet of
 * many. Both methods use `assembleStudentMovements`, which turns the movement types into kinds of
 * history, loads these, and only then loads the students found in them. So a student without
 * movements never appears, and an empty result ends in the refusal `NOTHING`. The request's `to`
 * is exclusive for the queries, while the report shows the second before it.
 */
import { validateEmailFormat } from '../../core/Validation';
import { database } from '../../database/Database';
import type { HistoryFilter, HistoryKind } from '../../database/students/studentHistory';
import { Entry } from '../../model/Entry';
import type { Student } from '../../model/Student';
import { toSeconds } from '../../platform/DateUtils';
import { settingsManager } from '../SettingsManager';
import { allDataOf, among, dataOf, type Selection } from './gathering';
import { loadHistories } from './history';
import { type NotSent, type Progress, type ReportResult, report, teacherAnd } from './send';

export interface MovementsRequest {
  /** 1 lessons, 2 tests, 3 internal tests, 4 theory lessons, 5 money. */
  movementTypes: readonly number[];
  /** As `Entry` numbers them. */
  statuses: readonly number[];
  from: Date;
  /** The first moment that no longer counts. */
  to: Date;
  showPrice: boolean;
}

/**
 * One type can stand for several lists: [1, 5] gives lessons, charges, invoices, receipts and
 * sponsor invoices. A number without an entry adds no list.
 */
const KINDS: Record<number, readonly HistoryKind[]> = {
  1: ['lessons'],
  2: ['tests'],
  3: ['internalTests'],
  4: ['theories'],
  5: ['charges', 'invoices', 'receipts', 'sponsorInvoices'],
};

/** What a sponsor no longer pays is no movement of the student's. */
const isStanding = (status: number) => status !== Entry.STATUS_CANCELLED;

/**
 * Returned directly, before anything is gathered, whereas `NOTHING` is handed to `report`.
 */
const NO_ADDRESS: NotSent = { title: 'שגיאה', message: 'כתובת אי-מייל לתלמיד לא תקינה. נא לעדכן!' };
const NOTHING: { nothing: NotSent } = { nothing: { title: 'שגיאה', message: 'אין תנועות בתנאים המבוקשים' } };

/** The movements of those students who have any, by the students' names. */
async function assembleStudentMovements(
  { movementTypes, statuses, from, to }: MovementsRequest,
  filter: HistoryFilter,
  onProgress?: Progress,
) {
  // Spread after `filter` below, so the period of the request holds whatever the filter contains.
  const span = { from: toSeconds(from), to: toSeconds(to) };
  const kinds = movementTypes.flatMap((type) => KINDS[type] ?? []);
  const histories = await loadHistories(
    kinds,
    (kind) => ({ ...filter, ...span, statuses: kind === 'sponsorInvoices' ? statuses.filter(isStanding) : statuses }),
    onProgress,
  );
  // This has to wait for the histories, whose rows tell which students to load.
  const students = await database.loadStudentsByConfig({
    associations: { person: {} },
    fields: { conditions: { id: { containedIn: [...histories.studentIds] } } },
  });
  // The last name leads, so it decides the order, and the first name settles ties. The locale 'he'
  // sorts by Hebrew rules.
  const nameOf = ({ person }: Student) => `${person?.lastName} ${person?.firstName}`;
  const movements = [...students]
    .sort((a, b) => nameOf(a).localeCompare(nameOf(b), 'he'))
    .map((student) => ({ student: dataOf(student), ...histories.of(student.id) }));
  // On paper the period ends with the last moment that counts.
  return { from: span.from, to: span.to - 1, columns: histories.columns, movements };
}

export const movements = {
  async createStudentMovementsReport({
    studentId,
    sendToStudent = false,
    ...request
  }: MovementsRequest & { studentId: number; sendToStudent?: boolean }): Promise<ReportResult> {
    // Three outcomes: false when no copy for the student is wanted, '' when one is and no address
    // is stored, or else the address. Comparing with false keeps '' from skipping the validation.
    const email = sendToStudent && ((await database.getStudentEmailByStudentId(studentId)) ?? '');
    if (email !== false && !validateEmailFormat(email)) return NO_ADDRESS;
    return report(
      'studentMovements',
      async () => {
        // With a single id there is at most one element. If there is none, `movements[0]` is
        // undefined and so is the callback's result.
        const { movements, ...others } = await assembleStudentMovements(request, { studentIds: [studentId] });
        return (
          movements[0] && {
            ...others,
            movements: movements[0],
            showPrice: request.showPrice,
            recipients: teacherAnd({ student: email }),
          }
        );
      },
      NOTHING,
    );
  },

  /** Of all students. `maxLessons` is for each of them. */
  createStudentsMovementsExcelReport(
    {
      sendToSchool = false,
      maxLessons,
      teacherIds,
      vehicleIds,
      ...request
    }: MovementsRequest & Selection & { sendToSchool?: boolean; maxLessons: number },
    onProgress?: Progress,
  ): Promise<ReportResult> {
    return report(
      'movementsSpreadsheet',
      async () => {
        // Progress comes from loading the histories and stops short of 1: four kinds report 0.2,
        // 0.4, 0.6 and 0.8, which leaves the rest for the work after them.
        const assembled = await assembleStudentMovements(request, { teacherIds, vehicleIds }, onProgress);
        if (!assembled.movements.length) return undefined;
        // Only lessons are cut: with `maxLessons` 2, five rows become the first two in the order
        // loaded. Where lessons weren't requested, the member stays missing instead of becoming an
        // empty list.
        return {
          ...assembled,
          movements: assembled.movements.map(({ lessons, ...others }) => ({
            ...others,
            ...(lessons && { lessons: lessons.slice(0, maxLessons) }),
          })),
          movementTypes: request.movementTypes,
          showPrice: request.showPrice,
          vehicles: allDataOf(
            await database.loadVehiclesByConfig({ fields: { conditions: { id: among(vehicleIds) } } }),
          ),
          teacherIds,
          recipients: teacherAnd({ school: sendToSchool && settingsManager.getUserSetting('schoolEmail') }),
        };
      },
      NOTHING,
    );
  },
};
