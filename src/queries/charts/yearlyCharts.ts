/*
 * Describes the yearly charts as data: their texts, and a `load` that asks a manager for the rows
 * of a year and turns them into series with a value for each month. Rows are matched to months by
 * their place, so the first must be January's. A missing row, or a figure that isn't a number,
 * counts as 0. The caller adds the year to `title` and passes a date within that year.
 */
import { lessonsManager } from '../../managers/LessonsManager';
import { receiptsManager } from '../../managers/ReceiptsManager';
import { studentsManager } from '../../managers/StudentsManager';
import { testsManager } from '../../managers/TestsManager';
import { MONTH_NAMES } from '../../platform/DateUtils';
import type { ChartSeries } from '../../platform/ui';

interface YearlyChart {
  /** What the menu calls it. */
  text: string;
  /** What stands before the year. */
  title: string;
  isStacked?: true;
  load: (year: Date) => Promise<ChartSeries[]>;
}

/** A figure for each month, from the rows of a year; a month that is missing has none. */
const series = <R>(
  key: string | number,
  rows: readonly R[],
  figureOf: (row: R) => unknown,
  color?: string,
): ChartSeries => ({
  key,
  ...(color && { color }),
  values: MONTH_NAMES.map((label, month) => ({ label, value: Number(rows[month] && figureOf(rows[month])) || 0 })),
});

/**
 * Makes the `load` of a chart with one series, without a colour of its own. The year serves as its
 * key: any date in 2024 gives 2024.
 */
const single =
  <R>(load: (year: Date) => Promise<readonly R[]>, figureOf: (row: R) => unknown) =>
  async (year: Date) => [series(year.getFullYear(), await load(year), figureOf)];

/** The charts of a year, in the order of their menu. */
export const yearlyCharts: readonly YearlyChart[] = [
  {
    text: 'כמות שיעורים לפי חודשים',
    title: 'כמות שיעורים לשנת ',
    load: single(
      (year) => lessonsManager.countingMonthlyLessonsByYear(year),
      ({ cnt }) => cnt,
    ),
  },
  {
    text: 'כמות טסטים לפי חודשים',
    title: 'כמות טסטים לשנת ',
    load: single(
      (year) => testsManager.countingMonthlyTestsByYear(year),
      ({ cnt }) => cnt,
    ),
  },
  {
    text: 'התפלגות חודשית לטסטים',
    title: 'התפלגות טסטים לשנת ',
    isStacked: true,
    // One answer feeds all three series, each reading its own column of the same rows. A month
    // with 3 failed, 5 passed and 1 unknown becomes a bar of 9.
    load: async (year) => {
      const rows = await testsManager.countingAllPassedStatusMonthlyTestsByYear(year);
      return [
        series('נכשלו', rows, ({ cntFaild }) => cntFaild, '#CC0000'),
        series('עברו', rows, ({ cntPassed }) => cntPassed, '#006600'),
        series('לא ידוע', rows, ({ cntUnknown }) => cntUnknown, '#660047'),
      ];
    },
  },
  {
    text: 'כלל ההכנסות לפי חודשים',
    title: 'כלל ההכנסות לשנת ',
    load: single(
      (year) => receiptsManager.sumMonthlyReceiptsByYear(year),
      ({ sumIncome }) => sumIncome,
    ),
  },
  {
    text: 'כמות תלמידים חדשים לפי חודשים',
    title: 'תלמידים חדשים לשנת ',
    load: single(
      (year) => studentsManager.countingMonthlyNewStudentsByYear(year),
      ({ cnt }) => cnt,
    ),
  },
  {
    text: 'תלמידים חדשים מול עברו טסטים',
    title: 'תלמידים חדשים מול עברו טסטים לשנת ',
    // The two questions are asked one after the other, and if either fails there is no chart at
    // all. The series aren't stacked, as new students and those who passed are separate counts and
    // not parts of one sum.
    load: async (year) => [
      series(
        'תלמידים חדשים',
        await studentsManager.countingMonthlyNewStudentsByYear(year),
        ({ cnt }) => cnt,
        '#FF6600',
      ),
      series(
        'עברו טסט',
        await studentsManager.countingMonthlyPassedTestStudentsByYear(year, null, null),
        ({ cnt }) => cnt,
        '#006600',
      ),
    ],
  },
];
