/*
 * Counts lessons, tests and students and sums money, month by month over a year or day by day over
 * a month. A source names the tables and a basic condition, and a record of columns says what to
 * work out. The builders `byMonth`, `byMonthOfThese` and `byDayOfVehicles` turn these into methods
 * that hand everything to `eachPeriod` together with the periods of the given date. The lists of
 * ids fill the marks from ?2 on, in the order of `values`.
 */
import type { Database } from '../Database';
import { chosen, chosenForSum, entriesWith, IS_DONE, isChosen, PASSED } from '../fragments';
import { documentsOf, EXPENSES_WITH_DOCUMENT } from '../money/documents';
import { daysOfMonth, eachPeriod, monthsOfYear } from '../periods';

type Ids = readonly number[];

const COUNT = { cnt: 'count(*)' };
/** Passed on condition is passed; any value that is no result reads as unknown. */
const RESULTS = {
  cntPassed: 'count(*) FILTER (WHERE passed IN (1, 3))',
  cntFaild: 'count(*) FILTER (WHERE passed = 0)',
  cntUnknown: 'count(*) FILTER (WHERE coalesce(passed, 2) NOT IN (0, 1, 3))',
};
/**
 * These counts need a source that is not limited to entries that took place; with IS_DONE in the
 * condition, both cancelled columns would always be 0.
 */
const STATUSES = {
  cntComplete: 'count(*) FILTER (WHERE status = 2)',
  cntCancelled: 'count(*) FILTER (WHERE status = 3)',
  cntCancelledCharged: 'count(*) FILTER (WHERE status = 4)',
};
/**
 * Rounds each amount to cents before summing, so 100.5 and 50 become 10050 + 5000 and then 150.5.
 * `round` gives a real number, which keeps the division from cutting off the cents.
 */
const total = (amount: string) => ({ sum: `sum(round(${amount} * 100)) / 100` });

/**
 * The keys of the column record are also the keys of the rows, so renaming a column changes what
 * callers receive.
 */
type Rows<K extends string> = Promise<Record<K, number>[]>;
type ByMonth<K extends string> = (this: Database, date: Date) => Rows<K>;
type ByMonthOfThese<K extends string> = (this: Database, date: Date, vehicleIds: Ids, teacherIds: Ids) => Rows<K>;
type ByDayOfVehicles = (this: Database, date: Date, vehicleIds: Ids) => Rows<'cnt'>;

/**
 * The status is left open here, because one source serves both the counts of finished entries and
 * those split by status.
 */
const lessons = { from: entriesWith('lessons'), where: 'entries.isDeleted IS NOT 1' };
const drivingTests = { from: entriesWith('tests'), where: 'isInternal = 0 AND entries.isDeleted IS NOT 1' };
const internalTests = { from: entriesWith('tests'), where: 'isInternal = 1 AND entries.isDeleted IS NOT 1' };

interface Source {
  from: string;
  where: string;
}

/**
 * Adds IS_DONE itself, so only entries with status 2 count. A lesson that was cancelled but
 * charged, status 4, is not in these series.
 */
const byMonth = <K extends string>(columns: Record<K, string>, { from, where }: Source): ByMonth<K> =>
  function (date) {
    return eachPeriod(this, monthsOfYear(date), { columns, from, where: `${where} AND ${IS_DONE}` });
  };

/**
 * Does not add IS_DONE, since STATUSES has to see cancelled entries; the money series bring that
 * condition in their own source. `owner` is the table or alias that holds the vehicle and the
 * teacher: the student entry for lessons and tests, the link or expense for documents.
 */
const byMonthOfThese = <K extends string>(
  columns: Record<K, string>,
  { from, where }: Source,
  owner = 'studentEntries',
): ByMonthOfThese<K> =>
  function (date, vehicleIds, teacherIds) {
    return eachPeriod(this, monthsOfYear(date), {
      columns,
      from,
      where: `${where} AND ${isChosen(`${owner}.vehicleId`, '?2')} AND ${isChosen(`${owner}.teacherId`, '?3')}`,
      values: [chosenForSum(vehicleIds), chosenForSum(teacherIds)],
    });
  };

/**
 * Chooses by vehicle alone, and unlike the monthly counts by status it takes only entries that
 * took place.
 */
const byDayOfVehicles = ({ from, where }: Source): ByDayOfVehicles =>
  function (date, vehicleIds) {
    return eachPeriod(this, daysOfMonth(date), {
      columns: COUNT,
      from,
      where: `${where} AND ${IS_DONE} AND ${isChosen('studentEntries.vehicleId', '?2')}`,
      values: [chosenForSum(vehicleIds)],
    });
  };

/**
 * Money that came in. What the school paid to others is a receipt here too, and older versions left those of a cancelled
 * income valid.
 */
