/*
 * Decides whether the document of an income may have a certain date, and words the refusal. A
 * future date is refused first, then one beyond the neighbouring documents, and last one that
 * isn't later than the latest. The result is undefined when the date will do.
 */
import { blameClock, type Neighbours } from '../../entries/documentDate';
import { isSameDay } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import type { DocumentKind } from '../documents/kinds';

function nameOf({ isInvoice, hasPayments, isCredit }: DocumentKind): string {
  if (!isInvoice) return 'קבלה';
  if (hasPayments) return 'חשבונית-קבלה';
  return isCredit ? 'חשבונית זיכוי' : 'חשבונית';
}

/** An hour alone would be taken for one of the chosen day. */
const momentOf = (date: Date | undefined, chosen: Date) =>
  date ? formatDate(date, isSameDay(date, chosen) ? 'H:i' : 'H:i d/m/Y') : '';

/** Why an income's document may not have that date, if so. */
export function refuseIncomeDate(
  date: Date,
  { before, after, latest }: Neighbours,
  kind: DocumentKind,
): string | undefined {
  if (date > new Date()) return `אין לבחור תאריך עתידי${blameClock(latest)}`;
  // The neighbours' own moments pass this check: between 10:00 and 12:00, both ends are accepted
  // and 12:01 is refused. A missing neighbour sets no bound and is left blank in the message.
  if ((after && date > after) || (before && date < before)) {
    return `לא ניתן לעדכן לשעה זו, יש לבחור שעה בין: ${momentOf(before, date)}\n${momentOf(after, date)}`;
  }
  if (!latest || date > latest) return undefined;
  const last = formatDate(latest, 'H:i d/m/Y');
  return `כבר קיימת ${nameOf(kind)} מאוחרת מתאריך זה, יש לבחור תאריך אחרי: ${last}${blameClock(latest)}`;
}
