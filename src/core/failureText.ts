/*
 * Turns any thrown value into a Hebrew text by checking its class from top to bottom. Only a
 * `UserError` speaks in its own words; the other recognised kinds choose a fixed text, and
 * whatever matches nothing ends at `NOT_SAVED`.
 */
import { SqlError } from '../platform/sqlite/Connection';
import { RequestError } from './http';
import { UserError } from './UserError';

const NOT_SAVED = 'הפעולה נכשלה, הנתונים לא נשמרו';
const storage = {
  full: 'אין מקום פנוי במכשיר, הנתונים לא נשמרו. יש לפנות מקום ולנסות שוב.',
  closed: 'הנתונים לא נשמרו, כי מאגר הנתונים סגור כרגע. יש לנסות שוב, ואם ההודעה חוזרת - לפתוח את התוכנה מחדש.',
};
const network = {
  unreachable: 'אין חיבור לשרת. יש לבדוק את החיבור לאינטרנט ולנסות שוב.',
  timeout: 'השרת לא השיב בזמן. יש לנסות שוב מאוחר יותר.',
  status: NOT_SAVED,
  unreadable: NOT_SAVED,
};

/** What a teacher is told of a failure, whatever it was: never the words of a program. */
export function failureText(error: unknown): string {
  if (error instanceof UserError) return error.message;
  // An `SqlError` without a `failure`, such as one for a missing table, falls through to
  // `NOT_SAVED`.
  if (error instanceof SqlError && error.failure) return storage[error.failure];
  if (error instanceof DOMException && error.name === 'QuotaExceededError') return storage.full;
  if (error instanceof RequestError) return network[error.failure];
  return NOT_SAVED;
}
