import { addDays, fromSeconds, toSeconds } from '../platform/DateUtils';
import type { Database } from './Database';
import { fullName, IS_ACTIVE } from './fragments';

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

const BORN = `
  SELECT ${fullName()} AS name, birthDate, ${IS_ACTIVE} AS isActive
  FROM students JOIN people ON people.rowid = students.personId
  WHERE birthDate IN (SELECT value FROM json_each(?)) AND students.isDeleted IS NOT 1`;

const load = async (db: Database, dates: readonly number[]) =>
  (await db.executeQuery(BORN, [dates])).rows as unknown as Birthday[];

export const birthdays = {
  /** The students born on a calendar day; active or inactive ones alone when just one of them is asked for. */
  async loadBirthdays(
    this: Database,
    day: Date,
    showActive: boolean,
    showInactive: boolean,
  ): Promise<{ studentName: string }[]> {
    const born = await load(this, birthDates(day));
    return born
      .filter(({ isActive }) => showActive === showInactive || (isActive === 1) === showActive)
      .map(({ name }) => ({ studentName: name }));
  },

  /** The students with a birthday in a span of whole days, in seconds; mode 1 active ones, 0 inactive ones, 2 both. */
  async loadStudentsBirthDate(this: Database, from: number, to: number, mode: number): Promise<Birthday[]> {
    const first = fromSeconds(from);
    // Two days in a year are not 24 hours long.
    const days = Array.from({ length: Math.round((to - from) / DAY) }, (_, day) => addDays(first, day));
    const born = await load(this, days.flatMap(birthDates));
    return born.filter(({ isActive }) => mode === 2 || isActive === mode);
  },
};