const INCOME = `receipts.rowid NOT IN (
  SELECT receiptId FROM expenseReceipts WHERE receiptId IS NOT NULL
  UNION SELECT receiptId FROM expenseInvoices JOIN invoices ON invoices.rowid = expenseInvoices.invoiceId
    WHERE receiptId IS NOT NULL
  UNION SELECT coalesce(incomeReceipts.receiptId, invoices.receiptId, 0) FROM incomes
    JOIN entries ON entries.rowid = incomes.entryId AND NOT (${IS_DONE})
    LEFT JOIN incomeReceipts ON incomeReceipts.incomeId = incomes.rowid
    LEFT JOIN incomeInvoices ON incomeInvoices.incomeId = incomes.rowid
    LEFT JOIN invoices ON invoices.rowid = incomeInvoices.invoiceId)`;

/** Twelve rows for the months of a date's year, or one for each day of its month. */
export const series = {
  countingMonthlyLessonsByYear: byMonth(COUNT, lessons),
  countingMonthlyTestsByYear: byMonth(COUNT, drivingTests),
  countingAllPassedStatusMonthlyTestsByYear: byMonth(RESULTS, drivingTests),
  sumMonthlyReceiptsByYear: byMonth(
    { sumIncome: total('receipts.readonly_sum').sum },
    { from: 'entries JOIN receipts ON receipts.entryId = entries.rowid', where: INCOME },
  ),

  /** The students who were entered, of all vehicles and teachers where a list is left out. */
  countingMonthlyNewStudentsByYear(
    this: Database,
    date: Date,
    vehicleIds: Ids | null = null,
    teacherIds: Ids | null = null,
  ): Rows<'cnt'> {
    // With both lists left out, the first part of the OR lets every student through, even one
    // without a file. Once either list is given, a student needs a file that fits both by its
    // default vehicle and teacher. EXISTS counts a student with two such files once, where a join
    // would count two. The month comes from the student's own `creationDate`, as no entry is
    // involved.
    return eachPeriod(this, monthsOfYear(date), {
      columns: COUNT,
      from: 'students',
      date: 'creationDate',
      where: `isDeleted IS NOT 1 AND (coalesce(?2, ?3) IS NULL OR EXISTS (
        SELECT 1 FROM studentFiles AS files WHERE studentId = students.rowid AND files.isDeleted IS NOT 1
          AND ${isChosen('defaultVehicleId', '?2')} AND ${isChosen('defaultTeacherId', '?3')}))`,
      values: [chosen(vehicleIds), chosen(teacherIds)],
    });
  },

  /** Students who passed the driving test, of all vehicles and teachers where a list is left out. */
  countingMonthlyPassedTestStudentsByYear(
    this: Database,
    date: Date,
    vehicleIds: Ids | null = null,
    teacherIds: Ids | null = null,
  ): Rows<'cnt'> {
    // DISTINCT works within one month: a student who passes twice in May counts once, but one who
    // passes in May and in July counts in both. PASSED accepts the value 1 only, so a pass on
    // condition, which RESULTS includes, is not counted here.
    return eachPeriod(this, monthsOfYear(date), {
      columns: { cnt: 'count(DISTINCT studentFiles.studentId)' },
      from: `${drivingTests.from} JOIN studentFiles ON studentFiles.rowid = studentEntries.studentFileId`,
      where: `${PASSED} AND ${IS_DONE}
        AND ${isChosen('studentEntries.vehicleId', '?2')} AND ${isChosen('studentEntries.teacherId', '?3')}`,
      values: [chosen(vehicleIds), chosen(teacherIds)],
    });
  },

  countingAllStatusMonthlyLessonsByYearFilterVehicle: byMonthOfThese(STATUSES, lessons),
  countingAllStatusMonthlyTestsByYearFilterVehicle: byMonthOfThese(STATUSES, drivingTests),
  countingAllStatusMonthlyInternalTestsByYearFilterVehicle: byMonthOfThese(STATUSES, internalTests),
  sumMonthlyInvoicesByYearFilterVehicle: byMonthOfThese(
    total('invoices.sum'),
    { from: documentsOf.student.invoices, where: IS_DONE },
    'owner',
  ),
  sumMonthlyExpensesByYearFilterVehicle: byMonthOfThese(
    total('coalesce(invoices.sum, receipts.readonly_sum, 0)'),
    { from: EXPENSES_WITH_DOCUMENT, where: IS_DONE },
    'owner',
  ),

  countingDailyLessonsByMonthFilterVehicle: byDayOfVehicles(lessons),
  countingDailyTestsByMonthFilterVehicle: byDayOfVehicles(drivingTests),
  countingDailyInternalTestsByMonthFilterVehicle: byDayOfVehicles(internalTests),
};
