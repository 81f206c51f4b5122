/** Of two values: 1 when the first is the earlier one, -1 when it is the later one. */
const order = (a: number, b: number): -1 | 0 | 1 => (a < b ? 1 : a > b ? -1 : 0);

/** Gives `to` the clock time of `from`; its day stays. */
export function copyTime(from: Date, to: Date): void {
  to.setHours(from.getHours(), from.getMinutes(), from.getSeconds(), from.getMilliseconds());
}

export { copyTime as synchronizeTimes };

/** Compares the clock times by hour and minute: 1 when a's is earlier. */
export function compareTimes(a: Date, b: Date): -1 | 0 | 1 {
  return order(getTimeInMinutesSinceMidnight(a), getTimeInMinutesSinceMidnight(b));
}

/** Compares the calendar days: 1 when a's is earlier. */
export function compareDates(a: Date, b: Date): -1 | 0 | 1 {
  return (
    order(a.getFullYear(), b.getFullYear()) || order(a.getMonth(), b.getMonth()) || order(a.getDate(), b.getDate())
  );
}

/** Compares the instants: 1 when a is earlier. */
export function compare(a: Date, b: Date): -1 | 0 | 1 {
  return order(a.getTime(), b.getTime());
}

/** Whether a date lies between two others; on either end it doesn't. */
export function doesDateFallBetween(date: Date, from: Date, to: Date): boolean {
  return date > from && date < to;
}

/** The same calendar day some days later, at midnight. */
export function addDays(date: Date, days: number): Date {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + days);
}

/** The day of a date at so many minutes since midnight, by the clock. */
export function atMinutes(day: Date, minutes: number): Date {
  return new Date(day.getFullYear(), day.getMonth(), day.getDate(), 0, minutes);
}

/** The Sunday on or before a date, at midnight. */
export function getSundayOfWeek(date: Date): Date {
  return addDays(date, -date.getDay());
}

export function isSameDay(a: Date, b: Date): boolean {
  return compareDates(a, b) === 0;
}

export const DAY_NAMES = ['ראשון', 'שני', 'שלישי', 'רביעי', 'חמישי', 'שישי', 'שבת'] as const;
export const SHORT_DAY_NAMES = ['א', 'ב', 'ג', 'ד', 'ה', 'ו', 'ש'] as const;
export const MONTH_NAMES = [
  'ינואר',
  'פברואר',
  'מרץ',
  'אפריל',
  'מאי',
  'יוני',
  'יולי',
  'אוגוסט',
  'ספטמבר',
  'אוקטובר',
  'נובמבר',
  'דצמבר',
] as const;

export function getDayName(date: Date): string {
  return DAY_NAMES[date.getDay()]!;
}

export function getShortWeekDayName(date: Date): string {
  return SHORT_DAY_NAMES[date.getDay()]!;
}

/** Moves a date to the last moment of its day. */
export function changeTimeTo235959(date: Date): void {
  date.setHours(23, 59, 59, 999);
}

/** The last moment of a date's day. */
export function endOfDay(date: Date): Date {
  const end = new Date(date);
  changeTimeTo235959(end);
  return end;
}

/** Moves a date to the first moment of its day. */
export function setTimeToMidnight(date: Date): void {
  date.setHours(0, 0, 0, 0);
}

/** The first moment of this day. */
export function today(): Date {
  return addDays(new Date(), 0);
}

export function getTimeInMinutesSinceMidnight(date: Date): number {
  return date.getHours() * 60 + date.getMinutes();
}

/** A date as the database keeps it. */
export function toSeconds(date: Date): number {
  return Math.floor(date.getTime() / 1000);
}

export function fromSeconds(seconds: number): Date {
  return new Date(seconds * 1000);
}

/** The same day of another month, or that month's last day where it lacks the day. */
export function addMonths(date: Date, months: number): Date {
  const moved = new Date(date);
  moved.setDate(1);
  moved.setMonth(moved.getMonth() + months);
  const lastDay = new Date(moved.getFullYear(), moved.getMonth() + 1, 0).getDate();
  moved.setDate(Math.min(date.getDate(), lastDay));
  return moved;
}

/** Whole calendar days from one date to another; negative when the other is the earlier one. */
export function countDays(from: Date, to: Date): number {
  const day = (date: Date) => Date.UTC(date.getFullYear(), date.getMonth(), date.getDate());
  return (day(to) - day(from)) / 86_400_000;
}
