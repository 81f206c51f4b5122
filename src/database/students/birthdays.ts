import { addDays, fromSeconds, toSeconds } from '../../platform/DateUtils';
import type { Database } from '../Database';
import { fullName, IS_ACTIVE } from '../fragments';

export interface Birthday {
  name: string;
  /** Whole seconds. */
  birthDate: number;
  isActive: number;
}

const OLDEST = 120;
const DAY = 86_400;

/**
 * The midnights at which somebody was born whose birthday is on this calendar day. Who was born on 29 February has none
 * in other years.
 */
function birthDates(day: Date): number[] {
  const dates: number[] = [];
  for (let years = 1; years <= OLDEST; years++) {
    const born = new Date(day.getFullYear() - years, day.getMonth(), day.getDate());
    if (born.getMonth() === day.getMonth()) dates.push(toSeconds(born));
  }
  return dates;
}

const born = (when: string) => `
  SELECT ${fullName()} AS name, birthDate, ${IS_ACTIVE} AS isActive
  FROM students JOIN people ON people.rowid = students.personId
  WHERE ${when} AND students.isDeleted IS NOT 1`;
const ON_DATES = born('birthDate IN (SELECT value FROM json_each(?))');
/** A time of day may have been stored with the date; 0 is no date. */
const IN_SPANS = born(`birthDate != 0 AND EXISTS (
  SELECT 1 FROM json_each(?) AS span WHERE birthDate >= span.value ->> 0 AND birthDate < span.value ->> 1)`);

export const birthdays = {
  /** The students born on a calendar day; active or inactive ones alone when just one of them is asked for. */
  async loadBirthdays(
    this: Database,
    day: Date,
    showActive: boolean,
    showInactive: boolean,
  ): Promise<{ studentName: string }[]> {
    const { rows } = await this.executeQuery(ON_DATES, [birthDates(day)]);
    return (rows as unknown as Birthday[])
      .filter(({ isActive }) => showActive === showInactive || (isActive === 1) === showActive)
      .map(({ name }) => ({ studentName: name }));
  },

  /** The students with a birthday in a span of whole days, in seconds; mode 1 active ones, 0 inactive ones, 2 both. */
  async loadStudentsBirthDate(this: Database, from: number, to: number, mode: number): Promise<Birthday[]> {
    const first = fromSeconds(from);
    // Two days in a year are not 24 hours long.
    const last = addDays(first, Math.round((to - from) / DAY));
    const spans = Array.from({ length: OLDEST }, (_, year) =>
      [first, last].map((date) => toSeconds(new Date(date.getFullYear() - year - 1, date.getMonth(), date.getDate()))),
    );
    const { rows } = await this.executeQuery(IN_SPANS, [JSON.stringify(spans)]);
    return (rows as unknown as Birthday[]).filter(({ isActive }) => mode === 2 || isActive === mode);
  },
};
