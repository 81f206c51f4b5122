import { formatDate } from '../platform/formatDate';

/** The documents of the same series beside one that is stored, or the latest one beside a new one. */
export interface Neighbours {
  before?: Date | undefined;
  after?: Date | undefined;
  latest?: Date | undefined;
}

const textOf = (date: Date | undefined) => date && formatDate(date, 'H:i d/m/Y');

/** Where the series has a document from a time to come, the clock was wrong then, or is now. */
export const blameClock = (document: Date | undefined): string =>
  document && document > new Date() ? `\nקיים כבר מסמך מתאריך ${textOf(document)}. בדוק את השעון במכשיר.` : '';

/** Why a document may not have that date, if so: the numbers of a series follow its dates. */
export function refuseDocumentDate(date: Date, { before, after, latest }: Neighbours): string | undefined {
  // Such a date may have been proposed, since it has to follow the latest.
  if (date > new Date()) return `אין לבחור תאריך עתידי${blameClock(latest)}`;
  if (after && date > after) {
    const between = [textOf(before), textOf(after)].filter(Boolean).join('\n');
    return `לא ניתן לעדכן לתאריך זה, יש לבחור תאריך בין: ${between}`;
  }
  const last = latest && latest >= date ? latest : before && before > date ? before : undefined;
  return last && `כבר קיים מסמך מאוחר מתאריך זה, יש לבחור תאריך אחרי: ${textOf(last)}${blameClock(last)}`;
}
