import { formatDate } from '../platform/formatDate';

/** The documents of the same series beside one that is stored, or the latest one beside a new one. */
export interface Neighbours {
  before?: Date | undefined;
  after?: Date | undefined;
  latest?: Date | undefined;
}

const textOf = (date: Date | undefined) => date && formatDate(date, 'H:i d/m/Y');

/** Why a document may not have that date, if so: the numbers of a series follow its dates. */
export function refuseDocumentDate(date: Date, { before, after, latest }: Neighbours): string | undefined {
  const now = new Date();
  if (date > now) {
    // Then the date was proposed, since it has to follow the latest.
    const hint = latest && latest > now ? `\nקיים כבר מסמך מתאריך ${textOf(latest)}. בדוק את השעון במכשיר.` : '';
    return `אין לבחור תאריך עתידי${hint}`;
  }
  if (after && date > after) {
    const between = [textOf(before), textOf(after)].filter(Boolean).join('\n');
    return `לא ניתן לעדכן לתאריך זה, יש לבחור תאריך בין: ${between}`;
  }
  const last = latest && latest >= date ? latest : before && before > date ? before : undefined;
  const hint = last && last > now ? '\nמועד זה עוד לא הגיע. בדוק את השעון במכשיר.' : '';
  return last && `כבר קיים מסמך מאוחר מתאריך זה, יש לבחור תאריך אחרי: ${textOf(last)}${hint}`;
}
