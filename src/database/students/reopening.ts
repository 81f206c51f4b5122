import { notice } from '../../schema/triggers';
import type { Database } from '../Database';
import { IS_DONE, PASSED } from '../fragments';

const REOPEN = [
  notice('StudentChangedActiveState', 'studentId', '(SELECT studentId FROM studentFiles WHERE rowid = ?)'),
  'UPDATE studentFiles SET active = 1 WHERE rowid = ?',
];

export const reopen = (db: Database, studentFileId: number): Promise<void> =>
  db.run(REOPEN.map((query) => ({ query, values: [studentFileId] })));

/** The last study file of a student that a passed test has ended, if it is closed. */
const FINISHED = `
  SELECT studentFiles.rowid FROM studentFiles
  JOIN studentEntries ON studentFileId = studentFiles.rowid
  JOIN tests ON studentEntryId = studentEntries.rowid AND ${PASSED}
  JOIN entries ON entries.rowid = entryId AND ${IS_DONE}
  WHERE studentId = ? AND studentFiles.active = 0 AND studentFiles.isDeleted IS NOT 1
  ORDER BY start DESC LIMIT 1`;

const OWNERS = {
  studentInvoices: 'SELECT studentId FROM studentInvoices WHERE rowid = ?',
  charges: `
    SELECT studentId FROM charges
    JOIN studentEntries ON studentEntries.rowid = studentEntryId
    JOIN studentFiles ON studentFiles.rowid = studentFileId
    WHERE charges.rowid = ?`,
} as const;

/**
 * Writes a payment or a discount. Whoever has passed the driving test and owes nothing has left; who owes again, because
 * what was stored turns out to be another student's or wrong, is back.
 */
export function writePayment<T>(
  database: Database,
  table: keyof typeof OWNERS,
  id: number,
  write: (db: Database) => Promise<T>,
): Promise<T> {
  return database.transaction(async (db) => {
    const studentId = await db.number(OWNERS[table], [id]);
    const fileId = await db.number(FINISHED, [studentId]);
    const getBalance = () => (fileId ? db.getStudentBalanceNoCache(studentId) : null);
    const wasPaid = (await getBalance()) === 0;
    const written = await write(db);
    if (wasPaid && Number(await getBalance()) < 0) await reopen(db, fileId);
    return written;
  });
}
