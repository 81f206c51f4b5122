/*
 * Puts the questions of a working day to a school database and checks how SQLite would answer
 * them. While a question runs, `connection.query` is replaced by a recorder that notes each
 * statement with its values. Each noted statement then goes through EXPLAIN QUERY PLAN, and the
 * steps that WHOLE_SCHOOL matches are gathered under the question's name. The plan is made without
 * running the statement, so the tables need no rows for this.
 */
import { expect, test } from 'vitest';
import { emptySchool } from '../../test/school';
import { TimeSpan } from '../core/TimeSpan';
import { toSeconds } from '../platform/DateUtils';
import type { Binding } from '../platform/sqlite/protocol';
import type { Database } from './Database';

/**
 * Months count from 0, so this is 4 January 2026, up to its last whole second.
 */
const day = new TimeSpan(new Date(2026, 0, 4), new Date(2026, 0, 4, 23, 59, 59));
const seconds = [toSeconds(day.start), toSeconds(day.finish)] as const;
/**
 * Shared by most of the questions that load records: the range on start is what lets an index
 * narrow the entries to one day.
 */
const entry = {
  fields: {
    conditions: { start: { between: [day.start, day.finish] as const }, status: { not: 3 } },
    order: { start: 'asc' as const },
  },
};
const person = { associations: { person: {} } };
/**
 * The lists of vehicles and teachers give the planner a tempting wrong way in: starting from the
 * vehicle's index reads all that the vehicle ever had, which WHOLE_SCHOOL catches by the index's
 * name.
 */
const studentEntry = {
  fields: { conditions: { vehicleId: { containedIn: [0, 1, 2] }, teacherId: { containedIn: [0, 1] } } },
  associations: {
    entry,
    studentFile: { optional: true, associations: { student: person, vehicle: { optional: true } } },
    place: { optional: true },
  },
};
const invoice = { custom: { loadInvoiceNumber: false }, associations: { entry } };

/** What the screens of a working day ask: the calendar, an entry's editor, the student's card, the mileage log. */
const questions: Record<string, (db: Database) => Promise<unknown>> = {
  // The day's range sits two associations away from the lessons, on the entry of the studentEntry,
  // so a good plan has to start there and not at the table asked for. The same goes for tests,
  // theories and charges.
  lessons: (db) => db.loadLessonsByConfig({ associations: { studentEntry } }),
  tests: (db) => db.loadTestsByConfig({ associations: { studentEntry, tester: { optional: true, ...person } } }),
  theories: (db) => db.loadTheoriesByConfig({ associations: { studentEntry } }),
  charges: (db) => db.loadChargesByConfig({ associations: { studentEntry } }),
  meetings: (db) => db.loadMeetingsByConfig({ associations: { entry } }),
  lectures: (db) => db.loadLecturesByConfig({ associations: { entry, client: person } }),
  invoices: (db) => db.loadStudentInvoicesByConfig({ associations: { student: person, invoice } }),
  receipts: (db) =>
    db.loadStudentReceiptsByConfig({ associations: { student: person, receipt: { associations: { entry } } } }),
  incomes: (db) =>
    db.loadIncomesByConfig({ associations: { entry, incomeInvoice: { associations: { invoice: {} } } } }),
  expenses: (db) => db.loadExpensesByConfig({ associations: { entry, supplier: person } }),
  'one lesson': (db) =>
    db.loadLessonByIdAndConfig(1, { associations: { studentEntry: { associations: { entry: {} } } } }),
  'a balance': (db) => db.getStudentBalanceNoCache(1),
  'reserved money': (db) => db.loadReservationBalance(1),
  'the next price': (db) => db.getNextPriceForLesson(1, day.start, 40),
  'the next length': (db) => db.getNextLessonLengthForLesson(day.start, 1),
  'a busy teacher': (db) => db.isTeacherOccupied(1, day.start, day.finish),
  'a busy vehicle': (db) => db.isVehicleOccupied(1, day.start, day.finish),
  'lessons that overlap': (db) => db.testLessonTimeForCalendar(null, 1, 1, ...seconds),
  'a second lesson that day': (db) => db.loadTimeOfLessonForStudentInDay(null, 1, ...seconds),
  "a student's lessons": (db) =>
    db.loadLessonsByStudentId(1, { associations: { studentEntry: { associations: { entry: {} } } } }),
  "a student's lesson minutes": (db) => db.loadNumberOfLessonMinutesForStudent(1, true),
  "a vehicle's day": (db) => db.getNumberOfLessonMinutesInDayForVehicle(1, day.start),
  'an invoiced entry': (db) => db.doesStudentEntryBelongToInvoice(1),
  'the latest receipt': (db) => db.getLatestReceiptDate(),
  'the numbers of documents': (db) =>
    Promise.all([db.getReceiptNumberByReceiptId(1), db.getInvoiceNumberByInvoiceId(1)]),
  'a candidate for the test': (db) => db.checkWaitingDaysForTest(0, 1),
  'unreported mileage': (db) => db.getUnreportedWorkMileageVehicleIdsInDoneLessonsForDay(day.start),
  'lesson minutes of a vehicle': (db) => db.sumLessonsByTimeSpanAndVehicles(day, [1], [1]),
  'tests of a vehicle': (db) => db.countingTestsByTimeSpanAndVehicles(day, [1], [1]),
  "a sponsor's entries": (db) => db.loadStudentEntriesBySponsorUpToDate(1, day.finish),
  "a student's sponsor invoices": (db) => db.loadSponsorInvoicesByStudentId(1),
  'the last cheque': (db) => db.loadDetailsLatestChequePaymentForStudent(1),
  'a month of lessons': (db) => db.countingDailyLessonsByMonthFilterVehicle(day.start, [1]),
  'tests by teacher': (db) => db.countingTestsForTeachers(day, [1]),
  'students without events': (db) => db.loadStudentsWithoutEventQuery(0),
};

