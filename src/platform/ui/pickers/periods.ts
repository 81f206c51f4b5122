import { addMonths, compareDates, MONTH_NAMES, SHORT_DAY_NAMES } from '../../DateUtils';

export type DateMode = 'day' | 'month' | 'year';

/** A day, a month or a year to choose, or an empty place between them. */
export interface Cell {
  text: string;
  date?: Date;
}

interface Period {
  /** The months between one page and the next. */
  step: number;
  columns: number;
  headers: readonly string[];
  title: (date: Date) => string;
  cells: (date: Date) => Cell[];
  /** Whether two dates stand in the same cell. */
  isSame: (a: Date, b: Date) => boolean;
  lower?: DateMode;
  higher?: DateMode;
}

const BLANK: Cell = { text: '' };
const range = (count: number) => Array.from({ length: count }, (_, index) => index);

/** A date moved by whole years; 29 February becomes 28 where there is none. */
const inYear = (date: Date, year: number) => addMonths(date, (year - date.getFullYear()) * 12);

function inMonth(date: Date, month: number, day: number): Date {
  const moved = new Date(date);
  moved.setMonth(month, day);
  return moved;
}

function daysOf(date: Date): Cell[] {
  const year = date.getFullYear();
  const month = date.getMonth();
  const before = new Date(year, month, 1).getDay();
  const days = new Date(year, month + 1, 0).getDate();
  const cells = [
    ...range(before).map(() => BLANK),
    ...range(days).map((index) => ({ text: String(index + 1), date: inMonth(date, month, index + 1) })),
  ];
  return [...cells, ...range((7 - (cells.length % 7)) % 7).map(() => BLANK)];
}

const decadeOf = (date: Date) => Math.floor(date.getFullYear() / 10) * 10;

/** What the pages of a date picker hold: the days of a month, the months of a year, the years of a decade. */
export const periods: Readonly<Record<DateMode, Period>> = {
  day: {
    step: 1,
    columns: 7,
    headers: SHORT_DAY_NAMES,
    title: (date) => `${MONTH_NAMES[date.getMonth()]}, ${date.getFullYear()}`,
    cells: daysOf,
    isSame: (a, b) => compareDates(a, b) === 0,
    higher: 'month',
  },
  month: {
    step: 12,
    columns: 3,
    headers: [],
    title: (date) => String(date.getFullYear()),
    cells: (date) => MONTH_NAMES.map((text, month) => ({ text, date: inMonth(date, month, 1) })),
    isSame: (a, b) => a.getFullYear() === b.getFullYear() && a.getMonth() === b.getMonth(),
    lower: 'day',
    higher: 'year',
  },
  year: {
    step: 120,
    columns: 3,
    headers: [],
    title: (date) => `${decadeOf(date)}-${decadeOf(date) + 9}`,
    cells: (date) => {
      const years = range(10).map((index) => decadeOf(date) + index);
      const cells = years.map((year) => ({ text: String(year), date: inYear(date, year) }));
      return [...cells.slice(0, 9), BLANK, cells[9]!, BLANK];
    },
    isSame: (a, b) => a.getFullYear() === b.getFullYear(),
    lower: 'month',
  },
};
