/*
 * Feeds one failure per row to `failureText` and looks for a fragment of the answer, so the advice
 * that follows it can be reworded. The last two rows, an `SqlError` without a `failure` and a bare
 * string, share the general text.
 */
import { expect, test } from 'vitest';
import { SqlError } from '../platform/sqlite/Connection';
import { failureText } from './failureText';
import { RequestError } from './http';
import { UserError } from './UserError';

test.each([
  [new UserError('אין מקום בשעה זו'), 'אין מקום בשעה זו'],
  [new SqlError('disk I/O error', { failure: 'full' }), 'אין מקום פנוי במכשיר'],
  [new SqlError('The database is closed', { failure: 'closed' }), 'מאגר הנתונים סגור'],
  [new RequestError('data', 'unreachable'), 'אין חיבור לשרת'],
  [new RequestError('data', 'timeout'), 'השרת לא השיב בזמן'],
  [new SqlError('no such table: x', { sql: 'SELECT' }), 'הפעולה נכשלה, הנתונים לא נשמרו'],
  ['x', 'הפעולה נכשלה, הנתונים לא נשמרו'],
])('a teacher reads of %s what he understands', (error, text) => expect(failureText(error)).toContain(text));