/** Reading a table from its start, all that a vehicle or a result ever had, or a whole series of numbers. */
const WHOLE_SCHOOL =
  /^SCAN (entries|studentEntries|lessons|tests|theories|charges)\d*\b|_vehicleId_idx|_passed_idx|_pickupPlaceId_idx|kept .*\(series=\?\)/i;

test('what the screens of a day ask reads no table of entries from end to end', async () => {
  const db = await emptySchool();
  const { connection } = db;
  // Bound to its connection, the real query serves three ends: the recorder passes statements on
  // to it, it is put back afterwards, and it runs the EXPLAIN without that being recorded.
  const query = connection.query.bind(connection);
  const scans: Record<string, string[]> = {};
  for (const [question, ask] of Object.entries(questions)) {
    const statements: [string, readonly Binding[]][] = [];
    // Passes the call on unchanged, so a question that builds a later statement from an earlier
    // answer still gets real rows.
    connection.query = (sql, values = []) => {
      statements.push([sql, values]);
      return query(sql, values);
    };
    await ask(db);
    // Put back only after the question has been awaited; sooner, statements sent after its first
    // answer would be missed.
    connection.query = query;
    // A question that sends nothing to the connection would otherwise pass without having been
    // checked.
    expect(statements.length, question).toBeGreaterThan(0);
    for (const [sql, values] of statements) {
      const { rows } = await query(`EXPLAIN QUERY PLAN ${sql}`, values);
      // The fourth column of a plan row is its text. "SCAN entries" is caught even when it goes on
      // with "USING INDEX", since that still walks the whole table, while "SEARCH entries USING
      // INDEX" on a range of start passes.
      const found = rows.map(([, , , detail]) => String(detail)).filter((detail) => WHOLE_SCHOOL.test(detail));
      if (found.length) scans[question] = found;
    }
  }
  // Compared once at the end, so a failure shows all the questions concerned along with their plan
  // steps. Questions without a finding get no key, or this would not equal an empty object.
  expect(scans).toEqual({});
});
