/*
 * Sends the daily journal, the monthly mileage of vehicles and the list of reserved entries. Each
 * hands report() a key and a function that gathers the body, and gives back its result: true, or
 * an object with a message. The journal gets its records from the caller and adds student counts
 * and, where chosen, mileage and working hours; the other two load all they need. Only the mileage
 * sends several reports in one call.
 */
import type { TimeSpan } from '../../core/TimeSpan';
import type { Model } from '../../data/Model';
import { database } from '../../database/Database';
import { endOfDay, toSeconds } from '../../platform/DateUtils';
import { settingsManager } from '../SettingsManager';
import { studentsManager } from '../StudentsManager';
import { allDataOf, among, dataOf, type Ids, isAll, type Selection } from './gathering';
import { NO_CONNECTION, NO_DATA, type ReportResult, report } from './send';

/** What the daily journal may hold, as the screen keeps the choice. */
export type JournalChoice = Record<
  | 'includeEmptyLines'
  | 'includeAddress'
  | 'includePhoneNumber'
  | 'includeCancelledEntries'
  | 'includeMileageEntries'
  | 'includeIncomes'
  | 'includeExpenses'
  | 'includeFinancicalDocument'
  | 'includeMeetings'
  | 'includeLectures'
  | 'includeTheories'
  | 'includeEmptyTests'
  | 'includeLessons'
  | 'includeTests'
  | 'includeInternalTests',
  boolean
>;

export type JournalKey =
  | 'lessons'
  | 'tests'
  | 'incomes'
  | 'expenses'
  | 'lectures'
  | 'meetings'
  | 'theories'
  | 'studentInvoices'
  | 'studentReceipts'
  | 'charges'
  | 'sponsorInvoices'
  | 'sponsorReceipts';

export interface DailyJournalRequest extends Selection {
  period: TimeSpan;
  /** The records of the period, loaded by the screen, with their associations. */
  stores: { readonly [K in JournalKey]?: Iterable<Model> };
  include: JournalChoice;
}

/**
 * Records of several models are mixed here, and not all need have this method; those without it
 * give undefined, which the journal filters out.
 */
const studentIdOf = (record: Model) => (record as { getStudentId?: () => number | undefined }).getStudentId?.();

/**
 * The rides are loaded for the period alone, so the choice of vehicles is applied to them
 * afterwards. The vehicles are loaded just for their names; a ride whose vehicle is not among them
 * keeps an undefined name.
 */
async function loadMileage(period: TimeSpan, vehicleIds: Ids) {
  const vehicles = await database.loadVehiclesByConfig({ fields: { conditions: { id: among(vehicleIds) } } });
  const rides = await database.loadMileageByTimeSpanAndVehiclesIfVehicleInUsedAtDate(period);
  return rides
    .filter(({ vehicleId }) => isAll(vehicleIds) || vehicleIds.includes(vehicleId))
    .map((ride) => ({ ...ride, vehicle: vehicles.getById(ride.vehicleId)?.toStringDescriptionOrLicensePlate() }));
}

export const diaryReports = {
  sendDailyJournalReport(request: DailyJournalRequest): Promise<ReportResult> {
    const { period, stores, include, teacherIds, vehicleIds } = request;
    return report(
      'dailyJournal',
      async () => {
        // Copied into arrays because the records are walked twice, for the student ids and for the
        // data; an iterable that can be read once would be empty the second time.
        const lists = Object.entries(stores).map(([key, records]) => [key, [...records]] as const);
        // A student with records in several lists is counted once: ids 12, 12 and undefined become
        // 12 and undefined here, and 12 alone when the counts are loaded.
        const studentIds = new Set(lists.flatMap(([, records]) => records.map(studentIdOf)));
        return {
          from: toSeconds(period.start),
          to: toSeconds(period.finish),
          include,
          lists: Object.fromEntries(lists.map(([key, records]) => [key, allDataOf(records)])),
          students: await studentsManager.loadCountsOfStudents([...studentIds].filter((id) => id !== undefined)),
          mileage: include.includeMileageEntries ? await loadMileage(period, vehicleIds) : undefined,
          // What the empty lines of a day are reckoned from, in minutes.
          day: include.includeEmptyLines
            ? {
                startHour: settingsManager.getUserSetting('startHour'),
                finishHour: settingsManager.getUserSetting('finishHour'),
                interval: settingsManager.getUserSetting('calendarDefaultRowInterval'),
              }
            : undefined,
          teacherIds,
        };
      },
      { failed: NO_CONNECTION },
    );
  },

  /** One report for each vehicle, for the month of the date. Stops at the first that isn't taken. */
  async monthlyMileageEntries(month: Date, vehicleIds: Ids): Promise<ReportResult> {
    const vehicles = [...(await database.loadVehiclesByConfig({ fields: { conditions: { id: among(vehicleIds) } } }))];
    // The index is also the number of reports taken so far, since the loop returns at the first
    // that fails.
    for (const [sent, vehicle] of vehicles.entries()) {
      const result = await report('mileage', async () => {
        // The three counts below are joined to the rides by position, not by date. All four lists
        // must hold the same days in the same order, and a count list that is shorter than the
        // rides would throw.
        const rides = await database.loadMonthlyMileageEntries(month, vehicle.id);
        const lessons = await database.countingDailyLessonsByMonthFilterVehicle(month, [vehicle.id]);
        const tests = await database.countingDailyTestsByMonthFilterVehicle(month, [vehicle.id]);
        const internalTests = await database.countingDailyInternalTestsByMonthFilterVehicle(month, [vehicle.id]);
        return {
          month: month.getMonth() + 1,
          year: month.getFullYear(),
          vehicle: dataOf(vehicle),
          days: rides.map((day, i) => ({
            ...day,
            lessons: lessons[i]!.cnt,
            tests: tests[i]!.cnt,
            internalTests: internalTests[i]!.cnt,
          })),
        };
      });
      if (result !== true) {
        // When the third of five fails, the message says that 2 of 5 were sent and the other
        // fields of the failure are kept. When the first fails there is nothing to add, and its
        // own result is returned.
        return sent ? { ...result, message: `נשלחו רק ${sent} דו"חות מתוך ${vehicles.length}` } : result;
      }
    }
    // Reached when no report failed: true if there were vehicles, NO_DATA if the choice matched
    // none.
    return vehicles.length > 0 || NO_DATA;
  },

  /** What is still reserved up to the end of a day. */
  sendReservedEntries(until: Date): Promise<ReportResult> {
    return report('reservedEntries', async () => {
      // The end of the day, so that the entries of the chosen day itself are counted in. The same
      // moment goes into the report as its limit.
      const end = toSeconds(endOfDay(until));
      return { until: end, rows: await database.loadEventsDataToDateReservationStatus(end) };
    });
  },
};
