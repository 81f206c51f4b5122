/*
 * Builds the Hebrew lines that tell the reader of a report what it covers: its period, its
 * teachers and its vehicles. The captions of teachers and vehicles are promises, because names are
 * loaded when particular ids were chosen. caption() takes these together with plain strings and
 * makes one line of them.
 */
import type { TimeSpan } from '../../core/TimeSpan';
import { database } from '../../database/Database';
import { addMonths } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import { type Ids, isAll, loadTeachers } from './gathering';

export type PeriodType = 'monthly' | 'biMonthly' | 'annual' | 'Periodical';

const day = (date: Date) => formatDate(date, 'j/n/Y');
const month = (date: Date) => formatDate(date, 'n/Y');

export const spanCaption = ({ start, finish }: TimeSpan) => `מתאריך ${day(start)} עד ${day(finish)}`;

export function periodCaption(type: PeriodType, { start, finish }: TimeSpan): string {
  switch (type) {
    case 'monthly':
      return `לחודש ${month(start)}`;
    case 'biMonthly':
      // Counts on from the start and ignores the finish: a start in 12/2026 gives 12/2026 -
      // 1/2027.
      return `לחודשים ${month(start)} - ${month(addMonths(start, 1))}`;
    case 'annual':
      return `לשנת ${start.getFullYear()}`;
    case 'Periodical':
      return spanCaption({ start, finish });
  }
}

/** The records that a report is limited to, by name: "מורים: דנה ברק, יוסי לוי". */
async function chosen(labels: { all: string; some: string }, ids: Ids, load: () => Promise<readonly string[]>) {
  // With a 0 among the ids, load is not called at all. A choice that yields no names reads "ללא".
  return isAll(ids) ? labels.all : `${labels.some}: ${(await load()).join(', ') || 'ללא'}`;
}

export const teachersCaption = (ids: Ids) =>
  chosen({ all: 'כל המורים', some: 'מורים' }, ids, async () =>
    [...(await loadTeachers(ids))].map((teacher) => teacher.getFormattedName()),
  );

export const vehiclesCaption = (ids: Ids) =>
  chosen({ all: 'כל הרכבים', some: 'רכבים' }, ids, async () => {
    const vehicles = await database.loadVehiclesByConfig({ fields: { conditions: { id: { containedIn: ids } } } });
    return [...vehicles].map((vehicle) => vehicle.toStringDescriptionOrLicensePlate());
  });

/** Several limits in one line. */
export async function caption(...parts: (string | Promise<string> | null | false)[]): Promise<string> {
  // Keeps the order of the parts, whichever resolves first, and drops null, false and empty ones
  // so that no separator is left hanging.
  return (await Promise.all(parts)).filter(Boolean).join(' · ');
}
